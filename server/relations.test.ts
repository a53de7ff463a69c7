/*
 * Exercises what people do to and about one another: anonymous and named reviews, likes, follows,
 * posts in bars, nearby positions, address books and sending limits. Most tests talk over HTTP to
 * one server, started before them on a temporary directory; they share its data, so each signs up
 * new people through `person` and looks only at what those people did. The last few that need the
 * database, the chat service or a chosen set of features build a small app of their own with
 * `testApp`, where users are named directly. Expected texts are the messages users see, so a
 * changed wording breaks these tests.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { nearby } from './accounts/nearby'
import { addressBook } from './addressBook'
import { startServer } from './app'
import { run } from './base/sql'
import { updateTables } from './base/tables'
import { gifts } from './gifts'
import { reviews } from './reviews'
import { testApp } from './testApp'
import { ask, signIn } from './testClient'

/**
 * A new directory for each run, so that no accounts or reviews of an earlier run are found.
 */
const dataDir = mkdtempSync(join(tmpdir(), 'tessaly-'))
let server: Awaited<ReturnType<typeof startServer>>
// With port 0 the system picks a free port, so requests must take their address from `server.url`.
beforeAll(async () => void (server = await startServer({ port: 0, dataDir, scene: 'empty' })))
// The server is closed before its directory is removed, as it may still hold files there open.
afterAll(async () => {
  await server.close()
  rmSync(dataDir, { recursive: true })
})

/**
 * A complete review that is accepted as it stands. Tests spread their own fields over it, so that
 * a refusal can only come from the field they changed.
 */
const praise = { content: '很好', value1: 5, value2: 5, value3: 5, baseScore: 1, anonymous: 0, url: [] }
/**
 * Counted up by `person` before its first `await`, so people signed up at the same time under
 * `Promise.all` still get different numbers: the first is 13900000001, the next 13900000002.
 */
let numbers = 13900000000

/** Somebody new, and what they ask of the server. */
async function person(displayName: string) {
  // The helpers returned below all carry this person's token, so the same question put through two
  // people shows what each of them may see.
  const number = String(++numbers)
  const { userId, accessToken } = await signIn(server.url, number)
  const send = (path: string, body?: object) => ask(server.url + path, body, accessToken)
  await send('/user/info/complete', { displayName })
  // `targetId` is spread last and wins over one in `fields`, which lets the table of refusals pass
  // its rows on whole.
  const review = (targetId: string, fields: object = {}) =>
    send('/user/comment', { ...praise, ...fields, targetId })
  const reviewsOf = async (id: string) => (await send(`/user/comment/user/${id}`)).data.result
  const profileOf = async (id: string) => (await send(`/user/info/${id}`)).data
  const scoreOf = async (id: string) => (await send(`/user/comment/score?userId=${id}`)).data
  // Calls `fetch` directly because the request needs the DELETE method, and so must add the token
  // itself.
  const forget = (path: string) =>
    fetch(server.url + path, { method: 'DELETE', headers: { authorization: `Bearer ${accessToken}` } })
  return { id: userId, number, send, forget, review, reviewsOf, profileOf, scoreOf }
}

// The writer can be given away by the review itself, by a reply of theirs under it, or by a like
// count rising on their profile. All three ways are tried here.
test('nobody learns who wrote an anonymous review, also not by replies or likes', async () => {
  const [target, writer, stranger] = await Promise.all(['目标', '写的人', '路人'].map(person))
  await writer!.review(target!.id, { anonymous: 1 })
  const [{ id }] = await target!.reviewsOf(target!.id)
  // One after the other, because the order of the replies is checked below.
  for (const who of [writer!, target!]) await who.send('/user/comment/sub', { parentId: id, content: '回复' })
  await target!.send('/user/comment/like', { commentId: id })

  for (const reader of [target!, stranger!]) {
    const seen = [
      await reader.reviewsOf(target!.id),
      (await reader.send(`/user/comment/sub?commentId=${id}`)).data.result,
    ]
    // The whole answer is searched as text, so an id or name slipping out in whatever field is
    // noticed.
    expect(JSON.stringify(seen)).not.toContain(writer!.id)
    expect(JSON.stringify(seen)).not.toContain('写的人')
    // Replies come newest first: the target, who wrote last, is named, while the writer's own
    // reply is as anonymous as the review above it.
    expect(seen[1].map(({ user }: any) => user.displayName)).toEqual(['目标', '匿名用户'])
    // The target liked the review, yet the writer's count stays at 0, since a like of an anonymous
    // review is credited to nobody.
    expect(await reader.profileOf(writer!.id)).toMatchObject({ receivedLikeCount: 0 })
  }
})

