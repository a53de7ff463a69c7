/*
 * Serves posts to those who may read them, and takes new posts, deletions, likes, dislikes and
 * reports. Reading goes through feedAuthors, mayRead or findMoment, so the rule of who sees what
 * is kept outside this code; a new route that shows posts has to ask one of them too. One function
 * turns a row into what is sent and adds likes, comments and the favourite for the person asking.
 * Liking and deleting touch several tables and each run in one transaction.
 */
import type { Database } from 'libsql'
import type { Moment } from '../../src/api'
import { authorOf } from '../accounts/author'
import { getUser, updateUser } from '../accounts/users'
import { Refusal, ok } from '../base/answers'
import { text, upTo, whole } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { ownPicture } from '../base/ownPicture'
import { page as shownPage } from '../base/page'
import { page, paging } from '../base/paging'
import { open } from '../base/signedIn'
import { all, allIds, first, run } from '../base/sql'
import { keepComplaint } from '../complaints'
import type { Feature } from '../context'
import { favouriteOf } from '../favourites'
import { blockedIds } from '../im/rights'
import { forgetLikes, likerIds, toggleLike } from '../likes'
import { isFilm, postMedia } from '../postMedia'
import { reachesOthers } from '../reachesOthers'
import { isIn, once } from '../repeats'
import { commentsOf } from './comments'
import { notice, takeBackNotice } from './notices'
import { feedAuthors, findMoment, mayRead, type MomentRow } from './reading'

/** So many comments come with each post. */
const WITH_POST = { pageNo: 1, pageSize: 50 }

/** What people post for their friends. */
export const posts: Feature = {
  name: 'moments',
  tables: [
    `CREATE TABLE moment (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      authorId TEXT NOT NULL,
      content TEXT NOT NULL,
      media TEXT NOT NULL,
      hasPicture INTEGER NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX momentOfAuthor ON moment(authorId);
    CREATE TABLE momentDisliked (
      userId TEXT NOT NULL, momentId INTEGER NOT NULL, PRIMARY KEY (userId, momentId)
    ) WITHOUT ROWID`,
  ],

  serve(app, { db, im }) {
    /** The newest first, of these authors. */
    function listed(me: string, query: Parameters<typeof input>[0], authors: string[], onlyPictures = false) {
      const { before, ...asked } = input(query, { before: whole, ...paging })
      // Paging by before counts from a post and not from the top, so new or deleted posts don't
      // shift it. With before 4 and a pageSize of 3, ids 3, 2 and 1 follow; a pageNo of 2 must
      // become 1, or these would be skipped. Without before the limit is so high that it holds
      // back nothing. hasPicture >= 0 lets all posts through, >= 1 only those with pictures.
      const { result, total } = page<MomentRow>(
        db,
        // What follows a post is the first page of the rest.
        before ? { ...asked, pageNo: 1 } : asked,
        `SELECT * FROM moment WHERE authorId IN (SELECT value FROM json_each(?)) AND hasPicture >= ?
         AND id < ? ORDER BY id DESC`,
        JSON.stringify(authors),
        Number(onlyPictures),
        before || Number.MAX_SAFE_INTEGER,
      )
      return ok({ result: result.map((row) => momentShown(db, me, row)), total })
    }

    app.get('/moment/page', (request) => listed(request.me, request, feedAuthors(db, request.me)))
    app.get('/moment/page/vision', (request) =>
      listed(request.me, request, feedAuthors(db, request.me), true),
    )
    app.get('/moment/page/user', (request) => {
      const { userId } = input(request, { userId: text })
      // No authors means an empty page, not an error, for somebody whose posts the reader may not
      // see.
      return listed(request.me, request, mayRead(db, request.me, userId) ? [userId] : [])
    })

    app.get('/moment/three', (request) => {
      const { userId } = input(request, { userId: text })
      const sql = 'SELECT media FROM moment WHERE authorId = ? AND hasPicture = 1 ORDER BY id DESC LIMIT 3'
      const rows = mayRead(db, request.me, userId) ? all<{ media: string }>(db, sql, userId) : []
      // Three posts are enough, as each has at least one picture; with 1, 2 and 4 pictures the
      // seven are cut to the first three.
      return ok(rows.flatMap((row) => JSON.parse(row.media) as string[]).slice(0, 3))
    })

    app.get('/moment/detail', (request) => {
      const { momentId } = input(request, { momentId: whole })
      return ok(momentShown(db, request.me, findMoment(db, request.me, momentId)))
    })
    app.get('/moment/detail/:id', (request) => {
      return ok(momentShown(db, request.me, findMoment(db, request.me, input(request, { id: whole }).id)))
    })

    // What a favourite leads to. Only friends see the post, in the app.
    app.get('/share/moment.html', open, (request, reply) => {
      // The post isn't looked up, so the page is the same whether or not it exists.
      const { momentId } = input(request, { momentId: whole })
      const link = `<p><a href="/#/pages/sight/SightsDetail?id=${momentId}">在 Tessaly 中打开</a></p>`
      return reply.type('text/html; charset=utf-8').send(shownPage('动态只给好友看', link))
    })

    app.post('/moment/publish', reachesOthers, (request) => {
      const sent = input(request, { content: upTo(1000), url: postMedia })
      return ok(once(db, request, () => addMoment(db, request.me, sent), isIn(db, 'moment')))
    })

    app.post('/moment/del', (request) => {
      // findMoment comes first, so somebody who can't read the post gets its refusal and not the
      // 403, which would show that the post exists.
      const { id, authorId } = findMoment(db, request.me, input(request, { momentId: whole }).momentId)
      if (authorId !== request.me) throw new Refusal(403, '只能删除自己的动态')
      transaction(db, () => forgetMoment(db, id))
      return ok()
    })

    app.post('/moment/like', reachesOthers, (request) => {
      const { momentId } = input(request, { momentId: whole })
      // A request sent again would toggle the like off if it ran outside once.
      return ok(once(db, request, () => likeMoment(db, request.me, momentId)))
    })

    app.post('/moment/dislike', (request) => {
      const { id } = findMoment(db, request.me, input(request, { momentId: whole }).momentId)
      run(db, 'INSERT OR IGNORE INTO momentDisliked VALUES (?, ?)', request.me, id)
      return ok('已不喜欢')
    })

    app.post('/moment/report', reachesOthers, (request) => {
      const { momentId, authorId, reason } = input(request, {
        momentId: whole,
        authorId: upTo(100),
        reason: upTo(200),
      })
      // The author may have deleted it, or ended the friendship, since it was read.
      const subject = { type: 'moment', id: String(momentId), authorId }
      keepComplaint(db, request.me, { ...subject, reason: 0, subType: 0, content: reason, url: [] })
      return ok('已举报')
    })

    app.post('/user/info/cover', (request) => {
      const { cover } = input(request, { cover: ownPicture })
      // The old profile is spread in so that a new cover leaves its other fields as they were.
      updateUser(db, request.me, { profile: { ...getUser(db, request.me)!.profile, cover } })
      im.userChanged(request.me)
      return ok()
    })
  },

  /** What they said to others stays, under no name. */
  forget(db, userId) {
    for (const id of allIds(db, 'SELECT id FROM moment WHERE authorId = ?', userId)) {
      forgetMoment(db, Number(id))
    }
    // These are the likes given to other people's posts; those on the person's own went with the
    // posts above. The kind has to be named, because the table also holds likes of other features.
    run(db, "DELETE FROM liked WHERE kind = 'moment' AND userId = ?", userId)
    run(db, 'DELETE FROM momentDisliked WHERE userId = ?', userId)
  },
}

