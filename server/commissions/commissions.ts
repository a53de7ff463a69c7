/*
 * Answers what a user's invitations have brought: an overview, paged lists of invitees and
 * commissions, totals, and the step up to VIP. The figures are worked out from the invitation,
 * commission, user and vip tables at each request, so there is no stored sum to keep in step. The
 * one thing written here is the row in vip. Both upgrade routes go through eligibility, so the
 * check and the upgrade itself follow the same rule. Amounts stay in cents in the tables and
 * become yuan on the way out.
 */
import type { Database } from 'libsql'
import type {
  CommissionRecord,
  CommissionStats,
  Invitee,
  InviteOverview,
  UpgradeEligibility,
} from '../../src/api/commission'
import { ok, Refusal } from '../base/answers'
import { whole } from '../base/checks'
import { input } from '../base/input'
import { first, run } from '../base/sql'
import type { Feature } from '../context'
import { timeText } from '../wallet/ledger'
import { inYuan } from '../wallet/money'
import { earningTables, isVip, monthOf, monthStart } from './earnings'
import { pageOf, pagingOf } from './records'

/**
 * In milliseconds, like seenAt. As seenAt moves on at most once a day, an invitee can count as
 * lost up to a day early.
 */
const AWAY = 30 * 24 * 3600_000
/** Either of them makes a VIP: so many invitees, or so much in one month, in cents. */
const INVITEES = 100
const EARNED = 500_000

/** What somebody's invitations have brought: people, money and a level. */
export const commissions: Feature = {
  name: 'commissions',
  tables: earningTables,

  serve(app, { db }) {
    app.get('/invite/overview/info', ({ me }) => ok(overview(db, me)))

    // The CASE is settled from the top: an invitee who once sent gifts but has stayed away reads
    // 已流失, not 活跃. Selecting by viaId alone is enough for the earnings, since an invitee has one
    // inviter and what came through them went to that one. The inviteeId at the end of the order
    // keeps pages stable when times are equal.
    app.get('/invite/relation/my/invitees', (request) => {
      const invitees = pageOf<Invitee>(
        db,
        input(request, pagingOf),
        `SELECT inviteeId AS id, displayName AS inviteeName, portrait AS inviteeAvatar, 1 AS level, time AS inviteTime,
           (SELECT count(*) FROM invitation AS own WHERE own.inviterId = invitation.inviteeId) AS subInviteCount,
           (SELECT total(amount) FROM commission WHERE viaId = inviteeId) / 100 AS totalEarnings,
           CASE WHEN seenAt < ${Date.now() - AWAY} OR deleted THEN '已流失'
             WHEN EXISTS (SELECT 1 FROM commission WHERE viaId = inviteeId AND type = 2) THEN '活跃'
             ELSE '待激活' END AS status
         FROM invitation JOIN user ON user.id = inviteeId
         WHERE inviterId = ? ORDER BY time DESC, inviteeId`,
        request.me,
      )
      return ok(invitees)
    })

    // A commissionType of 0 lists every kind, another number only that kind. Dividing by 100.0
    // keeps the cents: 150 gives 1.50, where whole numbers would give 1.
    app.get('/commission/record/list', (request) => {
      const { commissionType, ...paging } = input(request, { ...pagingOf, commissionType: whole })
      const records = pageOf<CommissionRecord>(
        db,
        paging,
        `SELECT commission.id, commission.type AS commissionType, printf('%.2f', amount / 100.0) AS commissionAmount,
           1 AS status, fromId AS userId, displayName AS username, ${timeText} AS createTime
         FROM commission JOIN user ON user.id = fromId
         WHERE userId = ?1 AND (?2 = 0 OR commission.type = ?2) ORDER BY time DESC, commission.id DESC`,
        request.me,
        commissionType,
      )
      return ok(records)
    })

    app.get('/commission/record/stats', ({ me }) => {
      // total gives a real number, and 0.0 where sum would give NULL, so 250 cents become 2.5 and
      // somebody without commissions gets '0.00'.
      const sql = 'SELECT total(amount) / 100 AS sum, count(*) AS count FROM commission WHERE userId = ?'
      const { sum, count } = first<{ sum: number; count: number }>(db, sql, me)!
      const stats: CommissionStats = {
        totalCommission: sum.toFixed(2),
        commissionCount: count,
        averageCommission: (count ? sum / count : 0).toFixed(2),
      }
      return ok(stats)
    })

    app.get('/commission/upgrade/check', ({ me }) => ok(eligibility(db, me)))

    app.post('/commission/upgrade/vip', ({ me }) => {
      if (!eligibility(db, me).canUpgrade) throw new Refusal(403, '暂不满足升级条件')
      // For who is a VIP already the row is ignored, which keeps the time of the first upgrade.
      run(db, 'INSERT OR IGNORE INTO vip VALUES (?, ?)', me, Date.now())
      return ok({ message: '恭喜您成功升级为VIP用户！' })
    })
  },

  forget(db, userId) {
    run(db, 'DELETE FROM vip WHERE userId = ?', userId)
  },
}