test('the score is the mean of each author’s newest review, and a named one hides no anonymous one', async () => {
  const [target, first, second] = await Promise.all(['目标', '甲', '乙'].map(person))
  // Without reviews the mean of no rows is null, which is answered as 0.
  expect(await first!.scoreOf(target!.id)).toEqual({ score: 0, hasComment: false })
  await first!.review(target!.id, { value1: 1, value2: 1, value3: 1, baseScore: -1 })
  await second!.review(target!.id, { value1: 4, value2: 5, value3: 4 })
  // The first author gives 1 and the second (4 + 5 + 4) / 3 = 4.33, so the mean is 2.67, rounded
  // to 2.7.
  expect(await first!.scoreOf(target!.id)).toEqual({ score: 2.7, hasComment: true })
  // Five stars replace this author's earlier 1 in the score: (5 + 4.33) / 2 = 4.67, so 4.7.
  // `hasComment` is about the one who asks, and the target wrote nothing.
  await first!.review(target!.id)
  expect(await target!.scoreOf(target!.id)).toEqual({ score: 4.7, hasComment: false })
  // The anonymous review counts beside the named one by the same author: (5 + 1 + 4.33) / 3 =
  // 3.44, so 3.4.
  await first!.review(target!.id, { value1: 1, value2: 1, value3: 1, anonymous: 1 })
  expect(await target!.scoreOf(target!.id)).toEqual({ score: 3.4, hasComment: false })
  // A review that no longer counts for the score is still listed: the only bad verdict is the
  // first author's replaced one.
  const bad = await target!.send(`/user/comment/user/${target!.id}?score=-1`)
  expect(bad.data).toMatchObject({ total: 1, result: [{ score: -1 }] })
})

test.each<[string, { targetId?: string; [field: string]: unknown }, string]>([
  ['oneself', { targetId: 'me' }, '不能点评自己'],
  ['nobody', { targetId: 'nobody' }, '该用户不存在或已注销'],
  ['half a star', { value2: 0.5 }, '请求的内容有误'],
  ['six stars', { value2: 6 }, '请为每一项评 1 到 5 颗星'],
  ['an unknown verdict', { baseScore: 2 }, '请选择差评、中评或好评'],
  ['no word and no picture', { content: ' ' }, '请输入内容或选择图片'],
  ['a picture sent through another address of the server', { url: ['http://phone.local/files/a.png'] }, ''],
  ['a picture from elsewhere', { url: ['https://example.com/a.png'] }, '请先上传图片'],
  ['ten pictures', { url: Array(10).fill('/files/a.png') }, '最多上传 9 张图片'],
])('a review of %s', async (_, fields, refusal) => {
  // Each row changes one thing in an acceptable review. An empty `refusal` means that it is
  // accepted. Half a star gets the general message, since it fails as a whole number before the
  // range from 1 to 5 is looked at.
  const [target, writer] = await Promise.all(['目标', '甲'].map(person))
  // 'me' is a mark of this table only and becomes the writer's own id; 'nobody' is sent as it is
  // and belongs to no account.
  const targetId = fields.targetId === 'me' ? writer!.id : (fields.targetId ?? target!.id)
  const answer = await writer!.review(targetId, fields)
  expect(answer).toMatchObject(refusal ? { code: expect.any(Number), msg: refusal } : { code: 200 })
  // A refused review must also leave no row behind.
  expect(await writer!.reviewsOf(targetId)).toHaveLength(refusal ? 0 : 1)
})

// The two directions are easily swapped: `likeCount` is what somebody liked, `receivedLikeCount`
// what others liked of theirs. The fan follows the target and likes the target's review, so each
// number is 1 on one side and 0 on the other.
test('follows and likes are counted, and those of a closed account no more', async () => {
  const [target, fan] = await Promise.all(['目标', '粉丝'].map(person))
  const follow = (targetId: string, requestId = '') =>
    fan!.send('/bbs/user/relation/follow', { targetId, requestId })
  expect(await follow(fan!.id)).toMatchObject({ code: 400, msg: '不能关注自己' })
  expect((await follow(target!.id, 'a')).data).toEqual({ on: true, count: 1 })
  // The answer was lost, and the phone asks again.
  expect((await follow(target!.id, 'a')).data).toEqual({ on: true, count: 1 })

  // The target writes about the fan, so the fan's like goes to the target as the author, not to
  // the fan on whose page the review stands.
  await target!.review(fan!.id)
  const [{ id }] = await fan!.reviewsOf(fan!.id)
  expect((await fan!.send('/user/comment/like', { commentId: id })).data).toEqual({ on: true, count: 1 })
  expect(await fan!.profileOf(target!.id)).toMatchObject({
    likeCount: 0,
    receivedLikeCount: 1,
    followCount: 0,
    fanCount: 1,
    followed: true,
  })
  expect(await target!.profileOf(fan!.id)).toMatchObject({ likeCount: 1, followCount: 1, followed: false })

  const follows = async (who: typeof fan, id: string) =>
    (await who!.send(`/bbs/user/relation/check?targetId=${id}`)).data
  expect([await follows(fan, target!.id), await follows(target, fan!.id)]).toEqual([true, false])
  // Asks about the target whoever looks, so that only the viewer differs.
  const numbersFor = async (who: typeof fan) =>
    (await who!.send(`/bbs/statistic/user/relation?userId=${target!.id}`)).data
  expect(await numbersFor(fan)).toEqual({ likeNum: 1, followNum: 0, fansNum: 1 })
  await target!.send('/bbs/user/settings', { followingPublic: false })
  // `toEqual` fails on an extra field: for others a hidden `followNum` has to be gone, not 0. The
  // target still sees their own.
  expect(await numbersFor(fan)).toEqual({ likeNum: 1, fansNum: 1 })
  expect(await numbersFor(target)).toMatchObject({ followNum: 0 })

  await fan!.send('/user/info/cancel')
  expect(await target!.profileOf(target!.id)).toMatchObject({ fanCount: 0 })
})

