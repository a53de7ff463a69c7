import { expect, test } from 'vitest'
import { nearby } from './accounts/nearby'
import { activityFeatures } from './activities'
import { addActivity } from './activities/writing'
import { REVIEW } from './activities/reading'
import { testPlan } from './activities/testPlan'
import { bars } from './bars'
import { cards } from './cards'
import { complaints } from './complaints'
import { favourites } from './favourites'
import { follows } from './follows'
import { groups } from './groups'
import { joining } from './groups/joining'
import { befriend } from './im/operations/friends'
import { likes } from './likes'
import { moments } from './moments'
import { reviews } from './reviews'
import { testApp } from './testApp'

const praise = { content: '很好', value1: 5, value2: 5, value3: 5, baseScore: 1, anonymous: 0, url: [] }
const content = '你好'

/** 安 and 才 each have a card, a topic, an activity and a post; 安 has also spoken under all that is 才's and 波's. */
async function town() {
  const people = [nearby, follows, reviews, complaints, favourites, groups, joining]
  const posts = [...bars, ...moments, ...cards, ...activityFeatures]
  const app = await testApp([{ ...likes, serve() {} }, ...people, ...posts], 'an', 'bo', 'cai')
  const { ask, ctx } = app
  befriend(ctx.db, 'an', 'bo')
  befriend(ctx.db, 'bo', 'cai')
  befriend(ctx.db, 'an', 'cai')
  const post = async (who: string, path: string, body: object) => (await ask(who, path, body)).data
  const avatar = '/files/a.png'
  const { id: bbsId } = await post('cai', '/bbs/info/create', { name: '看云', categoryId: 2, avatar })

  async function things(who: string) {
    await ask(who, '/user/card/save', { name: who, introduction: '我', roleId: 4 })
    const [{ id: cardId }] = (await ask(who, '/user/card')).data
    const { id: topicId } = await post(who, '/bbs/topic/publish', { title: '云', bbsId, url: [] })
    const activityId = addActivity(ctx.db, who, testPlan(), Date.now() - REVIEW)
    const { id: momentId } = await post(who, '/moment/publish', { content: '云', url: [] })
    const { id: cardCommentId } = await post('an', '/user/card/comment/publish', { cardId, content })
    const { id: floorId } = await post('an', '/bbs/floor/publish', { topicId, content })
    await post('an', '/moment/comment/publish', { momentId, content })
    return { cardId, topicId, activityId, momentId, cardCommentId, floorId }
  }
  const [hers, others, his] = [await things('an'), await things('cai'), await things('bo')]
  const { id: reviewId } = await post('an', '/user/comment', { ...praise, targetId: 'cai' })
  const hidden = { ...praise, anonymous: 1, targetId: 'cai' }
  const { id: hiddenReviewId } = await post('an', '/user/comment', hidden)
  return { ...app, hers, others, his, reviewId, hiddenReviewId }
}
type Town = Awaited<ReturnType<typeof town>>

const toHer = { toUserId: 'an', content }
const refused: [what: string, path: string, body: (there: Town) => object][] = [
  ['reviews her', '/user/comment', () => ({ ...praise, targetId: 'an' })],
  ['reviews her without a name', '/user/comment', () => ({ ...praise, anonymous: 1, targetId: 'an' })],
  ['answers her review', '/user/comment/sub', ({ reviewId }) => ({ parentId: reviewId, content })],
  ['follows her', '/bbs/user/relation/follow', () => ({ targetId: 'an' })],
  ['writes on her card', '/user/card/comment/publish', ({ hers }) => ({ ...hers, content })],
  [
    'answers on her card',
    '/user/card/comment/reply/publish',
    ({ hers }) => ({ commentId: hers.cardCommentId, ...toHer }),
  ],
  [
    'answers her on another card',
    '/user/card/comment/reply/publish',
    ({ others }) => ({ commentId: others.cardCommentId, ...toHer }),
  ],
  ['answers her topic', '/bbs/floor/publish', ({ hers }) => ({ ...hers, content })],
  ['answers below it', '/bbs/comment/publish', ({ hers }) => ({ floorId: hers.floorId, content })],
  ['answers her elsewhere', '/bbs/comment/publish', ({ others }) => ({ floorId: others.floorId, content })],
  ['answers her under a post', '/moment/comment/publish', ({ others }) => ({ ...others, ...toHer })],
  ['writes on her activity', '/activity/message/send', ({ hers }) => ({ ...hers, content })],
  ['signs up for it', '/activity/join', ({ hers }) => ({ ...hers, message: content })],
]

test.each(refused)('who is blocked is refused when he %s', async (_, path, body) => {
  const there = await town()
  const { ask, ctx } = there
  ctx.im.act('an').setBlackList('bo', true)
  const answer = { code: 403, msg: '由于对方的设置，你不能这样做' }
  expect(await ask('bo', path, body(there))).toEqual(answer)
  expect((await ask('cai', path, { ...body(there), targetId: 'an' })).code).toBe(200)
  ctx.im.act('an').setBlackList('bo', false)
  expect((await ask('bo', path, body(there))).code).toBe(200)
})

test('who is blocked still answers on what is his own, and complains; nothing tells him what she wrote without a name', async () => {
  const { ask, ctx, his, hiddenReviewId } = await town()
  ctx.im.act('an').setBlackList('bo', true)
  const said: [path: string, body: object][] = [
    ['/user/card/comment/reply/publish', { commentId: his.cardCommentId, ...toHer }],
    ['/bbs/comment/publish', { floorId: his.floorId, ...toHer }],
    ['/moment/comment/publish', { momentId: his.momentId, ...toHer }],
    ['/user/comment/sub', { parentId: hiddenReviewId, content }],
    ['/complaint', { type: 'user', id: 'an', reason: 3, url: [] }],
  ]
  for (const [path, body] of said) expect([path, (await ask('bo', path, body)).code]).toEqual([path, 200])
})

test('two of whom one has blocked the other don’t find each other nearby', async () => {
  const { ask, ctx } = await town()
  const look = async (who: string) => {
    const { data } = await ask(who, '/user/info/near?longitude=116.4&latitude=39.9&distance=5')
    return data.map(({ userId }: { userId: string }) => userId)
  }
  await look('an')
  expect(await look('bo')).toEqual(['an'])
  ctx.im.act('an').setBlackList('bo', true)
  expect([await look('bo'), await look('an')]).toEqual([[], []])
})

test('who asks to join hears nothing from a manager who has blocked him, but from the others', async () => {
  const { ask, ctx } = await town()
  const { act } = ctx.im
  act('an').createGroup('club', 2, '读书', '', '', ['cai'], '')
  act('an').setGroupManager('club', true, ['cai'])
  await ask('an', '/group/setAudit', { gid: 'club', audit: 1 })
  act('an').setBlackList('bo', true)
  expect((await ask('bo', '/group/request', { gid: 'club', reason: content })).code).toBe(200)
  const asked = async (who: string) => (await ask(who, '/group/request/list')).data.length
  expect([await asked('an'), await asked('cai')]).toEqual([0, 1])
})
