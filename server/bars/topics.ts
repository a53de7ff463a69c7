import type { Database } from 'libsql'
import type { Topic } from '../../src/api'
import { authorOf } from '../accounts/author'
import { getUser } from '../accounts/users'
import { Refusal, ok } from '../base/answers'
import { text, upTo, whole } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { page, paging } from '../base/paging'
import { first, run } from '../base/sql'
import type { Feature } from '../context'
import { favouriteOf } from '../favourites'
import { unseenAuthors } from '../im/rights'
import { forgetLikes, likesOf, toggleLike } from '../likes'
import { postMedia } from '../postMedia'
import { reachesOthers } from '../reachesOthers'
import { isIn, once } from '../repeats'
import { findTopic, type TopicRow } from './findTopic'
import { forgetFloors } from './floors'
import { barInShort, findBar } from './forums'
import { isPublic } from './privacy'
import { isSectionOf } from './sections'

export const topics: Feature = {
  name: 'barTopics',
  tables: [
    `CREATE TABLE topic (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      barId INTEGER NOT NULL,
      sectionId INTEGER NOT NULL,
      authorId TEXT NOT NULL,
      title TEXT NOT NULL,
      content TEXT NOT NULL,
      media TEXT NOT NULL,
      place TEXT NOT NULL,
      time INTEGER NOT NULL,
      shares INTEGER NOT NULL DEFAULT 0,
      views INTEGER NOT NULL DEFAULT 0
    );
    CREATE INDEX topicOfBar ON topic(barId);
    CREATE INDEX topicOfAuthor ON topic(authorId)`,
    `CREATE TABLE topicReader (
      topicId INTEGER NOT NULL, userId TEXT NOT NULL, PRIMARY KEY (topicId, userId)
    ) WITHOUT ROWID`,
  ],

  serve(app, { db }) {
    const listed = (
      me: string,
      asked: Parameters<typeof page>[1],
      sql: string,
      ...values: (string | number)[]
    ) => {
      const { result, total } = page<TopicRow>(db, asked, sql, ...values)
      return ok({ result: result.map((row) => topicShown(db, me, row)), total })
    }
    const unseen = (me: string) => JSON.stringify(unseenAuthors(db, me))

    app.get('/bbs/topic/page', (request) => {
      const { bbsId, ...asked } = input(request, { bbsId: whole, ...paging })
      const sql = `SELECT * FROM topic WHERE barId = ? AND authorId NOT IN (SELECT value FROM json_each(?))
        ORDER BY id DESC`
      return listed(request.me, asked, sql, bbsId, unseen(request.me))
    })

    // What many have read, and more of them lately.
    app.get('/bbs/topic/recommend', (request) => {
      const sql = `SELECT * FROM topic WHERE authorId NOT IN (SELECT value FROM json_each(?1))
        ORDER BY views * 86400000.0 / (?2 - time + 86400000) DESC, id DESC`
      return listed(request.me, input(request, paging), sql, unseen(request.me), Date.now())
    })

    app.get('/bbs/topic/user', (request) => {
      const { userId, ...asked } = input(request, { userId: text, ...paging })
      if (!isPublic(db, request.me, userId, 'postsPublic')) return ok({ result: [], total: 0 })
      return listed(
        request.me,
        asked,
        'SELECT * FROM topic WHERE authorId = ? ORDER BY time DESC, id DESC',
        userId,
      )
    })

    app.get('/bbs/statistic/count/user', (request) => {
      const { userId } = input(request, { userId: text })
      const sql = 'SELECT count(*) AS count FROM topic WHERE authorId = ?'
      const { count } = first<{ count: number }>(db, sql, userId)!
      return ok(isPublic(db, request.me, userId, 'postsPublic') ? count : 0)
    })

    app.get('/bbs/topic/detail', (request) => {
      const row = findTopic(db, input(request, { topicId: whole }).topicId)
      const sql = 'INSERT OR IGNORE INTO topicReader VALUES (?, ?) RETURNING 1'
      if (first(db, sql, row.id, request.me))
        run(db, 'UPDATE topic SET views = views + 1 WHERE id = ?', row.id)
      return ok(topicShown(db, request.me, row))
    })

    app.post('/bbs/topic/publish', reachesOthers, (request) => {
      const sent = input(request, {
        title: upTo(100),
        content: upTo(2000),
        moduleId: whole,
        bbsId: whole,
        url: postMedia,
      })
      return ok(once(db, request, () => addTopic(db, request.me, sent), isIn(db, 'topic')))
    })

    app.post('/bbs/topic/del', (request) => {
      const { id, authorId } = findTopic(db, input(request, { topicId: whole }).topicId)
      if (authorId !== request.me) throw new Refusal(403, '只能删除自己的帖子')
      transaction(db, () => {
        forgetFloors(db, id)
        forgetLikes(db, 'topic', String(id))
        run(db, 'DELETE FROM topicReader WHERE topicId = ?', id)
        run(db, 'DELETE FROM topic WHERE id = ?', id)
      })
      return ok()
    })

    app.post('/bbs/topic/like', (request) => {
      const { topicId } = input(request, { topicId: whole })
      const { id, authorId } = findTopic(db, topicId)
      return ok(once(db, request, () => toggleLike(db, request.me, 'topic', String(id), authorId)))
    })

    app.post('/bbs/topic/share', (request) => {
      const { id, shares } = findTopic(db, input(request, { topicId: whole }).topicId)
      const count = () => {
        run(db, 'UPDATE topic SET shares = shares + 1 WHERE id = ?', id)
        return { count: shares + 1 }
      }
      return ok(once(db, request, count))
    })
  },

  forget(db, userId) {
    run(db, 'DELETE FROM topicReader WHERE userId = ?', userId)
  },
}

