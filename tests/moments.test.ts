import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { ask, signIn } from '../server/testClient'
import { at, CHEN, go, loseAnswers, restingPlace, said, seen, tap, top } from './browser'
import { pickFiles, say as write } from './formSteps'
import { it } from './it'

const tab = (phone: Page) => top(phone).getByRole('button', { name: /^\d*\s*动态$/ })
const post = (phone: Page, words: string) => top(phone).getByRole('article').filter({ hasText: words })
const photos = [
  'dusk',
  'maples',
  'valley',
  'snowline',
  'sunrise',
  'table',
  'noodles',
  'bouquet',
  'firstlight',
]

/** To another tab and back: the feed asks what is new. */
async function lookAgain(phone: Page) {
  await tap(phone, /聊天$/)
  await tab(phone).click()
}

async function publish(phone: Page, words: string, names: string[]) {
  await tap(phone, '发表动态')
  await top(phone).getByPlaceholder('这一刻的想法...').fill(words)
  if (names.length) {
    await pickFiles(phone, '图片/视频', ...names)
    await top(phone)
      .getByRole('button', { name: `查看第 ${names.length} 张` })
      .waitFor()
  }
  await tap(phone, '发布')
  await said(phone, '发布成功')
  await at(phone, 'moments/Moments')
}

async function say(phone: Page, words: string) {
  await write(phone, words)
  await said(phone, '评论成功')
}

it('one posts nine photos and a film; friends like, comment and answer; he reads of it, answers and tidies up', async ({
  lin,
  chen,
  zhou,
}) => {
  for (const phone of [chen, zhou, lin]) await tab(phone).click()
  await publish(
    chen,
    '山上的一天 <img src=x onerror=alert(1)>',
    photos.map((name) => `${name}.jpg`),
  )
  await publish(chen, '五秒的云', ['clouds.webm'])

  const own = post(chen, '山上的一天')
  await own.getByRole('button', { name: '查看第 9 张图片' }).waitFor()

  for (const phone of [zhou, lin]) await lookAgain(phone)
  await post(zhou, '山上的一天').getByRole('button', { name: '评论' }).click()
  await say(zhou, '我在哪张')
  await post(lin, '五秒的云').locator('video').waitFor()
  const seen = post(lin, '山上的一天')
  await seen.getByRole('button', { name: '赞' }).click()
  await seen.getByRole('button', { name: '赞', pressed: true }).waitFor()
  await lookAgain(lin)
  await seen.getByText('我在哪张').click()
  await say(lin, '在系鞋带')

  await lookAgain(chen)
  await top(chen).getByRole('button', { name: '3 动态' }).waitFor()
  await tap(chen, '3条新消息')
  await top(chen).getByText('林晓雨 赞了你的动态').waitFor()
  await top(chen).getByText('“我在哪张”').click()
  await at(chen, 'moments/MomentsDetail')
  await top(chen).getByText('在系鞋带').click()
  await say(chen, '系了三次')
  await top(chen).getByText('我在哪张').click({ button: 'right' })
  await chen.getByText('删除', { exact: true }).click()
  await said(chen, '删除成功')
  for (const page of ['MomentNotices', 'Moments']) {
    await tap(chen, '返回')
    await at(chen, `moments/${page}`)
  }
  // What happened above shows here, too.
  await own.getByText('系了三次').waitFor()
  expect(await own.getByText('我在哪张').count()).toBe(0)
  await top(chen).getByRole('button', { name: '动态', exact: true }).waitFor()

  await tap(chen, '陈一舟的头像')
  await post(chen, '五秒的云').getByText('五秒的云').click()
  await tap(chen, '删除')
  await chen.getByRole('button', { name: '确定' }).click()
  await said(chen, '删除成功')
  await at(chen, 'moments/SelfMoments')
  await post(chen, '山上的一天').waitFor()
  expect(await post(chen, '五秒的云').count()).toBe(0)
  await lookAgain(lin)
  await seen.getByText('系了三次').waitFor()
  expect(await post(lin, '五秒的云').count()).toBe(0)
})

it('leads to what one has said below many others, and in a talk of which only the beginning shows', async ({
  lin,
  town,
}) => {
  const { accessToken } = await signIn(town.url, CHEN)
  const post = (path: string, body: object) => ask(`${town.url}/moment/${path}`, body, accessToken)
  const { data: moment } = await post('publish', { content: '问大家', url: [] })
  for (const i of Array(14).keys()) {
    const toUserId = i > 10 ? 'chen' : ''
    await post('comment/publish', { momentId: moment.id, content: `第 ${i} 问`, toUserId })
  }
  for (const page of ['moments/MomentsDetail?momentId', 'sight/SightDetail?id']) {
    await go(lin, `${page}=${moment.id}`)
    await top(lin).getByText('查看全部3条回复').waitFor()
    await tap(lin, /^(评论|回复) /)
    await say(lin, `看过了 ${page}`)
    await seen(lin, `看过了 ${page}`)
  }
  await top(lin).getByText('第 10 问').click()
  await say(lin, '都看过了')
  await seen(lin, '都看过了')
})

it('a reader further down stays there, to the pixel, while the feed is renewed', async ({ lin, chen }) => {
  await tab(lin).click()
  const reading = post(lin, '开工之前，先把桌子擦了。')
  await top(lin).getByRole('article').first().waitFor()
  await lin.mouse.move(200, 500)
  await expect.poll(() => lin.mouse.wheel(0, 1500).then(() => reading.isVisible())).toBe(true)
  await reading.scrollIntoViewIfNeeded()
  const before = await restingPlace(reading)

  await tab(chen).click()
  for (const words of ['一', '二', '三']) await publish(chen, words, [])
  const renewed = lin.waitForResponse(/moment\/page\?/)
  await lookAgain(lin)
  await renewed
  await post(lin, '三').first().waitFor({ state: 'attached' })
  expect(await restingPlace(reading)).toEqual(before)
})