/**
 * One pass over the invitations gives four counts, since count passes over NULL. active is the
 * time of the first commission from the invitee's gifts, and ?2 is when the month began. With 10
 * invitees, 3 of them active, against 8 and 2 before this month, the rate is 30, its change 5, and
 * 2 are new.
 */
function overview(db: Database, me: string): InviteOverview {
  const invited = first<Record<'now' | 'before' | 'activeNow' | 'activeBefore', number>>(
    db,
    `SELECT count(*) AS now, count(iif(time < ?2, 1, NULL)) AS before,
       count(active) AS activeNow, count(iif(active < ?2, 1, NULL)) AS activeBefore
     FROM (SELECT time, (SELECT min(time) FROM commission WHERE viaId = inviteeId AND type = 2) AS active
       FROM invitation WHERE inviterId = ?1)`,
    me,
    monthStart(),
  )!
  // Rounded to a tenth already, yet the difference below is rounded again, since subtracting such
  // decimals can leave a long binary tail.
  const rate = percent(invited.activeNow, invited.now)
  const isOne = isVip(db, me)
  return {
    inviteCount: invited.now,
    monthlyNewInviteCount: invited.now - invited.before,
    totalCommission: inYuan(earned(db, me)),
    monthlyCommission: inYuan(earned(db, me, monthOf(Date.now()))),
    conversionRate: rate,
    conversionRateChange: Number((rate - percent(invited.activeBefore, invited.before)).toFixed(1)),
    levelType: isOne ? 2 : 1,
    levelName: isOne ? 'VIP会员' : '普通用户',
    levelRewardDesc: isOne ? '成为VIP后，好友送礼满10元时，奖励1元' : '基础权益',
    rebateRate: '50%+10%返利',
  }
}

/**
 * Either condition is enough. With 97 invitees and 420,000 cents earned this month, 3 more people
 * or 800.00 yuan are missing.
 */
function eligibility(db: Database, me: string): UpgradeEligibility {
  // Or one number, signed up and closed again and again, would make a VIP.
  const invited = `SELECT count(*) AS count FROM invitation
    WHERE inviterId = ? AND inviteeId NOT IN (SELECT id FROM user WHERE deleted)`
  const inviteCount = first<{ count: number }>(db, invited, me)!.count
  // Sums each month and takes the best; without commissions max is NULL, hence the 0.
  const best = `SELECT coalesce(max(sum), 0) AS best FROM
    (SELECT sum(amount) AS sum FROM commission WHERE userId = ? GROUP BY month)`
  const most = first<{ best: number }>(db, best, me)!.best
  // A month that was enough counts for ever; else only this one can still become it.
  const month = most < EARNED ? earned(db, me, monthOf(Date.now())) : most
  const inviteCountNeeded = Math.max(INVITEES - inviteCount, 0)
  const commissionNeeded = inYuan(Math.max(EARNED - month, 0))
  return {
    canUpgrade: !inviteCountNeeded || !commissionNeeded,
    upgradeConditionDesc: `再邀请${inviteCountNeeded}人，或单月佣金再多${commissionNeeded.toFixed(2)}元，即可升级`,
    inviteCount,
    inviteCountNeeded,
    monthlyCommission: inYuan(month),
    commissionNeeded,
  }
}

function earned(db: Database, userId: string, month?: string) {
  // Without a month ?2 is bound as NULL and its condition holds for every row, so both forms take
  // the same two values.
  const of = month ? 'AND month = ?2' : 'AND ?2 IS NULL'
  const sql = `SELECT total(amount) AS sum FROM commission WHERE userId = ?1 ${of}`
  return first<{ sum: number }>(db, sql, userId, month ?? null)!.sum
}

/**
 * To one decimal, so 1 of 3 gives 33.3. Without invitees it is 0 instead of NaN.
 */
const percent = (part: number, all: number) => (all ? Number(((part / all) * 100).toFixed(1)) : 0)