interface NewTopic {
  title: string
  content: string
  /** 0 for none */
  moduleId: number
  bbsId: number
  url: string[]
}

export function addTopic(db: Database, me: string, sent: NewTopic, time = Date.now()): Topic {
  findBar(db, sent.bbsId)
  const title = sent.title.trim()
  if (!title) throw new Refusal(400, '请添加标题')
  if (sent.moduleId && !isSectionOf(db, sent.bbsId, sent.moduleId)) {
    throw new Refusal(400, '这个板块不属于所选的吧')
  }
  const sql = `INSERT INTO topic (barId, sectionId, authorId, title, content, media, place, time)
    VALUES (?, ?, ?, ?, ?, ?, ?, ?) RETURNING *`
  const place = getUser(db, me)!.profile.city || '未知'
  const values = [title, sent.content, JSON.stringify(sent.url), place, time]
  return topicShown(db, me, first<TopicRow>(db, sql, sent.bbsId, sent.moduleId, me, ...values)!)
}

function topicShown(db: Database, me: string, row: TopicRow): Topic {
  const id = String(row.id)
  const { on, count } = likesOf(db, me, 'topic', id)
  const favourite = favouriteOf(db, me, 'topic', id)
  const sql = `SELECT (SELECT count(*) FROM floor WHERE topicId = ?) AS floors,
    (SELECT name FROM barSection WHERE id = ?) AS section`
  const { floors, section } = first<{ floors: number; section: string | null }>(
    db,
    sql,
    row.id,
    row.sectionId,
  )!
  return {
    id,
    title: row.title,
    content: row.content,
    url: JSON.parse(row.media),
    createdAt: new Date(row.time).toISOString(),
    ipAddress: row.place,
    simpleUserInfo: authorOf(db, row.authorId),
    moduleName: section ?? '',
    tags: [],
    bbs: barInShort(db, me, findBar(db, row.barId)),
    hasLike: on,
    likeNum: count,
    shareNum: row.shares,
    floorNum: floors,
    favoriteCount: favourite.count,
    favoriteId: favourite.id,
    views: row.views,
  }
}
