/*
 * Keeps one row for each pair of follower and followed, and derives the rest from it: the three
 * lists, the counts and whether somebody follows. One route both follows and unfollows, depending
 * on whether the row is there. Mutual following isn't stored but found by looking for the opposite
 * row, so it ends as soon as either side's row goes.
 */
import type { Database } from 'libsql'
import type { Author, FollowKind, Page, Toggled } from '../src/api'
import { authorOf } from './accounts/author'
import { getUser } from './accounts/users'
import { Refusal, ok } from './base/answers'
import { type Check, Malformed, text } from './base/checks'
import { input } from './base/input'
import { page, paging } from './base/paging'
import { first, run } from './base/sql'
import { requireUnblocked } from './blocks'
import type { Feature } from './context'
import { reachesOthers } from './reachesOthers'
import { once } from './repeats'

/** The newest first. */
const lists: Record<FollowKind, string> = {
  mutual: `SELECT targetId AS id FROM follow AS mine WHERE userId = ?1
    AND EXISTS (SELECT 1 FROM follow WHERE userId = mine.targetId AND targetId = ?1) ORDER BY time DESC, id`,
  followed: 'SELECT targetId AS id FROM follow WHERE userId = ?1 ORDER BY time DESC, id',
  fans: 'SELECT userId AS id FROM follow WHERE targetId = ?1 ORDER BY time DESC, id',
}
/**
 * The value picks an SQL text out of `lists`, so it must be one of its own keys. Object.hasOwn
 * also turns away inherited names such as `constructor`, and a missing value, which reads
 * 'undefined'.
 */
const followKind: Check<FollowKind> = (value) => {
  if (!Object.hasOwn(lists, String(value))) throw new Malformed()
  return value as FollowKind
}

/** Who follows whom, for profiles, forums and feeds alike. */
export const follows: Feature = {
  name: 'follows',
  tables: [
    `CREATE TABLE follow (
      userId TEXT NOT NULL, targetId TEXT NOT NULL, time INTEGER NOT NULL, PRIMARY KEY (userId, targetId)
    ) WITHOUT ROWID;
    CREATE INDEX followOfTarget ON follow(targetId)`,
  ],

  serve(app, { db }) {
    app.post('/bbs/user/relation/follow', reachesOthers, (request) => {
      const { targetId } = input(request, { targetId: text })
      // A toggle carried out twice would undo itself, so a request that the phone repeats has to
      // count once.
      return ok(once(db, request, () => toggleFollow(db, request.me, targetId)))
    })

    app.get('/bbs/user/relation/check', (request) =>
      ok(isFollowing(db, request.me, input(request, { targetId: text }).targetId)),
    )

    app.get('/bbs/user/relation/page', (request) => {
      const { kind, ...asked } = input(request, { kind: followKind, ...paging })
      const { result, total } = page<{ id: string }>(db, asked, lists[kind], request.me)
      return ok({ result: result.map(({ id }) => authorOf(db, id)), total } satisfies Page<Author>)
    })
  },

  forget(db, userId) {
    // Removes the user from both sides, so they also vanish from other people's lists and counts.
    run(db, 'DELETE FROM follow WHERE ?1 IN (userId, targetId)', userId)
  },
}

/**
 * The target is checked only when following, so one can still unfollow somebody who has since
 * deleted their account or blocked the user. The count is read after the change: with 4 fans
 * before, a new follow answers 5 and taking it back answers 4.
 */
function toggleFollow(db: Database, me: string, targetId: string): Toggled {
  if (targetId === me) throw new Refusal(400, '不能关注自己')
  const on = !isFollowing(db, me, targetId)
  if (on) {
    const target = getUser(db, targetId)
    if (!target || target.deleted) throw new Refusal(404, '该用户不存在或已注销')
    requireUnblocked(db, me, targetId)
    follow(db, me, targetId)
  } else run(db, 'DELETE FROM follow WHERE userId = ? AND targetId = ?', me, targetId)
  return { on, count: followCounts(db, targetId).fans }
}

/**
 * Following again changes nothing: IGNORE keeps the first row and its time, and so its place in
 * the lists. Blocks and deleted accounts aren't checked here, so a caller has to see to that.
 */
export function follow(db: Database, userId: string, targetId: string) {
  run(db, 'INSERT OR IGNORE INTO follow VALUES (?, ?, ?)', userId, targetId, Date.now())
}

export const isFollowing = (db: Database, userId: string, targetId: string) =>
  !!first(db, 'SELECT 1 FROM follow WHERE userId = ? AND targetId = ?', userId, targetId)

/** How many people somebody follows, and how many follow them. */
export function followCounts(db: Database, userId: string) {
  // Both parts use ?1, so the user is bound once. A SELECT without a table yields exactly one row,
  // with zeros for somebody without follows, hence the `!` below.
  const sql = `SELECT (SELECT count(*) FROM follow WHERE userId = ?1) AS followed,
    (SELECT count(*) FROM follow WHERE targetId = ?1) AS fans`
  return first<{ followed: number; fans: number }>(db, sql, userId)!
}
