/*
 * Runs the post features through their routes in a small town of four users, set up afresh for
 * each test. The helpers send requests as a given person and read back texts, notices or codes, so
 * the tests check what people see rather than what the tables hold. They cover who may read a
 * post, the order and paging of feeds, refused input, repeated requests, notices, and what stays
 * after an account is closed.
 */
import { expect, test } from 'vitest'
import { moments } from '.'
import { complaints } from '../complaints'
import { favourites } from '../favourites'
import { befriend } from '../im/operations/friends'
import { likes } from '../likes'
import { operators } from '../operators'
import { testApp } from '../testApp'

const picture = '/files/a-800x600.jpg'
const film = '/files/b-640x360.webm?videoRatio=1.7777777777777777'

/** 安 has posted a picture for her friends 波 and 才. 丹 doesn't know her. */
async function town() {
  // The like routes are part of the posts; this entry only brings the table, and its empty serve
  // fills in what the declaration lacks.
  const features = [{ ...likes, serve() {} }, complaints, operators, favourites, ...moments]
  const app = await testApp(features, 'an', 'bo', 'cai', 'dan')
  const { ask, ctx } = app
  for (const friend of ['bo', 'cai']) befriend(ctx.db, 'an', friend)
  const publish = async (who: string, content: string, url: string[] = []) =>
    (await ask(who, '/moment/publish', { content, url })).data.id as number
  // id is declared further down; the default is read only when the helper is called, after the
  // first post is there.
  const comment = (who: string, content: string, to?: string, momentId = id) =>
    ask(who, '/moment/comment/publish', { momentId, content, toUserId: to })
  const like = (who: string, momentId = id) => ask(who, `/moment/like?momentId=${momentId}`, { momentId })
  /** What somebody reads there, by its texts. */
  const reads = async (who: string, path: string) =>
    (await ask(who, path)).data.result.map((row: any) => row.content)
  const notices = async (who: string, after = 0) =>
    (await ask(who, `/user/info/notice?after=${after}`)).data as any[]
  const id = await publish('an', '云', [picture])
  return { ...app, id, publish, comment, like, reads, notices }
}

// Each row changes the town and then tries the same roads, so a new route for reading belongs in
// these lists. Ending a friendship or blocking a friend has to close posts that were readable
// before.
test.each<
  [who: string, reader: string, change: (t: Awaited<ReturnType<typeof town>>) => unknown, may: boolean]
>([
  ['the author', 'an', () => {}, true],
  ['a friend', 'bo', () => {}, true],
  ['a stranger', 'dan', () => {}, false],
  ['a follower', 'dan', ({ ask }) => ask('dan', '/bbs/user/relation/follow', { targetId: 'an' }), false],
  ['a former friend', 'bo', ({ ctx }) => ctx.im.act('bo').deleteFriend('an'), false],
  ['a blocked friend', 'bo', ({ ctx }) => ctx.im.act('an').setBlackList('bo', true), false],
])('what %s gets of a post, on every road', async (_, reader, change, may) => {
  const there = await town()
  const { ask, id, like, comment, reads } = there
  await comment('cai', '哪里？')
  await change(there)
  // Without the right to read, a post answers 404 like one that was deleted, not 403, which would
  // tell that it is there.
  const code = may ? 200 : 404
  const asked = [
    `/moment/detail?momentId=${id}`,
    `/moment/detail/${id}`,
    `/moment/comment/page?momentId=${id}`,
  ]
  for (const path of asked) expect((await ask(reader, path)).code).toBe(code)
  for (const path of ['/moment/page', '/moment/page/vision', '/moment/page/user?userId=an']) {
    expect(await reads(reader, path)).toEqual(may ? ['云'] : [])
  }
  expect((await ask(reader, '/moment/three?userId=an')).data).toEqual(may ? [picture] : [])
  expect((await like(reader)).code).toBe(code)
  expect((await comment(reader, '好看')).code).toBe(code)
  expect((await ask(reader, '/moment/dislike', { momentId: id })).code).toBe(code)
  // Deleting comes last, as it takes the post away for the author. A friend can read the post and
  // so gets 403; whoever can't read it gets 404.
  expect((await ask(reader, '/moment/del', { momentId: id })).code).toBe(
    reader === 'an' ? 200 : may ? 403 : 404,
  )
})

