import type { Database } from 'libsql'
import type { JoinRequest } from '../../src/api'
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import type { GroupRow } from '../../src/native/im/protocol'
import { Refusal, ok } from '../base/answers'
import { flag, text, upTo, whole } from '../base/checks'
import { every } from '../base/failures'
import { input } from '../base/input'
import { all, first, run } from '../base/sql'
import type { Context, Feature } from '../context'
import { requireGroup, requireRight } from '../groups'
import { Entry } from '../im/entries'
import { admit, askToJoin, entryFor, entryOf, setEntry } from '../im/joining'
import { announce, leave } from '../im/membership'
import { blockedIds, isManager, memberIds, memberType, wasRemoved } from '../im/rights'
import { reachesOthers } from '../reachesOthers'
import { once } from '../repeats'
import { move } from '../wallet/ledger'
import { money } from '../wallet/money'
import { payTypes } from '../wallet/till'

const DAY = 24 * 3600_000

/** What somebody pays to be in a group: how much, in cents, and for how many days. */
interface Terms {
  gid: string
  price: number
  duration: number
}

/** Requests, which those who run the group decide, and memberships for a fee. */
export const joining: Feature = {
  name: 'joining',
  forget(db, userId) {
    run(db, 'DELETE FROM joinRequest WHERE userId = ?', userId)
    run(db, `UPDATE leaver SET extra = '' WHERE memberId = ?`, userId)
  },

  serve(app, ctx) {
    const { db, im } = ctx

    app.post('/group/setAudit', (request) => {
      const { gid, audit } = input(request, { gid: text, audit: flag })
      requireRight(isManager(db, requireGroup(db, gid).target, request.me))
      if (entryOf(db, gid) !== Entry.ForFee) setEntry(db, gid, audit ? Entry.ByApproval : Entry.Free)
      else if (audit) throw new Refusal(409, '付费群不支持邀请确认功能')
      return ok()
    })

    app.post('/group/request', reachesOthers, (request) => {
      const { gid, reason } = input(request, { gid: text, reason: upTo(200) })
      requireStranger(db, requireGroup(db, gid), request.me)
      if (entryFor(db, gid, request.me) !== Entry.ByApproval)
        throw new Refusal(409, '入群方式已更改，请刷新后重试')
      im.perform(request.me, (act) => askToJoin(act, gid, request.me, reason))
      return ok()
    })

    app.get('/group/request/list', (request) =>
      ok(
        all<JoinRequest>(
          db,
          `SELECT joinRequest.id, reason, time AS createTime, userId, displayName AS userName,
             user.portrait AS userAvatar, joinRequest.groupId, grp.name AS groupName
           FROM member JOIN joinRequest USING (groupId) JOIN user ON user.id = userId JOIN grp ON target = groupId
           WHERE memberId = ? AND member.type IN (1, 2) AND user.deleted = 0 AND NOT refused
             AND userId NOT IN (SELECT value FROM json_each(?))
           ORDER BY time DESC, joinRequest.id DESC`,
          request.me,
          JSON.stringify(blockedIds(db, request.me)),
        ),
      ),
    )

    app.post('/group/request/audit', (request) => {
      const { id, status } = input(request, { id: whole, status: whole })
      if (status !== 1 && status !== 2) throw new Refusal(400, '请选择通过或拒绝')
      once(db, request, () => {
        const asked = first<{ groupId: string; userId: string }>(
          db,
          'SELECT groupId, userId FROM joinRequest WHERE id = ? AND NOT refused',
          id,
        )
        if (!asked) throw new Refusal(404, '该申请已处理')
        const group = requireGroup(db, asked.groupId)
        requireRight(isManager(db, group.target, request.me))
        if (status === 1) {
          requireRoom(group)
          // They come by themselves, as far as the others are told.
          im.perform(asked.userId, (act) => admit(act, group, [asked.userId]))
        } else run(db, 'UPDATE joinRequest SET refused = 1 WHERE id = ?', id)
      })
      return ok()
    })

    const sellMembership = ctx.till.sells<Terms>({
      name: 'membership',
      payTypes: [payTypes.wechat, payTypes.alipay, payTypes.balance, payTypes.gold],
      deliver: (buyer, terms) => letIn(ctx, buyer, terms),
    })

    app.post('/group/pay', (request) => {
      const shown = input(request, { gid: text, price: money, duration: whole })
      const isMember = () => memberType(db, shown.gid, request.me) !== undefined
      const bill = () => {
        const group = requireGroup(db, shown.gid)
        requireWelcome(db, group, request.me)
        requireRoom(group)
        const sql = 'SELECT gid, price, duration FROM groupFee WHERE gid = ? AND price > 0'
        const terms = first<Terms>(db, sql, shown.gid)
        if (terms?.price !== shown.price || terms.duration !== shown.duration) {
          throw new Refusal(409, '入群费用或有效期已更改，请确认后再支付')
        }
        return { title: `加入「${group.name}」`, price: terms.price, terms }
      }
      return sellMembership(request, bill, isMember)
    })

    endMemberships(ctx)
    every(10_000, app, 'ending memberships', () => endMemberships(ctx))
  },
}