test('whom one follows, who follows back, and who else does', async () => {
  const [me, friend, idol, fan] = await Promise.all(['我', '互关的', '关注的', '粉丝'].map(person))
  const pairs = [
    [me, friend],
    [friend, me],
    [me, idol],
    [fan, me],
    [fan, idol],
  ]
  // Sent in turn. The pair of fan and idol touches none of the lists of `me` and must not show up
  // in them.
  for (const [one, other] of pairs) await one!.send('/bbs/user/relation/follow', { targetId: other!.id })
  const listed = async (kind: string) => {
    const { data } = await me!.send(`/bbs/user/relation/page?kind=${kind}`)
    // Sorted here and in the expectations, so the test does not depend on the order of the page.
    return data.result.map(({ displayName }: any) => displayName).toSorted()
  }
  expect(await listed('mutual')).toEqual(['互关的'])
  expect(await listed('followed')).toEqual(['互关的', '关注的'].toSorted())
  expect(await listed('fans')).toEqual(['互关的', '粉丝'].toSorted())
})

test('what a closed account wrote in a bar stays there, under no name', async () => {
  const [maker, writer] = await Promise.all(['吧主', '写的人'].map(person))
  const made = { name: '看云', categoryId: 2, avatar: '/files/a.png' }
  const { id: bbsId } = (await maker!.send('/bbs/info/create', made)).data
  await writer!.send(`/bbs/user/follow?id=${bbsId}&follow=1`, {})
  await writer!.send('/bbs/topic/publish', { bbsId, title: '卷云', content: '', url: [] })
  // The account is closed after the post, so the topic must outlive its author.
  await writer!.send('/user/info/cancel')

  const { data } = await maker!.send(`/bbs/topic/page?bbsId=${bbsId}`)
  expect(data.result).toMatchObject([{ title: '卷云', bbs: { fansNum: 1 } }])
  // The id is looked for as well as the name, as it would lead back to the same person.
  expect(JSON.stringify(data)).not.toContain('写的人')
  expect(JSON.stringify(data)).not.toContain(writer!.id)
})

test('a reply sent again after a lost answer stands there once', async () => {
  const [target, writer] = await Promise.all(['目标', '甲'].map(person))
  const { data: review } = await writer!.review(target!.id)
  const reply = { parentId: review.id, content: '谢谢', requestId: 'r' }
  // Both are under way before either is answered, as when a phone retries early.
  const answers = [1, 2].map(() => target!.send('/user/comment/sub', reply))
  const [first, again] = await Promise.all(answers)
  expect(again).toEqual(first)
  expect(await target!.reviewsOf(target!.id)).toMatchObject([{ subCommentNum: 1 }])
  // Replies go one level deep, so a reply cannot be answered. The `requestId` is emptied because
  // 'r' would bring back the stored answer before the parent is looked at.
  expect(
    await target!.send('/user/comment/sub', { ...reply, parentId: first!.data.id, requestId: '' }),
  ).toMatchObject({
    msg: '这条点评已不存在',
  })
})

test('whoever looks around finds who looked before, by distance and not by place, until they forget it', async () => {
  const [gu, ye, wang] = await Promise.all(['顾南', '叶知秋', '王大勇'].map(person))
  const look = async (who: typeof gu, longitude: number, latitude: number, distance = 1000) =>
    who!.send(`/user/info/near?longitude=${longitude}&latitude=${latitude}&distance=${distance}`)
  await gu!.send('/user/info/complete', { signature: '山在那里', tags: '登山,露营' })
  // The first to look finds nobody, not even themselves.
  expect((await look(gu, 116.3975, 39.9087)).data).toEqual([])
  await look(ye, 121.4737, 31.2304)

  // 1100 rather than the default 1000, as the second person is 1067.8 km away.
  const { data } = await look(wang, 116.4075, 39.9087, 1100)
  // 0.01 degrees of longitude are about 0.85 km at this latitude; the expected 0.7 shows that the
  // distance is not taken from the exact places.
  expect(data).toMatchObject([
    { displayName: '顾南', distance: 0.7, need: '山在那里', supply: '登山,露营' },
    { displayName: '叶知秋', distance: 1067.8, need: '', supply: '' },
  ])
  expect(data[0]).not.toHaveProperty('longitude')
  expect((await look(wang, 116.4075, 39.9087, 10)).data).toHaveLength(1)
  expect(await look(wang, 116.4075, NaN)).toMatchObject({ code: 400 })

  await gu!.forget('/user/info/near')
  expect((await look(wang, 116.4075, 39.9087, 10)).data).toEqual([])
})

