/*
 * Plays the bars through in browser windows against a running server: one is made and filled, then
 * topics are answered, liked, shared, hidden by blocking, and left and returned to. The tests take
 * signed-in people's phones as fixtures and often use several at once, so that what one does is
 * looked for on another's screen. Steps wait for an address, a text or a spoken message before the
 * next begins, and moving them about lets checks that don't wait, such as `count()`, look at a
 * page that isn't ready.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { ask, signIn } from '../server/testClient'
import { at, CHEN, go, loseAnswers, restingPlace, said, seen, tap, top } from './browser'
import { chat } from './chatSteps'
import { chooseFiles, say as write } from './formSteps'
import { it } from './it'

/**
 * Five names and four more make nine, the number that the first test counts in the form and again
 * in the topic. Another test takes the first two by `slice(0, 2)`.
 */
const PICTURES = ['logo.png', 'image/me/tx1.png', 'image/me/tx2.png', 'image/me/tx3.png', 'image/me/tx4.png']
  .concat('image/me/tx5.png', 'default-avatar.png', 'group-icon.png', 'image/homeTab/groupActive.png')
  .map((name) => `public/static/${name}`)

/**
 * Opens the field behind the first button of exactly that name, since the answers on a page repeat
 * it, and returns once success is announced. So a caller may look for the new words at once.
 * Called with '回复', it answers the first answer shown.
 */
async function say(phone: Page, to: string, words: string) {
  await top(phone).getByRole('button', { name: to, exact: true }).first().click()
  await write(phone, words)
  await said(phone, /成功/)
}

it('a bar is made and friends invited; one posts nine photos, the others answer', async ({
  lin,
  chen,
  zhou,
}) => {
  await go(lin, 'bar/MyBarHome?index=1')
  await tap(lin, '创建吧')
  // Pressed while the form is still empty: the missing consent is named, and the form stays open
  // for the steps below.
  await tap(lin, '确认')
  await said(lin, '请同意建吧流程')
  await top(lin).getByText('我已阅读并同意').click()
  // The tags belong to the name. They must come back as plain letters in the bar's page, where a
  // name drawn as markup would not match the text waited for.
  await top(lin).getByPlaceholder('请输入吧名').fill('早起看云 <b>吧</b>')
  await tap(lin, /吧目录/)
  await lin.getByText('摄影', { exact: true }).click()
  await chooseFiles(lin, 'public/static/logo.png', '吧头像')
  await lin.getByRole('button', { name: '完成' }).click()
  await tap(lin, '确认')
  await at(lin, 'bar/BarHome')
  await top(lin).getByText('早起看云 <b>吧</b>').waitFor()

  await tap(lin, '增加成员')
  for (const name of ['陈一舟', '周子墨']) await top(lin).getByText(name, { exact: true }).last().click()
  await tap(lin, /^完成/)
  await said(lin, '已成功邀请2位好友')

  // The invitation has reached the other phone as a card in the chat with its sender, and the card
  // leads to the bar.
  await top(chen).getByText('林晓雨').first().click()
  await chat(chen).getByText('吧名片').click()
  await at(chen, 'bar/BarHome')
  await tap(chen, '加入贴吧')
  await tap(chen, '分享新鲜事...')
  await top(chen).getByPlaceholder('请输入标题').fill('六点的云')
  await chooseFiles(chen, PICTURES, '图片/视频', '从相册选择图片')
  // The ninth preview shows that all pictures have been taken in before the topic is sent.
  await top(chen).getByRole('button', { name: '查看第 9 张' }).waitFor()
  await tap(chen, '发送')
  await said(chen, '发布成功')
  const topic = top(chen).getByRole('article').filter({ hasText: '六点的云' })
  await topic.waitFor()
  expect(await topic.getByRole('button', { name: /^查看第 \d 张图片$/ }).count()).toBe(9)

  await tap(lin, '更多')
  await tap(lin, '分享贴吧')
  await tap(lin, '二维码')
  // The code is photographed from one screen and given to the other phone as a picture file, so
  // the scan has to read what was really drawn.
  const buffer = await top(lin)
    .getByRole('img', { name: /的二维码$/ })
    .screenshot()
  await tap(zhou, '更多')
  await zhou.getByText('扫一扫').click()
  await zhou.getByRole('button', { name: '允许' }).click()
  // Listening starts before the click, as the chooser may open during it and the event would then
  // be missed.
  const scanning = zhou.waitForEvent('filechooser')
  await zhou.getByText('从相册选择二维码图片').click()
  await (await scanning).setFiles({ name: 'code.png', mimeType: 'image/png', buffer })
  await at(zhou, 'bar/BarHome')
  await top(zhou).getByRole('button', { name: '赞 0' }).click()
  await top(zhou).getByRole('button', { name: '赞 1' }).waitFor()
  await top(zhou).getByText('六点的云').click()
  await say(zhou, '说说你的看法', '哪座山？')
  await top(zhou).getByText('1条回复').waitFor()

  await top(chen).getByText('六点的云').click()
  await say(chen, '回复', '妙峰山')
  // The second answer is looked for inside the article of the first, so it must hang below the one
  // it replies to, and name both the topic's author and the person addressed.
  const answer = top(chen).getByRole('article').filter({ hasText: '哪座山？' })
  await answer.getByText(/陈一舟\s*楼主\s*回复\s*周子墨\s*：妙峰山/).waitFor()
})