test('a complaint about a post names its author, whatever became of the post and of the friendship', async () => {
  const { ask, id } = await town()
  const report = (momentId: number, authorId: string) =>
    ask('dan', '/moment/report', { momentId, authorId, reason: '其他违规' })
  const about = async () => (await ask('', '/phone/complaints')).data.map((complaint: any) => complaint.about)
  // The report names bo as the author though the post is by an; while the post exists, its real
  // author goes into the complaint.
  expect((await report(id, 'bo')).data).toBe('已举报')
  expect(await about()).toEqual(['an：云'])
  await ask('an', '/moment/del', { momentId: id })
  await report(id, 'an')
  expect(await about()).toEqual(['an', 'an'])
})

test('feeds leave out whom one has blocked or likes to see less of; the page of pictures, what has none', async () => {
  const { ctx, publish, reads } = await town()
  await publish('bo', '字')
  await publish('bo', '片', [film])
  await publish('bo', '图', [picture, picture])
  expect(await reads('an', '/moment/page')).toEqual(['图', '片', '字', '云'])
  expect(await reads('an', '/moment/page/vision')).toEqual(['图', '云'])
  ctx.im.act('an').setUserSetting('not_interested', 'bo', 'true')
  expect(await reads('an', '/moment/page')).toEqual(['云'])
  // The setting empties the feed of bo's posts, but the page of bo alone still has all three.
  expect(await reads('an', '/moment/page/user?userId=bo')).toHaveLength(3)
})

test('a page goes on behind the last post that the phone has, whatever came and went', async () => {
  const { ask, publish, reads } = await town()
  const ids = []
  for (let i = 1; i <= 5; i++) ids.push(await publish('an', String(i)))
  expect(await reads('bo', '/moment/page?pageSize=3')).toEqual(['5', '4', '3'])
  await publish('an', '6')
  await ask('an', '/moment/del', { momentId: ids[3] })
  // The phone has 5, 4 and 3, so before is the id of 3. A new 6 and the loss of 4 change what lies
  // above, yet the answer is 2, 1 and 云; pageNo=2 doesn't skip any of them.
  expect(await reads('bo', `/moment/page?pageNo=2&pageSize=3&before=${ids[2]}`)).toEqual(['2', '1', '云'])
})

test.each<[string, object, string]>([
  ['nothing', { content: ' ', url: [] }, '请输入内容或选择图片/视频'],
  ['1,001 characters', { content: '长'.repeat(1001) }, '内容太长，最多 1000 个字'],
  ['ten pictures', { url: Array(10).fill(picture) }, '最多只能选择9张图片'],
  ['a film beside a picture', { url: [picture, film] }, '不能同时选择图片和视频'],
  ['a picture from elsewhere', { url: ['https://example.com/a.png'] }, '请先上传图片'],
  ['a path of the phone', { url: ['file:///a.mp4'] }, '请先上传图片'],
])('%s can’t be posted', async (_, post, words) => {
  const { ask, reads } = await town()
  expect((await ask('an', '/moment/publish', post)).msg).toBe(words)
  expect(await reads('an', '/moment/page')).toEqual(['云'])
})

