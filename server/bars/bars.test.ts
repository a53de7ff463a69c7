/*
 * Tests the bars through their routes: who may do what, which input is refused, what repeated
 * requests do, what blocking and privacy settings hide, and how floors are ordered. Each test
 * begins with `town`, which builds a fresh app with one bar, one section, one topic and one floor,
 * so the ids in the tests can be written out as 1 and 2. Three users take fixed parts: an owns the
 * bar, bo writes in it and cai is a stranger.
 */
import { expect, test } from 'vitest'
import { favourites } from '../favourites'
import { addTopic } from './topics'
import { addFloor, addReply } from './floors'
import { likes, toggleLike } from '../likes'
import { testApp } from '../testApp'
import { bars } from '.'

/**
 * Passes as an uploaded picture by its path under /files/, though no file is uploaded here.
 */
const avatar = '/files/a.png'

/** 安 has made a bar with a section. 波 has written a topic there and answered it. */
async function town() {
  // `likes` gets a `serve` that does nothing, so it takes part without adding routes.
  const app = await testApp([{ ...likes, serve() {} }, favourites, ...bars], 'an', 'bo', 'cai')
  const { ask, ctx } = app
  const bar = (await ask('an', '/bbs/info/create', { name: ' 看云 ', categoryId: 2, avatar })).data
  // The first section gets id 1, which the topic below names as its `moduleId`.
  await ask('an', '/bbs/module/create', { bbsId: bar.id, name: '早上', icon: '🌅' })
  // Returned as well, so that tests can publish the same body again as somebody else.
  const topic = { title: '卷云', content: '', bbsId: bar.id, moduleId: '1', url: [avatar] }
  const { id: topicId } = (await ask('bo', '/bbs/topic/publish', topic)).data
  const { id: floorId } = (await ask('bo', '/bbs/floor/publish', { topicId, content: '补一张' })).data
  /** What somebody reads there, by its texts. */
  const reads = async (who: string, path: string) =>
    (await ask(who, path)).data.result.map((row: any) => row.title ?? row.name ?? row.content)
  const block = (who: string, whom: string) => ctx.im.act(who).setBlackList(whom, true)
  return { ...app, db: ctx.db, bar, topic, topicId, floorId, reads, block }
}

const done = 200
// The codes stand in the order bo, an, cai. Owning the bar lets an make and change sections, but
// not delete what bo wrote.
test.each<
  [what: string, path: string, body: (t: Awaited<ReturnType<typeof town>>) => object, codes: number[]]
>([
  [
    'makes a section',
    'module/create',
    ({ bar }) => ({ bbsId: bar.id, name: '晚上', icon: '🌃' }),
    [403, done, 403],
  ],
  [
    'changes one',
    'module/edit',
    ({ bar }) => ({ id: 1, bbsId: bar.id, name: '晚', icon: '' }),
    [403, done, 403],
  ],
  ['posts', 'topic/publish', ({ topic }) => topic, [done, done, done]],
  ['answers', 'floor/publish', ({ topicId }) => ({ topicId, content: '好' }), [done, done, done]],
  ['deletes a floor', 'floor/del', ({ floorId }) => ({ floorId }), [done, 403, 403]],
  ['deletes a topic', 'topic/del', ({ topicId }) => ({ topicId }), [done, 403, 403]],
])('who %s: its author, the bar’s creator, a stranger', async (_, path, body, codes) => {
  const answers = await Promise.all(
    ['bo', 'an', 'cai'].map(async (who) => {
      // Each asker gets a town of their own; in a shared one, bo's deletion would leave the other
      // two a 404 instead of a 403.
      const there = await town()
      return (await there.ask(who, `/bbs/${path}`, body(there))).code
    }),
  )
  expect(answers).toEqual(codes)
})