it('finds the newest answer first, follows the author, keeps the topic and sends it to a group', async ({
  lin,
  gu,
}) => {
  await go(lin, 'bar/BarHome?id=1')
  await top(lin).getByText('你爬过最难忘的一座山').click()
  await top(lin).getByRole('tab', { name: '最新' }).click()
  await top(lin).getByText('莫干山。夜里两点出发').waitFor()
  await tap(lin, '+ 关注')
  await top(lin).getByRole('button', { name: '已关注' }).waitFor()
  await tap(lin, '收藏 0')
  await top(lin).getByRole('button', { name: '收藏 1', pressed: true }).waitFor()

  await tap(lin, '分享')
  await lin.keyboard.press('Escape')
  // The sheet must be gone before it is opened anew, or the next tap could meet the one that is
  // closing.
  await lin.getByText('帖子分享').waitFor({ state: 'hidden' })
  await tap(lin, '分享')
  await tap(lin, '发送到聊天')
  await top(lin).getByText('周末徒步小队').click()
  await tap(lin, '发送')
  await said(lin, '已发送')
  await top(gu).getByText('周末徒步小队').first().click()
  await chat(gu).getByText('你爬过最难忘的一座山').last().click()
  await at(gu, 'bar/BarDetail')
  await top(gu).getByText('130条回复').waitFor()
})

it('shows no more of somebody who is blocked', async ({ lin }) => {
  await go(lin, 'bar/BarHome?id=1')
  await top(lin).getByText('今早的光').click()
  await at(lin, 'bar/BarDetail')
  await tap(lin, '更多')
  await tap(lin, '拉黑')
  await said(lin, '已拉黑')
  await at(lin, 'bar/BarHome')
  // `count()` doesn't wait. Seeing one topic leave first gives the list time to be renewed before
  // the other is counted.
  await top(lin).getByText('九张图').waitFor({ state: 'detached' })
  expect(await top(lin).getByText('今早的光').count()).toBe(0)
})

it('shows no more of somebody who is blocked on their own page', async ({ lin }) => {
  await go(lin, 'bar/BarHome?id=1')
  await top(lin).getByText('你爬过最难忘的一座山').click()
  // A locator searches anew whenever it is used, so the same one finds the answer now and tells
  // after the way back that it has gone.
  const answer = top(lin).locator('.answers article').filter({ hasText: '黄山' })
  await answer.getByRole('button', { name: '陈一舟' }).click()
  await at(lin, 'contact/UserDetailPage')
  await tap(lin, /^朋友权限/)
  await top(lin).getByRole('switch', { name: '拉黑' }).click()
  await lin.getByRole('button', { name: '确定' }).click()
  await said(lin, '已设置拉黑')
  await tap(lin, '返回')
  await at(lin, 'contact/UserDetailPage')
  await tap(lin, '返回')
  await at(lin, 'bar/BarDetail')
  await answer.waitFor({ state: 'detached' })
  await tap(lin, '返回')
  await at(lin, 'bar/BarHome')
  // Without a topic in sight, the count of zero below would also hold for a list that is still
  // empty.
  await top(lin).getByRole('article').first().waitFor()
  expect(await top(lin).getByText('今早的光').count()).toBe(0)
})