test('what is sent again after a lost answer is there once', async () => {
  const { ask, id, reads } = await town()
  // This emoji takes two UTF-16 units, so the text has a length of 2000 in JavaScript yet is
  // within the limit of 1000 characters.
  const rain = '🌧'.repeat(1000)
  for (let i = 0; i < 2; i++) {
    await ask('bo', '/moment/publish', { content: rain, requestId: 'p' })
    await ask('bo', '/moment/comment/publish', { momentId: id, content: '好', requestId: 'c' })
    const { data } = await ask('bo', '/moment/like', { momentId: id, requestId: 'l' })
    // Liking is a toggle: run twice it would end with on false and count 0, so the repeat has to
    // give the first answer.
    expect(data).toEqual({ on: true, count: 1 })
  }
  expect(await reads('bo', '/moment/page')).toEqual([rain, '云'])
  expect(await reads('bo', `/moment/comment/page?momentId=${id}`)).toEqual(['好'])
})

test('a comment goes by its writer or the post’s author', async () => {
  const { ask, comment, reads, id } = await town()
  const ids = [(await comment('bo', '一')).data.id, (await comment('bo', '二')).data.id]
  const remove = async (who: string, commentId: number) =>
    (await ask(who, '/moment/comment/del', { commentId })).code
  expect(await remove('cai', ids[0])).toBe(403)
  expect(await remove('bo', ids[0])).toBe(200)
  expect(await remove('an', ids[1])).toBe(200)
  expect(await remove('an', ids[1])).toBe(404)
  expect(await reads('an', `/moment/comment/page?momentId=${id}`)).toEqual([])
})

test('notices: from others only, again after a lost answer, away once read, also on the next phone', async () => {
  const { comment, like, notices, ask, ctx } = await town()
  await like('an')
  await like('bo')
  const { data: said } = await comment('cai', '哪里？')
  await comment('an', '海边', 'cai')
  const told = await notices('an')
  // The author's own like and her own answer to cai give her no notice; those of others come
  // oldest first.
  expect(told.map(({ type, fromUserId, commentContent }) => [type, fromUserId, commentContent])).toEqual([
    ['like', 'bo', ''],
    ['comment', 'cai', '哪里？'],
  ])
  expect(await notices('an')).toEqual(told)
  expect(await notices('bo')).toEqual([])

  // The next phone knows nothing yet.
  const known = (count: number) => `/user/info/notice?after=0&count=${count}&newest=${told.at(-1).id}`
  expect((await ask('an', known(told.length))).data).toBe('unchanged')
  // A count of 1 doesn't match the two notices that wait, so the whole list comes again even
  // though newest fits.
  expect((await ask('an', known(1))).data).toEqual(told)
  // after names the newest that was read: the like goes, and the comment stays until it is
  // deleted.
  await notices('an', told[0].id)
  expect((await notices('an')).map(({ id }) => id)).toEqual([told[1].id])
  await ask('cai', '/moment/comment/del', { commentId: said.id })
  expect(await notices('an')).toEqual([])

  await like('cai')
  await like('cai')
  // Liked and unliked again: the notice goes with the like.
  expect(await notices('an')).toEqual([])
  await like('cai')
  // The third tap likes again, so a notice is stored; blocking cai hides it.
  ctx.im.act('an').setBlackList('cai', true)
  expect(await notices('an')).toEqual([])
})

test('who closes the account takes posts and likes along; what was said to others stays, under no name', async () => {
  const { ctx, id, publish, comment, like, ask, notices } = await town()
  const own = await publish('bo', '雨')
  await comment('an', '带伞', undefined, own)
  await comment('bo', '好看')
  await like('bo')
  // Not every feature has a forget, hence the optional call. The user row is changed by hand
  // below, since this loop runs only the features of posts.
  for (const { forget } of moments) forget?.(ctx.db, 'bo')
  ctx.db.prepare("UPDATE user SET deleted = 1, displayName = '已注销用户' WHERE id = 'bo'").run()
  const { likeUser, comments } = (await ask('cai', `/moment/detail/${id}`)).data
  expect(likeUser).toEqual([])
  expect(comments.result[0].sendUser).toEqual({ userId: '', displayName: '已注销用户', avatar: '' })
  expect((await ask('an', `/moment/detail/${own}`)).code).toBe(404)
  expect(await notices('an')).toEqual([])
})
