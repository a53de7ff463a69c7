/*
 * Stores long articles and serves them as JSON to the app and as a page for sharing. A request for
 * the first article also brings the list of the newest, while any other id brings just that
 * article or a 404. Rows pass through `inShort` for lists, and `shown` adds to that what a reader
 * sees on opening one, part of which depends on who asks.
 */
import type { Database } from 'libsql'
import type { Article, ArticleInShort } from '../src/api/articles'
import { authorOf } from './accounts/author'
import { getUser } from './accounts/users'
import { ok, Refusal } from './base/answers'
import { whole } from './base/checks'
import { input } from './base/input'
import { servePage } from './base/sharePage'
import { all, first, run } from './base/sql'
import { timeText } from './base/timeText'
import type { Feature } from './context'
import { isFollowing } from './follows'

/**
 * The fields are named exactly like the columns, which `addArticle` relies on.
 */
interface NewArticle {
  userId: string
  title: string
  subtitle: string
  image: string
  content: string
  shares: number
  comments: number
  likes: number
  favorites: number
  time: number
}

type Row = NewArticle & { id: number }

/** What people have written at length. There is no way yet to write one from a phone. */
export const articles: Feature = {
  name: 'articles',
  tables: [
    `CREATE TABLE article (
      id INTEGER PRIMARY KEY,
      userId TEXT NOT NULL,
      title TEXT NOT NULL,
      subtitle TEXT NOT NULL,
      image TEXT NOT NULL,
      content TEXT NOT NULL,
      shares INTEGER NOT NULL,
      comments INTEGER NOT NULL,
      likes INTEGER NOT NULL,
      favorites INTEGER NOT NULL,
      time INTEGER NOT NULL
    )`,
  ],

  serve(app, { db }) {
    app.get('/article/detail', (request) => {
      // A missing id and 0 both become 1.
      const id = input(request, { id: whole }).id || 1
      if (id !== 1) return ok(shown(db, find(db, id), request.me))
      // The lists ask for the first article, also where there is none yet.
      const newest = all<Row>(db, 'SELECT * FROM article ORDER BY time DESC, id DESC LIMIT 100')
      const oldest = newest.find((row) => row.id === 1)
      const articles = newest.map((row) => inShort(db, row))
      // Spreading undefined adds nothing: with no articles at all, the answer is just an empty
      // `articles` list and not a 404.
      return ok({ ...(oldest && shown(db, oldest, request.me)), articles })
    })

    servePage(app, '/share/article.html', 'articleId', whole, (id) => {
      const { title, userId, content } = find(db, id)
      return [title, authorOf(db, userId).displayName, content, `article/ArticleDetail?id=${id}`]
    })
  },
}

/**
 * The object's own keys become the column names, so it may hold nothing but columns, and keys must
 * not come from a request. Values are bound in the same order as the names.
 */
export function addArticle(db: Database, article: NewArticle) {
  const names = Object.keys(article)
  const sql = `INSERT INTO article (${names}) VALUES (${names.map(() => '?')})`
  run(db, sql, ...Object.values(article))
}

function find(db: Database, id: number) {
  const row = first<Row>(db, 'SELECT * FROM article WHERE id = ?', id)
  // Ends the request with 404 for both the detail route and the share page, so their callers need
  // no check for null.
  if (!row) throw new Refusal(404, '文章不存在或已删除')
  return row
}

function inShort(db: Database, { id, userId, title, subtitle, image, likes, comments }: Row): ArticleInShort {
  // The author's display name goes out as `source`; the rest of the author's fields are spread
  // into the article.
  const { displayName: source, ...author } = authorOf(db, userId)
  return { id, title, subtitle, image, ...author, source, description: subtitle, likes, comments }
}

function shown(db: Database, row: Row, me: string): Article {
  const { userId, displayName: name, avatar } = authorOf(db, row.userId)
  const time = timeText(row.time)
  // Some values go out under two names, as with `favorites` and `favoriteCount`, so a change must
  // reach both. The city is cut at the first blank or 市: 上海市 becomes 上海, and a missing one becomes
  // "".
  return {
    ...inShort(db, row),
    content: row.content,
    author: { userId, name, avatar },
    authorName: name,
    authorAvatar: avatar,
    isFollowing: isFollowing(db, me, userId),
    publishTime: time,
    publishDate: time.slice(0, 10),
    ipLocation: getUser(db, row.userId)?.profile.city?.split(/[ 市]/)[0] ?? '',
    shareCount: row.shares,
    commentCount: row.comments,
    likeCount: row.likes,
    favorites: row.favorites,
    favoriteCount: row.favorites,
  }
}
