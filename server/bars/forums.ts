import type { Database } from 'libsql'
import type { Bar, BarCategory, BarInShort, Toggled } from '../../src/api'
import { authorOf } from '../accounts/author'
import { Refusal, ok } from '../base/answers'
import { name, text, whole } from '../base/checks'
import { input } from '../base/input'
import { ownPicture } from '../base/ownPicture'
import { page, paging } from '../base/paging'
import { all, first, run } from '../base/sql'
import type { Feature } from '../context'
import { reachesOthers } from '../reachesOthers'
import { once } from '../repeats'
import { isPublic } from './privacy'

/** Their ids last. */
const barCategories: BarCategory[] = [
  { id: 1, name: '户外运动' },
  { id: 2, name: '摄影' },
  { id: 3, name: '美食' },
  { id: 4, name: '手艺' },
  { id: 5, name: '植物' },
  { id: 6, name: '宠物' },
  { id: 7, name: '读书' },
  { id: 8, name: '音乐影视' },
  { id: 9, name: '数码' },
  { id: 10, name: '语言学习' },
  { id: 11, name: '同城生活' },
]

interface Row {
  id: number
  name: string
  avatar: string
  cover: string
  intro: string
  rules: string
  /** names as a JSON list */
  tags: string
  creatorId: string
}

/** The bars themselves, and who has joined which. */
export const forums: Feature = {
  name: 'bars',
  tables: [
    `CREATE TABLE bar (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      name TEXT NOT NULL,
      categoryId INTEGER NOT NULL,
      avatar TEXT NOT NULL,
      cover TEXT NOT NULL DEFAULT '',
      intro TEXT NOT NULL DEFAULT '',
      rules TEXT NOT NULL DEFAULT '',
      tags TEXT NOT NULL DEFAULT '[]',
      creatorId TEXT NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX barOfCreator ON bar(creatorId);
    CREATE TABLE barMember (
      userId TEXT NOT NULL, barId INTEGER NOT NULL, time INTEGER NOT NULL, PRIMARY KEY (userId, barId)
    ) WITHOUT ROWID;
    CREATE INDEX memberOfBar ON barMember(barId)`,
  ],

  serve(app, { db }) {
    app.get('/bbs/category/list', () => ok(barCategories))

    app.get('/bbs/info/page', (request) => {
      const { keyword, categoryId, ...asked } = input(request, {
        keyword: text,
        categoryId: whole,
        ...paging,
      })
      const sql = `SELECT * FROM bar WHERE ?1 IN (0, categoryId) AND instr(lower(name), lower(?2))
        ORDER BY (SELECT count(*) FROM barMember WHERE barId = bar.id) DESC, id`
      return ok(listed(db, request.me, asked, sql, categoryId, keyword.trim()))
    })

    app.get('/bbs/info/random5', (request) => {
      const rows = all<Row>(db, 'SELECT * FROM bar ORDER BY random() LIMIT 5')
      return ok(rows.map((row) => barInShort(db, request.me, row)))
    })

    app.get('/bbs/info/created/:userId', (request) => {
      const { userId, ...asked } = input(request, { userId: text, ...paging })
      if (!isPublic(db, request.me, userId, 'profilePublic')) return ok({ result: [], total: 0 })
      return ok(
        listed(db, request.me, asked, 'SELECT * FROM bar WHERE creatorId = ? ORDER BY id DESC', userId),
      )
    })

    app.get('/bbs/info/followed/:userId', (request) => {
      const { userId, ...asked } = input(request, { userId: text, ...paging })
      if (!isPublic(db, request.me, userId, 'followedBarsPublic')) return ok({ result: [], total: 0 })
      const sql = `SELECT bar.* FROM barMember JOIN bar ON bar.id = barId WHERE userId = ?
        ORDER BY barMember.time DESC, barId DESC`
      return ok(listed(db, request.me, asked, sql, userId))
    })

    app.get('/bbs/info/detail', (request) =>
      ok(barShown(db, request.me, findBar(db, input(request, { id: whole }).id))),
    )

    app.post('/bbs/info/create', reachesOthers, (request) => {
      const sent = input(request, {
        name: name(30),
        categoryId: whole,
        avatar: ownPicture,
      })
      return ok(once(db, request, () => createBar(db, request.me, sent)))
    })

    app.post('/bbs/user/follow', (request) => {
      const { id, follow } = input(request, { id: whole, follow: whole })
      findBar(db, id)
      if (follow) joinBar(db, request.me, id)
      else run(db, 'DELETE FROM barMember WHERE userId = ? AND barId = ?', request.me, id)
      return ok({ on: !!follow, count: members(db, id) } satisfies Toggled)
    })
  },

  /** The bars that somebody made go on. */
  forget(db, userId) {
    run(db, 'DELETE FROM barMember WHERE userId = ?', userId)
  },
}

export function findBar(db: Database, id: number): Row {
  const row = first<Row>(db, 'SELECT * FROM bar WHERE id = ?', id)
  if (!row) throw new Refusal(404, '这个吧不存在')
  return row
}

interface NewBar {
  name: string
  categoryId: number
  avatar: string
}

/** Whoever creates a bar is its first member. */
export function createBar(db: Database, me: string, made: NewBar, time = Date.now()): Bar {
  if (!barCategories.some(({ id }) => id === made.categoryId)) throw new Refusal(400, '请选择吧目录')
  if (!made.avatar) throw new Refusal(400, '请选择吧头像')
  const sql = 'INSERT INTO bar (name, categoryId, avatar, creatorId, time) VALUES (?, ?, ?, ?, ?) RETURNING *'
  const row = first<Row>(db, sql, made.name.trim(), made.categoryId, made.avatar, me, time)!
  joinBar(db, me, row.id, time)
  return barShown(db, me, row)
}

export function joinBar(db: Database, userId: string, barId: number, time = Date.now()) {
  run(db, 'INSERT OR IGNORE INTO barMember VALUES (?, ?, ?)', userId, barId, time)
}

const members = (db: Database, id: number) =>
  first<{ count: number }>(db, 'SELECT count(*) AS count FROM barMember WHERE barId = ?', id)!.count

function listed(
  db: Database,
  me: string,
  asked: Parameters<typeof page>[1],
  sql: string,
  ...values: (string | number)[]
) {
  const { result, total } = page<Row>(db, asked, sql, ...values)
  return { result: result.map((row) => barInShort(db, me, row)), total }
}

export function barInShort(db: Database, me: string, { id, name, avatar }: Row): BarInShort {
  const sql = `SELECT (SELECT count(*) FROM topic WHERE barId = ?1) AS topicNum,
    EXISTS (SELECT 1 FROM barMember WHERE userId = ?2 AND barId = ?1) AS follow`
  const counts = first<{ topicNum: number; follow: number }>(db, sql, id, me)!
  return { id: String(id), name, avatar, fansNum: members(db, id), ...counts }
}

function barShown(db: Database, me: string, row: Row): Bar {
  const { cover, intro, rules, tags, creatorId } = row
  return {
    ...barInShort(db, me, row),
    cover,
    intro,
    rules,
    groupCount: 0,
    tags: (JSON.parse(tags) as string[]).map((tag, i) => ({ id: String(i + 1), name: tag })),
    creator: authorOf(db, creatorId),
  }
}