export function addMoment(
  db: Database,
  me: string,
  { content, url }: { content: string; url: string[] },
  time = Date.now(),
): Moment {
  if (!content.trim() && !url.length) throw new Refusal(400, '请输入内容或选择图片/视频')
  // Looking at the first file is enough, since pictures and films don't come together in one post.
  // A post of text alone has no url[0] and gets 0.
  const hasPicture = Number(!!url[0] && !isFilm(url[0]))
  const sql = `INSERT INTO moment (authorId, content, media, hasPicture, time)
    VALUES (?, ?, ?, ?, ?) RETURNING *`
  return momentShown(db, me, first<MomentRow>(db, sql, me, content, JSON.stringify(url), hasPicture, time)!)
}

export function likeMoment(db: Database, me: string, momentId: number, time = Date.now()) {
  const moment = findMoment(db, me, momentId)
  return transaction(db, () => {
    // The toggle's result decides about the notice: on means a new like to tell of, off means the
    // old notice goes. Both are in one transaction, so a failure leaves neither without the other.
    const now = toggleLike(db, me, 'moment', String(momentId), moment.authorId)
    if (now.on) notice(db, moment, me, 0, time)
    else takeBackNotice(db, momentId, me, 0)
    return now
  })
}

function forgetMoment(db: Database, id: number) {
  forgetLikes(db, 'moment', String(id))
  // The tables declare no foreign keys, so nothing cascades: a new table with a momentId has to be
  // added here, or its rows outlast the post.
  for (const table of ['momentComment', 'momentNotice', 'momentDisliked']) {
    run(db, `DELETE FROM ${table} WHERE momentId = ?`, id)
  }
  run(db, 'DELETE FROM moment WHERE id = ?', id)
}

function momentShown(db: Database, me: string, row: MomentRow): Moment {
  const id = String(row.id)
  // Likes of people whom the reader has blocked are left out here, and commentsOf does the same
  // for comments, so two readers can see different lists on one post.
  const blocked = new Set(blockedIds(db, me))
  const favourite = favouriteOf(db, me, 'moment', id)
  return {
    id: row.id,
    userInfo: authorOf(db, row.authorId),
    content: row.content,
    url: JSON.parse(row.media),
    createTime: new Date(row.time).toISOString(),
    likeUser: likerIds(db, 'moment', id)
      .filter((liker) => !blocked.has(liker))
      .map((liker) => authorOf(db, liker)),
    comments: commentsOf(db, me, row.id, WITH_POST),
    favoriteCount: favourite.count,
    favoriteId: favourite.id,
  }
}