test('from however many places somebody looks, they learn no more than a person’s quarter', async () => {
  // Only the first step of the feature's tables, so that a row can be stored in the old form
  // before `updateTables` runs the rest on it.
  const before = { ...nearby, tables: nearby.tables!.slice(0, 1) }
  const { ask, ctx } = await testApp([before], 'an', 'bo', 'cai')
  // 300 metres from one another; the first was kept by an older version.
  run(ctx.db, 'INSERT INTO position VALUES (?, 116.4013, 39.9088, ?)', 'an', Date.now())
  updateTables(ctx.db, [nearby])
  await ask('bo', '/user/info/near?longitude=116.3989&latitude=39.9112&distance=5')
  // Exact distances from three spots would fix a point. Here both people show the same distance
  // from each spot, so they cannot be told apart.
  for (const spot of ['116.4013&latitude=39.9088', '116.38&latitude=39.92', '116.41&latitude=39.9']) {
    const { data } = await ask('cai', `/user/info/near?longitude=${spot}&distance=5`)
    expect(data.map(({ userId }: any) => userId).toSorted()).toEqual(['an', 'bo'])
    expect(data[0].distance).toBe(data[1].distance)
  }
})

test('of an address book the server names those with an account', async () => {
  const [asking, known] = await Promise.all(['我', '有账号'].map(person))
  // The number is found despite its prefix and space and comes back as it was written, so the
  // phone can match it to its contact. The asker's own number is left out.
  const contacts = [
    { name: '老同学', mobile: `+86 ${known!.number}` },
    { name: '没账号', mobile: '13700000000' },
    { name: '自己', mobile: asking!.number },
  ]
  const { data } = await asking!.send('/contact/uploadContactData', { contacts })
  expect(data).toMatchObject([{ mobile: `+86 ${known!.number}`, userId: known!.id, displayName: '有账号' }])
  expect(await asking!.send('/contact/uploadContactData', { contacts: 'x' })).toMatchObject({ code: 400 })
})

test('nobody floods others with what no hand writes so fast', async () => {
  const { ask } = await testApp([reviews, gifts], 'an', 'bo')
  const review = async (who: string, targetId: string) =>
    (await ask(who, '/user/comment', { ...praise, targetId })).code
  const codes = []
  for (let i = 0; i < 101; i++) codes.push(await review('an', 'bo'))
  // A count from 0: a hundred reviews pass and the 101st is refused.
  expect(codes.indexOf(429)).toBe(100)
  // Gifts draw on the same allowance as reviews, so changing the feature gives no fresh start.
  expect(await ask('an', '/gift/send', { userId: 'bo', giftId: 1, num: 1 })).toMatchObject({ code: 429 })
  // The allowance is counted for each sender.
  expect(await review('bo', 'an')).toBe(200)
})

test('nobody learns in a day who has which of more numbers than address books hold', async () => {
  const { ask, ctx } = await testApp([addressBook], 'an', 'bo')
  // 5000 numbers in a row for each part, so different parts never overlap.
  const book = (part: number) =>
    Array.from({ length: 5000 }, (_, i) => ({ name: '', mobile: String(13800000000 + 5000 * part + i) }))
  const upload = async (who: string, part: number) =>
    (await ask(who, '/contact/uploadContactData', { contacts: book(part) })).code
  const codes = []
  // What somebody has asked already tells nothing new.
  for (const part of [0, 0, 0, 0, 0, 1, 2, 3, 4, 2]) codes.push(await upload('an', part))
  // Parts 0 to 3 make 20,000 different numbers and pass, however often part 0 is repeated. Part 4
  // would make 25,000 and is refused, while part 2 is known already and passes.
  expect(codes).toEqual([...Array(8).fill(200), 429, 200])
  // Searching by a new number counts against the same allowance; searching by user id does not.
  expect(() => ctx.im.act('an').searchUser('139 0000 0001', 0, 0)).toThrow('refused')
  expect(ctx.im.act('an').searchUser('bo', 0, 0)).toEqual(['bo'])
  expect(await upload('bo', 4)).toBe(200)
})
