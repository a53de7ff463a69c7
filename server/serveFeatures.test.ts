import { expect, test } from 'vitest'
import { ok, Refusal } from './base/answers'
import { transaction } from './base/database'
import { listOf, text, whole } from './base/checks'
import { input } from './base/input'
import { page, paging } from './base/paging'
import { open } from './base/signedIn'
import { all, run } from './base/sql'
import type { Feature } from './context'
import { testApp } from './testApp'

const notes: Feature = {
  name: 'notes',
  tables: ['CREATE TABLE note (author TEXT, text TEXT)'],
  serve(app, { db, im }) {
    app.get('/notes', (request) => {
      const asked = input(request, paging)
      return ok(page(db, asked, 'SELECT text FROM note WHERE author = ? ORDER BY rowid', request.me))
    })
    app.post('/notes', (request) => {
      const { texts } = input(request, { texts: listOf(text), stars: whole })
      transaction(db, () => {
        for (const each of texts) run(db, 'INSERT INTO note VALUES (?, ?)', request.me, each)
        if (texts.includes('')) throw new Refusal(400, '请写点什么')
      })
      return ok()
    })
    app.get('/notes/count', open, () => ok(all(db, 'SELECT 1 FROM note').length))
    app.post('/notes/ask', (request) => ok(im.act(request.me).sendFriendRequest('nobody', '', '')))
  },
}

test('a route knows who asks, reads checked fields, pages, and refuses in words', async () => {
  const { ask } = await testApp([notes], 'an', 'bo')
  const refused = (code: number, msg: string) => ({ code, msg })

  expect(await ask('an', '/notes', { texts: ['一', '二', '三'] })).toEqual({ code: 200, msg: 'success' })
  expect(await ask('an', '/notes?pageNo=2&pageSize=2')).toMatchObject({
    data: { result: [{ text: '三' }], total: 3 },
  })
  expect(await ask('bo', '/notes')).toMatchObject({ data: { result: [], total: 0 } })

  expect(await ask('', '/notes')).toEqual(refused(401, '请先登录'))
  expect(await ask('', '/notes/count')).toMatchObject({ data: 3 })
  const neither = { toString: 1, valueOf: 1 }
  for (const odd of [
    {},
    { texts: '一' },
    { texts: [{}] },
    ...['x', neither].map((stars) => ({ texts: [], stars })),
  ]) {
    expect(await ask('an', '/notes', odd)).toEqual(refused(400, '请求的内容有误'))
  }
  expect(await ask('an', '/notes', { texts: ['四', ''] })).toEqual(refused(400, '请写点什么'))
  expect(await ask('', '/notes/count')).toMatchObject({ data: 3 })
  expect(await ask('an', '/notes/ask', {})).toEqual(refused(400, '对方不存在或已离开'))
})
