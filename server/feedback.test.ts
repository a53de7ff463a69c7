/*
 * Plays both sides of the talk between users and operators through the test app. Users ask with
 * their name as the token, operators use the /phone routes without any. The tests cover the turns
 * that the two sides take, who may read what, what a complaint shows before and after its subject
 * is deleted, and which feedback is refused.
 */
import { expect, test } from 'vitest'
import { bars } from './bars'
import { cards } from './cards'
import { complaints } from './complaints'
import { feedback } from './feedback'
import { moments } from './moments'
import { operators } from './operators'
import { reviews } from './reviews'
import { testApp } from './testApp'

/**
 * Each call starts a new app, so the first feedback sent in a test has the id 1 that these helpers
 * rely on. Fields given by a test override the defaults.
 */
async function app() {
  const served = await testApp([feedback, complaints, operators], 'an', 'bo')
  const send = (fields: object) => served.ask('an', '/feedback', { content: '太慢', url: [], ...fields })
  const answer = (content: string) => served.ask('', '/phone/feedback', { feedbackId: 1, content })
  const write = (who: string, fields: object = {}) =>
    served.ask(who, '/feedback/reply/save', { feedbackId: 1, content: '还是慢', url: [], ...fields })
  const replies = async (who: string) => served.ask(who, '/feedback/reply/list?feedbackId=1')
  return { ...served, send, answer, write, replies }
}

test('user and operators take turns; a reply sent twice stands there once', async () => {
  const { ask, send, answer, write, replies } = await app()
  await send({ url: ['http://phone.local/files/a.png'], requestId: 'a' })
  // The same requestId again adds nothing, which the total of 1 below confirms. The picture's
  // address comes back without its host.
  await send({ url: ['http://phone.local/files/a.png'], requestId: 'a' })
  // No operator has answered yet, so it isn't the user's turn.
  expect(await write('an')).toMatchObject({ code: 400, msg: '请等待开发者回复后再继续留言' })
  await answer('哪一页？')
  // Without the requestId the second round would be refused, since the last reply is then the
  // user's own.
  for (const _ of [1, 2]) expect(await write('an', { requestId: 'b' })).toEqual({ code: 200, msg: 'success' })
  expect((await replies('an')).data).toMatchObject([
    { content: '哪一页？', isAdmin: true, userId: 'admin', url: [] },
    { content: '还是慢', isAdmin: false, userId: 'an' },
  ])
  const { data } = await ask('an', '/feedback/list')
  // The count takes in the replies of both sides.
  expect(data).toMatchObject({ total: 1, result: [{ id: '1', url: ['/files/a.png'], replyCount: 2 }] })
})

test('nobody else reads or answers a feedback, nor reads a complaint', async () => {
  const { ask, send, answer, write, replies } = await app()
  await send({})
  await answer('哪一页？')
  // The answer is 404, the same as for a feedback that doesn't exist, so bo can't tell that there
  // is one.
  for (const refused of [await write('bo'), await replies('bo')]) expect(refused).toMatchObject({ code: 404 })
  expect((await ask('bo', '/feedback/list')).data).toEqual({ result: [], total: 0 })

  const complaint = { type: 'user', id: 'an', reason: 1, subType: 103, content: '赌', url: [] }
  await ask('bo', '/complaint', complaint)
  expect((await ask('', '/phone/complaints')).data).toMatchObject([
    { by: 'bo', about: 'an', reason: '发布不适当内容对我造成骚扰 · 赌博' },
  ])
})

test('the operators read what a complaint is about, as long as it is there', async () => {
  const { ask, ctx } = await testApp(
    [complaints, operators, reviews, ...bars, ...moments, ...cards],
    'an',
    'bo',
  )
  // The rows go straight into the tables, as the routes that normally write them aren't under
  // test. The second review is anonymous and the second moment has a picture but no words.
  ctx.db.exec(`
    INSERT INTO review (authorId, targetId, content, time, anonymous) VALUES ('an', 'bo', '差', 1, 0), ('an', 'bo', '坏', 1, 1);
    INSERT INTO moment (authorId, content, media, hasPicture, time) VALUES ('an', '爬山', '[]', 0, 1), ('an', '', '[]', 1, 1);
    INSERT INTO topic (barId, sectionId, authorId, title, content, media, place, time)
      VALUES (1, 1, 'an', '求助', '怎么走', '[]', '{}', 1);
    INSERT INTO card VALUES ('c', 'an', '{"name":"安律师"}', '', 1)`)
  const said = { type: 1, searchableContent: '借我钱' }
  const { uid } = ctx.im.act('an').sendMessage({ type: 0, target: 'bo', line: 0 }, said, [])
  // Moment 3 was never written, and `constructor` is no kind of subject but a name that plain
  // objects inherit; looking it up carelessly would find something. Both should come out as the
  // bare id.
  const subjects = [
    'moment 1',
    'moment 2',
    'moment 3',
    'topic 1',
    'card c',
    'constructor 1',
    'comment 1',
    'comment 2',
    `message ${uid}`,
  ]
  for (const [type, id] of subjects.map((subject) => subject.split(' '))) {
    await ask('bo', '/complaint', { type, id, reason: 2, subType: 0, content: '', url: [] })
  }
  const read = async () => (await ask('', '/phone/complaints')).data.map((complaint: any) => complaint.about)
  const about = await read()
  const posts = ['an：爬山', 'an：[图片]', '3', 'an：求助', 'an：安律师', '1']
  // The list has the newest complaint first, hence the reversal. The anonymous review shows its
  // words without its author.
  expect(about.reverse()).toEqual([...posts, 'an：差', '坏', 'an：借我钱'])
  // Of what is deleted later its author is left, unless they have kept their name to themselves.
  for (const table of ['moment', 'topic', 'card', 'review', 'message']) ctx.db.exec(`DELETE FROM ${table}`)
  // Where the author was shown before, the name remains. The anonymous review falls back to its
  // id, 2, so that deleting it doesn't reveal who wrote it.
  expect((await read()).reverse()).toEqual(['an', 'an', '3', 'an', 'an', '1', 'an', '2', 'an'])
  // This topic is already gone when the complaint comes in, so the authorId sent along is all
  // there is to show.
  const late = { type: 'topic', id: '1', authorId: 'an', reason: 2, subType: 0, content: '', url: [] }
  await ask('bo', '/complaint', late)
  expect((await read())[0]).toBe('an')
})

// The second case is one character over the limit of 30 + 1 + 2000.
test.each([
  [{ content: ' ' }, '请输入反馈内容或上传截图'],
  [{ content: '长'.repeat(2032) }, '内容太长，最多 2031 个字'],
  [{ url: ['https://example.com/a.png'] }, '请先上传图片'],
])('a feedback is refused: %j', async (fields, msg) => {
  const { ask, send } = await app()
  expect(await send(fields)).toMatchObject({ code: 400, msg })
  // A refusal leaves no row behind.
  expect((await ask('an', '/feedback/list')).data.total).toBe(0)
})