// Each case is refused for the reason in its message. The blank name holds a zero-width space,
// which `trim` alone would leave standing, and the icon `//x.com/a.png` begins with a slash yet
// leads to another host.
test.each<[string, string, object, string]>([
  ['a name of blanks', 'info/create', { name: ' \u200b', categoryId: 2, avatar }, '名称不能为空'],
  ['an unknown category', 'info/create', { name: '云', categoryId: 99, avatar }, '请选择吧目录'],
  [
    'a picture from elsewhere',
    'topic/publish',
    { title: '云', bbsId: 1, url: ['https://x.com/a.png'] },
    '请先上传图片',
  ],
  [
    'a film beside pictures',
    'topic/publish',
    { title: '云', bbsId: 1, url: [avatar, '/files/b.mp4'] },
    '不能同时选择图片和视频',
  ],
  [
    'a section’s icon from elsewhere',
    'module/create',
    { bbsId: 1, name: '早', icon: '//x.com/a.png' },
    '请先上传图片',
  ],
  ['no title', 'topic/publish', { title: ' ', bbsId: 1, url: [] }, '请添加标题'],
  [
    'another bar’s section',
    'topic/publish',
    { title: '云', bbsId: 2, moduleId: 1 },
    '这个板块不属于所选的吧',
  ],
  ['an answer to nothing', 'floor/publish', { topicId: 99, content: '好' }, '这条帖子已不存在'],
  [
    'words put into a stranger’s ear',
    'comment/publish',
    { floorId: 1, toUserId: 'cai', content: '好' },
    '请求的内容有误',
  ],
])('refuses %s', async (_, path, body, msg) => {
  const { ask } = await town()
  // This bar gets id 2 and has no section, so section 1 with bar 2 is a mismatch. cai has also
  // said nothing on floor 1, so nobody can address a reply to cai there.
  await ask('cai', '/bbs/info/create', { name: '听雨', categoryId: 2, avatar })
  expect(await ask('bo', `/bbs/${path}`, body)).toMatchObject({ msg })
})

test('what is sent again after a lost answer is done once', async () => {
  const { ask, topic, topicId, floorId, reads } = await town()
  // Both rounds use the same request ids. A like is a toggle, so without that memory the second
  // round would switch it off and give a count of 0.
  for (const _ of [1, 2]) {
    await ask('an', '/bbs/topic/publish', { ...topic, title: '积云', requestId: 't' })
    await ask('an', '/bbs/floor/publish', { topicId, content: '我也有', requestId: 'f' })
    await ask('an', '/bbs/comment/publish', { floorId, content: '哪天的', requestId: 'c' })
    expect((await ask('an', '/bbs/topic/like', { topicId, requestId: 'l' })).data).toEqual({
      on: true,
      count: 1,
    })
    expect((await ask('an', '/bbs/topic/share', { topicId, requestId: 's' })).data).toEqual({ count: 1 })
  }
  expect(await reads('an', '/bbs/topic/page?bbsId=1')).toEqual(['积云', '卷云'])
  expect(await reads('an', `/bbs/floor/page?topicId=${topicId}`)).toEqual(['补一张', '我也有'])
  expect(await reads('an', `/bbs/comment/page?floorId=${floorId}`)).toEqual(['哪天的'])
})

test('who is blocked is gone from topics, floors and replies; of whom one likes to see less, from topics', async () => {
  const { ask, ctx, topicId, reads, block } = await town()
  // an answers under bo's topic and bo replies to that, so bo is present at all three levels that
  // are read below.
  const { id: floorId } = (await ask('an', '/bbs/floor/publish', { topicId, content: '好看' })).data
  await ask('bo', '/bbs/comment/publish', { floorId, content: '谢谢' })
  const seen = () =>
    Promise.all([
      reads('an', '/bbs/topic/page?bbsId=1'),
      reads('an', `/bbs/floor/page?topicId=${topicId}`),
      reads('an', `/bbs/comment/page?floorId=${floorId}`),
    ])
  expect(await seen()).toEqual([['卷云'], ['补一张', '好看'], ['谢谢']])
  // Being less interested takes away bo's topic from the list, but bo's floor and reply stay.
  ctx.im.act('an').setUserSetting('not_interested', 'bo', 'true')
  expect(await seen()).toEqual([[], ['补一张', '好看'], ['谢谢']])
  await block('an', 'bo')
  // Blocking also removes bo's floor and reply; an's own floor remains.
  expect(await seen()).toEqual([[], ['好看'], []])
  // What an has blocked changes nothing for cai.
  expect(await reads('cai', '/bbs/topic/page?bbsId=1')).toEqual(['卷云'])
})

// The three numbers are what bo still sees of an: bars made, bars followed and topics, in the
// order of `lists`. Hiding the followed bars, for example, leaves 1, 0, 1.
test.each<[setting: string, created: number, joined: number, topics: number]>([
  ['followedBarsPublic', 1, 0, 1],
  ['postsPublic', 1, 1, 0],
  ['profilePublic', 0, 0, 0],
])('with %s off, others see less; oneself and the bar lose nothing', async (setting, ...left) => {
  const { ask, topic, reads } = await town()
  // With this an has one topic too, beside the bar that an made and follows, so each list has one
  // entry to lose.
  await ask('an', '/bbs/topic/publish', topic)
  await ask('an', '/bbs/user/settings', { [setting]: false })
  const lists = ['info/created/an', 'info/followed/an', 'topic/user?userId=an']
  const counted = (who: string) =>
    Promise.all(lists.map(async (path) => (await reads(who, `/bbs/${path}`)).length))
  expect(await counted('bo')).toEqual(left)
  expect(await counted('an')).toEqual([1, 1, 1])
  const topics = async (who: string) => (await ask(who, '/bbs/statistic/count/user?userId=an')).data
  // The number of topics must agree with the list: a hidden topic is not counted for others, but
  // still is for an.
  expect([await topics('bo'), await topics('an')]).toEqual([left[2], 1])
  // The bar's own page keeps both topics, bo's and an's, whatever the setting.
  expect(await reads('bo', '/bbs/topic/page?bbsId=1')).toHaveLength(2)
})