it('keeps text and pictures of a post that the network cut off, and posts it once at the second try', async ({
  lin,
}) => {
  await tab(lin).click()
  await tap(lin, '发表动态')
  await top(lin).getByPlaceholder('这一刻的想法...').fill('下雪了')
  await pickFiles(lin, '图片/视频', 'snowline.jpg', 'dusk.jpg')
  await top(lin).getByRole('button', { name: '查看第 2 张' }).waitFor()
  await lin.route('**/ossfile/upload', (route) => route.abort())
  await tap(lin, '发布')
  await said(lin, '图片上传失败')
  await top(lin).getByText('上传失败').first().waitFor()
  await lin.unroute('**/ossfile/upload')
  // It arrives, and its answer gets lost.
  await loseAnswers(lin, '**/moment/publish')
  await tap(lin, '发布')
  await said(lin, /网络错误|发布失败/)
  await lin.unroute('**/moment/publish')
  await tap(lin, '返回')
  await lin.getByRole('button', { name: '继续编辑' }).click()
  await tap(lin, '发布')
  await at(lin, 'moments/Moments')
  await post(lin, '下雪了').getByRole('button', { name: '查看第 2 张图片' }).waitFor()
  await lookAgain(lin)
  expect(await post(lin, '下雪了').count()).toBe(1)
})

it('changes her cover, keeps a friend’s photo, and shows nothing to somebody who isn’t a friend', async ({
  lin,
  mia,
}) => {
  await tab(lin).click()
  await top(lin).getByRole('heading', { name: '林晓雨' }).first().click()
  await tap(lin, '更换封面')
  await at(lin, 'moments/ChangeCover')
  await pickFiles(lin, '选择图片', 'bouquet.jpg')
  await tap(lin, '保存')
  await said(lin, '保存成功')
  await at(lin, 'moments/Moments')
  await top(lin).locator('img.picture[src$=".jpg"]').waitFor()

  await go(lin, 'sight/SightPage')
  const sight = post(lin, '探路回来')
  await sight.getByRole('button', { name: '查看顾南的照片' }).click()
  await at(lin, 'sight/SightsDetail')
  await tap(lin, '收藏 0')
  await top(lin).getByRole('button', { name: '收藏 1', pressed: true }).waitFor()
  await tap(lin, /^赞 /)
  await top(lin).getByRole('button', { name: '赞 1', pressed: false }).waitFor()
  await tap(lin, '返回')
  await sight.getByRole('button', { name: '赞 1', pressed: false }).waitFor()

  await go(mia, 'moments/SelfMoments?userId=lin')
  await top(mia).getByText('暂无动态').waitFor()
  expect(await top(mia).getByRole('article').count()).toBe(0)
})

it('what somebody has deleted goes from under a reader, and who deletes a sight comes back from its page', async ({
  lin,
  chen,
}) => {
  for (const phone of [chen, lin]) await tab(phone).click()
  await publish(chen, '只留一分钟', ['dusk.jpg'])
  await go(lin, 'sight/SightPage')
  const sight = post(lin, '只留一分钟').getByRole('button', { name: '查看陈一舟的照片' })
  await sight.click()
  await at(lin, 'sight/SightsDetail')

  await go(chen, 'sight/SightPage')
  await post(chen, '只留一分钟').getByRole('button', { name: '查看陈一舟的照片' }).click()
  await at(chen, 'sight/SightsDetail')
  await tap(chen, '更多')
  await chen.getByRole('button', { name: '删除', exact: true }).click()
  await chen.getByRole('button', { name: '确定' }).click()
  await at(chen, 'sight/SightPage')

  await tap(lin, '赞 0')
  await top(lin).getByText('动态已不存在').waitFor()
  await tap(lin, '返回')
  await post(lin, '探路回来').waitFor()
  expect(await sight.count()).toBe(0)
})

it.for(['before', 'after'])(
  'posts nothing that one has given up %s its picture was there',
  async (when, { lin }) => {
    await tab(lin).click()
    await tap(lin, '发表动态')
    await top(lin).getByPlaceholder('这一刻的想法...').fill('这张先不发')
    await pickFiles(lin, '图片/视频', 'dusk.jpg')
    await top(lin).getByRole('button', { name: '查看第 1 张' }).waitFor()
    let goOn = () => {}
    const waited = new Promise<void>((done) => (goOn = done))
    await lin.route('**/ossfile/upload', async (route) => {
      await waited
      await route.continue().catch(() => {})
    })
    const sending = lin.waitForRequest('**/ossfile/upload')
    await tap(lin, '发布')
    await sending
    await tap(lin, '返回')
    const giveUp = lin.getByRole('button', { name: '放弃' })
    await giveUp.waitFor()
    if (when === 'after') {
      goOn()
      await lin.waitForResponse('**/ossfile/upload')
      await lin.waitForTimeout(500)
    }
    await giveUp.click()
    await at(lin, 'moments/Moments')
    goOn()
    await lin.waitForTimeout(1000)
    await lookAgain(lin)
    await post(lin, '香八拉').first().waitFor()
    expect(await post(lin, '这张先不发').count()).toBe(0)
  },
)