/** The fee goes to whoever owns the group now. */
function letIn({ db, im }: Context, buyer: string, { gid, price, duration }: Terms) {
  const group = requireGroup(db, gid)
  requireWelcome(db, group, buyer)
  requireRoom(group)
  if (entryOf(db, gid) !== Entry.ForFee) throw new Refusal(409, '该群已不再付费入群')
  im.perform(buyer, (act) => admit(act, group, [buyer]))
  const ends = duration && Date.now() + duration * DAY
  run(db, 'UPDATE member SET ends = ? WHERE groupId = ? AND memberId = ?', ends, gid, buyer)
  move(db, group.owner, 'balance', price, `「${group.name}」入群费`)
}

/**
 * Whose time is over leaves, and can buy another one; what they kept about the group waits for them. Who runs it by then
 * stays, and so does everybody where joining has become free.
 */
export function endMemberships({ db, im }: Pick<Context, 'db' | 'im'>, now = Date.now()) {
  const ended = all<{ groupId: string; memberId: string; extra: string; owner: string; stays: number }>(
    db,
    `SELECT groupId, memberId, member.extra, owner, member.type IN (1, 2) OR entry <> ${Entry.ForFee} AS stays
     FROM member JOIN grp ON target = groupId WHERE ends > 0 AND ends <= ?`,
    now,
  )
  for (const { groupId, memberId, extra, owner, stays } of ended) {
    if (stays) run(db, 'UPDATE member SET ends = 0 WHERE groupId = ? AND memberId = ?', groupId, memberId)
    else
      im.perform(owner, (act) => {
        const told = { o: owner, ms: [memberId], e: 1 }
        leave(act, groupId, [memberId])
        run(db, 'UPDATE leaver SET extra = ? WHERE groupId = ? AND memberId = ?', extra, groupId, memberId)
        const readers = [memberId, ...memberIds(db, groupId)]
        announce(act, groupId, MessageContentType.KickOffGroupMember_Visible_Notification, told, readers)
      })
  }
}

function requireStranger(db: Database, { target }: GroupRow, userId: string) {
  if (memberType(db, target, userId) !== undefined) throw new Refusal(409, '您已经在群里了')
}

/** Whom the group has removed can't pay their way back. */
function requireWelcome(db: Database, group: GroupRow, userId: string) {
  requireStranger(db, group, userId)
  if (wasRemoved(db, group.target, userId)) throw new Refusal(403, '你已被移出该群，请联系群主')
}

function requireRoom({ memberCount, maxMemberCount }: GroupRow) {
  if (memberCount >= maxMemberCount) throw new Refusal(409, '群成员已满')
}
