/*
 * Ranks inviters by the people they have brought since the month began. The list and the user's
 * own rank both put the same ranking query before their SELECT, so they agree on every place.
 * Whoever uses it must bind the start of the month as ?1.
 */
import type { Database } from 'libsql'
import type { LeaderboardRow, OwnRank } from '../../src/api/commission'
import { ok } from '../base/answers'
import { count } from '../base/checks'
import { input } from '../base/input'
import { all, first } from '../base/sql'
import type { Feature } from '../context'
import { monthOf, monthStart } from './earnings'

/** Who has invited the most people this month. Of two with as many, who had them first is ahead. */
export const leaderboard: Feature = {
  name: 'leaderboard',

  serve(app, { db }) {
    app.get('/leaderboard/promotion', (request) => {
      const { limit } = input(request, { limit: count })
      // The commission shown is all of this month's, also what came through people invited
      // earlier, and has no part in the place. A limit of 0 means ten.
      const rows = all<Omit<LeaderboardRow, 'isCurrentUser'>>(
        db,
        `${ranking} SELECT userId, place AS rank, displayName, portrait AS avatar, invited AS inviteCount,
           iif(vip, 2, 1) AS levelType, iif(vip, 'VIP', '普通') AS levelBadge, iif(vip, 'VIP会员', '普通用户') AS levelName,
           (SELECT total(amount) FROM commission WHERE commission.userId = ranking.userId AND month = ?2) / 100
             AS commissionAmount
         FROM (SELECT *, EXISTS (SELECT 1 FROM vip WHERE vip.userId = ranking.userId) AS vip FROM ranking) AS ranking
           JOIN user ON user.id = userId
         WHERE place <= ?3 ORDER BY place`,
        monthStart(),
        monthOf(Date.now()),
        limit || 10,
      )
      return ok(rows.map((row): LeaderboardRow => ({ ...row, isCurrentUser: row.userId === request.me })))
    })

    app.get('/leaderboard/my/rank', ({ me }) => ok(rankOf(db, me)))
  },
}

/**
 * Closed accounts are left out on both sides, as inviters and as invitees. row_number shares no
 * place: of two with 3 invitees each, the one whose third came earlier gets the lower number.
 */
const ranking = `WITH closed AS (SELECT id FROM user WHERE deleted), ranking AS (
  SELECT inviterId AS userId, count(*) AS invited, row_number() OVER (ORDER BY count(*) DESC, max(time)) AS place
  FROM invitation WHERE time >= ?1 AND inviterId NOT IN closed AND inviteeId NOT IN closed GROUP BY inviterId)`

/** The rank is 0 for who has invited nobody this month. */
function rankOf(db: Database, me: string): OwnRank {
  // The aggregates give one row even when nobody is ranked. Rows that don't match count as 0, so
  // max picks out the one that does.
  const { place, invited, tenth } = first<Record<'place' | 'invited' | 'tenth', number>>(
    db,
    `${ranking} SELECT coalesce(max(iif(userId = ?2, place, 0)), 0) AS place,
       coalesce(max(iif(userId = ?2, invited, 0)), 0) AS invited,
       coalesce(max(iif(place = 10, invited, 0)), 0) AS tenth
     FROM ranking`,
    monthStart(),
    me,
  )!
  const isAmongTen = place > 0 && place <= 10
  // Passing the tenth takes one more than they have: 4 invitees against 7 leave 4 to go. With
  // fewer than ten ranked, tenth is 0 and a single invitation is enough.
  return { rank: place, distanceToTop10: isAmongTen ? 0 : tenth + 1 - invited }
}