test('each order gives every one of 130 floors once', async () => {
  const { ask, db } = await town()
  const topicId = Number(addTopic(db, 'an', { title: '长', content: '', moduleId: 0, bbsId: 1, url: [] }).id)
  const ids = Array.from({ length: 130 }, (_, i) => {
    // Every third floor is by an, the topic's author: 0, 3 and so on up to 129. The likes on each
    // seventh and replies to each fifth make groups that overlap, as at 0 and 35.
    const { id } = addFloor(db, i % 3 ? 'bo' : 'an', topicId, `${i}`)
    if (i % 7 === 0) toggleLike(db, 'cai', 'floor', id, 'bo')
    if (i % 5 === 0) addReply(db, 'cai', { floorId: Number(id), toUserId: '', content: '嗯' })
    return Number(id)
  })
  const inOrder = async (order: number) => {
    // 13 pages of 10 hold all 130 floors; the 14th must come back empty.
    const pages = Array.from({ length: 14 }, (_, i) =>
      ask('cai', `/bbs/floor/page?topicId=${topicId}&order=${order}&pageNo=${i + 1}&pageSize=10`),
    )
    return (await Promise.all(pages)).flatMap(({ data }) => data.result)
  }
  const [asTheyCame, newest, liked, own] = await Promise.all([0, 1, 2, 3].map(inOrder))
  const idsOf = (floors?: any[]) => floors!.map(({ id }) => Number(id))
  expect(idsOf(asTheyCame)).toEqual(ids)
  expect(idsOf(newest)).toEqual(ids.toReversed())
  // Many floors have equal ranks, so here only completeness is checked, by sorting the ids again.
  expect(idsOf(liked).toSorted((a, b) => a - b)).toEqual(ids)
  // No floor has more than one like or one reply, so the weight of 10 puts any like before a
  // reply: floor 35 ranks 11, floor 7 ranks 10 and floor 5 ranks 1.
  const ranks = liked!.map(({ likeNum, commentNum }) => likeNum * 10 + commentNum)
  expect(ranks).toEqual(ranks.toSorted((a, b) => b - a))
  expect(idsOf(own)).toEqual(ids.filter((_, i) => i % 3 === 0))
  // A name that every object inherits must be refused as input, not looked up among the orders.
  expect(await ask('cai', `/bbs/floor/page?topicId=${topicId}&order=constructor`)).toMatchObject({
    code: 400,
  })
})

test('a favourite is the reader’s own, and ends', async () => {
  const { ask, topicId } = await town()
  const url = `http://localhost/share/topic.html?topicId=${topicId}`
  const { id } = (await ask('an', '/fav/add', { messageUid: '-1', type: 8, title: '卷云', url })).data
  const seen = async (who: string) => {
    const { favoriteId, favoriteCount } = (await ask(who, `/bbs/topic/detail?topicId=${topicId}`)).data
    return [favoriteId, favoriteCount]
  }
  // The count is the same for both readers, but only an gets the id of the favourite.
  expect([await seen('an'), await seen('bo')]).toEqual([
    [id, 1],
    [null, 1],
  ])
  // bo uses the id of an's favourite, which must leave it in place.
  await ask('bo', `/fav/del/${id}`, {})
  expect(await seen('an')).toEqual([id, 1])
  await ask('an', `/fav/del/${id}`, {})
  expect(await seen('an')).toEqual([null, 0])
})

test('markup runs on no share page', async () => {
  const { ask, get } = await town()
  const title = '<script>alert(1)</script>'
  // The second bar and the second topic both get id 2, the one that the pages below ask for.
  await ask('an', '/bbs/info/create', { name: '<img src=x onerror=alert(1)>', categoryId: 2, avatar })
  await ask('an', '/bbs/topic/publish', { title, content: title, bbsId: 2 })
  const pages = ['/share/topic.html?topicId=2', '/share/bar.html?barId=2', '/bar.html?BarID=2']
  for (const path of pages) {
    const { body, statusCode } = await get('', path)
    // The pages must still open with such a name, title and content, but without any of it
    // standing there as a tag.
    expect([statusCode, body.includes('<script'), body.includes('<img')]).toEqual([200, false, false])
  }
  expect((await get('', '/bar.html?BarID=99')).statusCode).toBe(404)
})