it('takes back a refused like, and keeps what could not be posted: the second try posts it once', async ({
  lin,
}) => {
  await go(lin, 'bar/BarHome?id=5')
  const liked = top(lin).getByRole('article').filter({ hasText: '教室窗台' })
  // The refusal stands in the body alone: `fulfill` answers with HTTP status 200 unless told
  // otherwise, so the app has to read `code`.
  await lin.route('**/bbs/topic/like', (route) => route.fulfill({ json: { code: 403, msg: '不能点赞' } }))
  await liked.getByRole('button', { name: '赞 0' }).click()
  await said(lin, '不能点赞')
  // The count is back at 0 and the button no longer pressed, whatever was shown before the answer
  // came.
  await liked.getByRole('button', { name: '赞 0', pressed: false }).waitFor()

  await tap(lin, '分享新鲜事...')
  await top(lin).getByPlaceholder('请输入标题').fill('开花了')
  await chooseFiles(lin, PICTURES.slice(0, 2), '图片/视频', '从相册选择图片')
  await top(lin).getByRole('button', { name: '查看第 2 张' }).waitFor()
  // The topic arrives, and its answer gets lost.
  await loseAnswers(lin, '**/bbs/topic/publish')
  await tap(lin, '发送')
  await said(lin, /网络错误|发布失败/)
  await lin.unroute('**/bbs/topic/publish')
  // Closing the short form keeps title and pictures, and the page for long posts takes them over:
  // its second preview is waited for below.
  await top(lin).getByRole('button', { name: '取消' }).click()
  await tap(lin, '分享新鲜事...')
  await tap(lin, '发布长贴')
  await at(lin, 'bar/PublishPosts')
  await top(lin).getByRole('button', { name: '查看第 2 张' }).waitFor()
  await tap(lin, '返回')
  await lin.getByText('帖子还没有发布').waitFor()
  await lin.getByRole('button', { name: '继续编辑' }).click()
  let answer = () => {}
  // A promise runs its function at once, so `answer` is already the real resolver when the route
  // below is set up. Until it is called, the request is held and the page stays at publishing.
  const late = new Promise<void>((done) => (answer = done))
  await lin.route('**/bbs/topic/publish', async (route) => {
    await late
    await route.continue()
  })
  await tap(lin, '发布')
  await lin.getByText('正在发布中').waitFor()
  // Leaves while the request is still held. The question about an unpublished topic, which came up
  // on the way back before, must not come now.
  await lin.goBack()
  answer()
  await at(lin, 'bar/BarHome')
  expect(await lin.getByText('帖子还没有发布').count()).toBe(0)
  await top(lin).getByRole('heading', { name: '开花了' }).waitFor()
  // The server has been sent the topic twice, first with its answer lost and then with the held
  // request, and still one heading shows.
  expect(await top(lin).getByRole('heading', { name: '开花了' }).count()).toBe(1)
})

it('leads to the first row of another order, and to what one has just written', async ({ lin }) => {
  // A browser stops at the end of shorter pages, so 2000 means far down rather than an exact
  // place.
  const scroll = () =>
    top(lin)
      .locator('.scroller')
      .first()
      .evaluate((page) => void (page.scrollTop = 2000))

  await go(lin, 'bar/BarHome?id=1')
  await top(lin).getByText('你爬过最难忘的一座山').click()
  // Six reply buttons, as `nth` counts from zero: enough answers have arrived for the page to be
  // scrolled.
  await top(lin).getByRole('button', { name: '回复', exact: true }).nth(5).waitFor()
  await scroll()
  await top(lin).getByRole('tab', { name: '最新' }).click()
  // `seen` asks for a place on the screen, in a window 844 high between 90 and 764. An answer that
  // is loaded but scrolled out of sight fails.
  await seen(lin, '莫干山。夜里两点出发')

  // There it would be the last of all.
  await top(lin).getByRole('tab', { name: '默认' }).click()
  await top(lin).getByRole('button', { name: '回复', exact: true }).nth(5).waitFor()
  await scroll()
  await say(lin, '说说你的看法', '只到过半山腰')
  await seen(lin, '只到过半山腰')
  await top(lin).locator('.answers article').nth(1).getByRole('button').first().click()
  await at(lin, 'contact/UserDetailPage')
  // Waited for from before the tap, since the list is fetched again on return and may answer
  // quickly. The words must still be in sight after that renewal.
  const renewed = lin.waitForResponse(/floor\/page/)
  await tap(lin, '返回')
  await renewed
  await restingPlace(top(lin).getByText('只到过半山腰'))
  await seen(lin, '只到过半山腰')
  // There only the author's answers show.
  await top(lin).getByRole('tab', { name: '楼主' }).click()
  await say(lin, '说说你的看法', '都想再去一次')
  await seen(lin, '都想再去一次')

  await tap(lin, '返回')
  await scroll()
  await tap(lin, '分享新鲜事...')
  await top(lin).getByPlaceholder('请输入标题').fill('今天的云')
  await tap(lin, '发布长贴')
  await at(lin, 'bar/PublishPosts')
  await tap(lin, '发布')
  await at(lin, 'bar/BarHome')
  await seen(lin, '今天的云')

  // The list of topics begins anew behind the tab that shows.
  await lin.setViewportSize({ width: 390, height: 500 })
  await go(lin, 'bar/MyBarHome?index=1')
  await top(lin).getByText('没有更多了').last().waitFor()
  await scroll()
  const heading = top(lin).getByText('我关注的')
  const { y } = await restingPlace(heading)
  await top(lin).getByText('胶片日记').last().click()
  await at(lin, 'bar/BarHome')
  await tap(lin, '分享新鲜事...')
  await top(lin).getByPlaceholder('请输入标题').fill('昨天的云')
  await tap(lin, '发送')
  await tap(lin, '确定')
  await top(lin).getByText('昨天的云').waitFor()
  await tap(lin, '返回')
  await at(lin, 'bar/MyBarHome')
  // Publishing has renewed a list of topics, but the page must lie exactly where it was left.
  expect((await restingPlace(heading)).y).toBe(y)
})

