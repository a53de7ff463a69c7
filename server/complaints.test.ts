/*
 * Sends complaints through a test app and checks both the answer and the rows kept: one row for a
 * repeated request, none for a refused one.
 */
import { expect, test } from 'vitest'
import { complaints } from './complaints'
import { all } from './base/sql'
import { testApp } from './testApp'

const complaint = {
  type: 'user',
  id: 'bo',
  reason: 2,
  subType: 0,
  content: ' 借钱不还 ',
  url: ['/files/a.png'],
}

test('a complaint is kept once, in the name of who is signed in', async () => {
  const { ask, ctx } = await testApp([complaints], 'an', 'bo')
  // The body claims to come from bo, but the row must name an, who is signed in. Both sends carry
  // the same requestId, so the second is answered alike and adds nothing.
  const sent = { ...complaint, reporterId: 'bo', requestId: 'r' }
  for (const _ of [1, 2]) expect(await ask('an', '/complaint', sent)).toEqual({ code: 200, msg: 'success' })
  expect(all(ctx.db, 'SELECT reporterId, subject, content, pictures FROM complaint')).toEqual([
    { reporterId: 'an', subject: 'bo', content: '借钱不还', pictures: '["/files/a.png"]' },
  ])
})

// Each case spoils one field of the valid complaint above. Ten pictures are one too many.
test.each<[string, object, string]>([
  ['nothing', { id: '' }, '没有说明投诉的对象'],
  ['an unknown reason', { reason: 9 }, '请选择投诉原因'],
  ['a reason without its kind', { reason: 1 }, '请选择投诉原因'],
  ['a picture from elsewhere', { url: ['https://example.com/a.png'] }, '请先上传图片'],
  ['ten pictures', { url: Array(10).fill('/files/a.png') }, '最多上传 9 张图片'],
])('a complaint about %s is refused', async (_, fields, msg) => {
  const { ask, ctx } = await testApp([complaints], 'an')
  expect(await ask('an', '/complaint', { ...complaint, ...fields })).toMatchObject({ code: 400, msg })
  expect(all(ctx.db, 'SELECT id FROM complaint')).toEqual([])
})