it('leaves a reader at the post from which they come back, however many others have posted meanwhile', async ({
  town,
  lin,
}) => {
  await go(lin, 'bar/BarHome?id=1')
  // As in browsers that hold no place by themselves.
  await lin.addStyleTag({
    content: '* { overflow-anchor: none !important } li { content-visibility: visible !important }',
  })
  const posts = top(lin).getByRole('article')
  await expect
    .poll(async () => {
      // Bringing the last topic into view makes the list load more, until there are at least 16
      // and `nth(15)` exists.
      await posts.last().scrollIntoViewIfNeeded()
      return posts.count()
    })
    .toBeGreaterThan(15)
  const read = posts.nth(15)
  await read.scrollIntoViewIfNeeded()
  // Found by its name from here on. With 14 new topics in front, `nth(15)` would mean the one that
  // was at index 1.
  const title = top(lin).getByRole('heading', {
    name: await read.getByRole('heading').innerText(),
    exact: true,
  })
  const place = await restingPlace(title)
  await title.click()
  await at(lin, 'bar/BarDetail')

  const { accessToken } = await signIn(town.url, CHEN)
  for (let i = 1; i <= 14; i++) {
    // One after the other, so that number 14 is the last to arrive, and its presence shows that
    // the list has been renewed.
    await ask(`${town.url}/bbs/topic/publish`, { bbsId: 1, title: `新帖 ${i}`, url: [] }, accessToken)
  }
  await tap(lin, '返回')
  // Attached is enough: the new topics lie above the part in view, and scrolling to them would
  // spoil the place compared below.
  await top(lin).getByText('新帖 14').waitFor({ state: 'attached' })
  expect(await restingPlace(title)).toEqual(place)
})

it('takes the word that a phone’s keyboard has left open, and publishes nothing half written', async ({
  lin,
}) => {
  await go(lin, 'bar/BarHome?id=1')
  await tap(lin, '分享新鲜事...')
  await top(lin).getByPlaceholder('请输入标题').focus()
  // `fill` would set the finished text. The browser's own protocol can leave a composition open,
  // here with the cursor behind the fifth letter of "cloud".
  const keyboard = await lin.context().newCDPSession(lin)
  await keyboard.send('Input.imeSetComposition', { text: 'cloud', selectionStart: 5, selectionEnd: 5 })
  const enter = { key: 'Enter', windowsVirtualKeyCode: 13, text: '\r' }
  // While a word is being composed, Enter belongs to the keyboard. Were it taken for sending, the
  // form would not be there for the next tap.
  await keyboard.send('Input.dispatchKeyEvent', { type: 'keyDown', ...enter })
  await tap(lin, '发布长贴')
  await at(lin, 'bar/PublishPosts')
  expect(await top(lin).getByPlaceholder(/标题/).inputValue()).toBe('cloud')
})
