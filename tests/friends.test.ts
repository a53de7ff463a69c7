import { readFileSync } from 'node:fs'
import { expect } from 'vitest'
import { ask, signIn } from '../server/testClient'
import { at, go, LIN, plugIn, said, SU, tap, top, unplug } from './browser'
import { chooseFiles, say } from './formSteps'
import { it } from './it'

const NEWCOMER = '13900000001'

/** A small photo in which the camera has noted the place. */
function takenAt(place: string) {
  const photo = readFileSync('public/sticker/b/抱抱.jpg')
  const note = Buffer.from(`\xff\xe1\0\0Exif\0\0${place}`, 'latin1')
  note.writeUInt16BE(note.length - 2, 2)
  return Buffer.concat([photo.subarray(0, 2), note, photo.subarray(2)])
}

it('finds somebody by number and becomes friends, with a reason, an alias and a group', async ({
  town,
  lin,
}) => {
  const newcomer = await town.phoneOf(NEWCOMER, 'newcomer')
  await at(newcomer, 'chat/index')
  const search = async (words: string) => {
    await top(newcomer).getByPlaceholder('账号/手机号').fill(words)
    await newcomer.keyboard.press('Enter')
  }
  await go(newcomer, 'contact/SearchUserPage')
  await search('13800009999')
  await top(newcomer).getByText('很遗憾该用户不存在').waitFor()
  await search(LIN)
  await tap(newcomer, /林晓雨/)
  await at(newcomer, 'contact/UserDetailPage')
  await tap(newcomer, '关注')
  await top(newcomer).getByRole('button', { name: '已关注' }).waitFor()

  const ask = async () => {
    await tap(newcomer, '添加好友')
    await top(newcomer).getByLabel('发送添加好友申请').fill('我们在山上见过')
    await top(newcomer).getByLabel('设置备注').fill('小雨')
  }
  await ask()
  await tap(newcomer, /设置分组/)
  await top(newcomer).getByText('新建分组').click()
  await top(newcomer).getByPlaceholder('默认分组').fill('山友')
  await newcomer.keyboard.press('Enter')
  await top(newcomer).getByRole('radio', { name: '山友', checked: true }).waitFor()
  await tap(newcomer, '完成')
  await top(newcomer).getByRole('button', { name: '设置分组 山友' }).waitFor()
  await top(lin).getByRole('tab', { name: /关系/ }).click()
  await tap(newcomer, '发送')
  await at(newcomer, 'contact/UserDetailPage')
  await top(lin).getByRole('button', { name: '新的朋友 3' }).waitFor()
  await lin.getByRole('button', { name: '有新的好友请求' }).click()
  await at(lin, 'contact/NewFriendListPage')
  await ask()
  await tap(newcomer, '发送')
  await said(newcomer, '已发送过好友请求')

  const request = top(lin).getByRole('listitem').filter({ hasText: '我们在山上见过' })
  await request.getByRole('button', { name: '添加' }).click()
  await tap(lin, '发起会话')
  await top(lin).getByText('我们在山上见过').waitFor()

  await go(newcomer, 'contact/UserDetailPage?userId=lin')
  await top(newcomer).getByRole('heading', { name: '小雨' }).waitFor()
  await top(newcomer).getByText('山友').waitFor()
  await tap(newcomer, '发起会话')
  await top(newcomer).getByText('我们在山上见过').waitFor()
})

it('lets nobody ask who was blocked', async ({ mia, zhou }) => {
  const zhouHimself = encodeURIComponent('{"id":"zhou","name":"周子墨"}')
  await go(mia, `user/FriendDetailPage?customData=${zhouHimself}`)
  await tap(mia, '更多')
  await mia.getByText('拉黑').click()
  await said(mia, '已拉黑')
  await go(zhou, 'contact/NewFriendDetailPage?userId=mia')
  await tap(zhou, '发送')
  await said(zhou, '发送好友请求失败：7')
  await at(zhou, 'contact/NewFriendDetailPage')
})

it('shows on each profile its own person, also when the first one’s answers are late', async ({ lin }) => {
  let answer = () => {}
  const late = new Promise<void>((done) => (answer = done))
  await lin.route('**/user/info/gu', async (route) => {
    await late
    await route.continue()
  })
  await go(lin, 'contact/UserDetailPage?userId=gu')
  await top(lin).getByRole('heading', { name: '顾南' }).waitFor()
  await go(lin, 'contact/UserDetailPage?userId=su')
  await top(lin).getByText('花店周一休息').waitFor()
  const answered = lin.waitForResponse('**/user/info/gu')
  answer()
  await answered
  await top(lin).getByRole('heading', { name: '苏禾' }).waitFor()
  expect(
    await top(lin)
      .getByText(/顾南|山在那里/)
      .count(),
  ).toBe(0)
  await lin.goBack()
  await top(lin).getByText('山在那里').waitFor()
  await top(lin).getByRole('heading', { name: '顾南' }).waitFor()
})

it('keeps an alias through a visit that changes only the note, which nobody else sees', async ({ lin }) => {
  await go(lin, 'contact/UserDetailPage?userId=ye')
  await tap(lin, /^朋友资料/)
  await top(lin).getByPlaceholder('增加文字').fill('喜欢桂花')
  await tap(lin, '完成')
  await at(lin, 'contact/UserDetailPage')
  await top(lin).getByText('喜欢桂花').waitFor()
  await top(lin).getByRole('heading', { name: '叶老师' }).waitFor()
})

it('finds people nearby, and nobody who has cleared their position, also while it was on its way', async ({
  lin,
  gu,
}) => {
  for (const phone of [lin, gu]) {
    await go(phone, 'nearby/NearbyPerple')
    await phone.getByRole('button', { name: '允许' }).click()
  }
  await top(gu).getByText('林晓雨').waitFor()
  let goOn = () => {}
  const held = new Promise<void>((done) => (goOn = done))
  const asking = lin.waitForRequest('**/user/info/near?*')
  await lin.route('**/user/info/near?*', (route) => held.then(() => route.continue()))
  await tap(lin, '筛选')
  await lin.getByText('只看女生').click()
  await asking
  await tap(lin, '筛选')
  await lin.getByText('清除位置并退出').click()
  // Whoever didn't wait for the answer would be kept with what arrives now.
  await lin.waitForTimeout(500)
  goOn()
  await said(lin, '已清除位置')
  await tap(gu, '筛选')
  await gu.getByText('只看女生').click()
  await top(gu).getByText('陈一舟').waitFor({ state: 'detached' })
  await top(gu).getByText('苏禾').waitFor()
  expect(await top(gu).getByText('林晓雨').count()).toBe(0)
})

it('tells that somebody has closed their account, in place of a profile without anything', async ({
  town,
  lin,
}) => {
  const { accessToken } = await signIn(town.url, SU)
  await ask(`${town.url}/user/info/cancel`, undefined, accessToken)
  await go(lin, 'contact/UserDetailPage?userId=su')
  await said(lin, '该用户已注销')
  await at(lin, 'chat/index')
  await top(lin).getByText('已注销用户', { exact: true }).first().click()
  await top(lin).getByText('该用户已注销').waitFor()
  expect(await top(lin).getByRole('textbox').count()).toBe(0)
})

it('leads from somebody’s code, opened in a browser, to their page', async ({ town, lin }) => {
  await lin.goto(`${town.url}/?UserID=su&phone=lin`)
  await at(lin, 'contact/UserDetailPage')
  await top(lin).getByRole('heading', { name: '苏禾' }).waitFor()
  await lin.reload()
  expect(lin.url()).not.toContain('UserID')
})

it('reviews somebody with stars and photos, without a name; she reads, likes and answers it', async ({
  chen,
  lin,
}) => {
  // The tap comes before the profile knows whether she has been reviewed.
  await chen.route('**/user/comment/score*', (route) => route.abort(), { times: 1 })
  await go(chen, 'contact/UserDetailPage?userId=lin')
  await top(chen).getByRole('button', { name: '发起会话', exact: true }).waitFor()
  await tap(chen, /点评/)
  // A friend who hasn't written yet finds the form first.
  await top(chen).getByPlaceholder('留下你的点评内容').fill('栈道上那张回头的照片，我拍了三年才等到')
  await top(chen).getByRole('radiogroup', { name: '热情' }).getByRole('radio').nth(3).click()
  await top(chen).getByText('匿名评价').click()
  const photo = { name: 'a.jpg', mimeType: 'image/jpeg', buffer: takenAt('39.90N') }
  // The album has only a part of it.
  const part = readFileSync('public/static/logo.png').subarray(0, -2000)
  const drawing = { name: 'b.png', mimeType: 'image/png', buffer: part }
  await chooseFiles(chen, [photo, drawing], '上传照片', '从相册选择')
  await top(chen).getByRole('button', { name: '查看第 2 张' }).waitFor()

  await unplug(chen)
  await tap(chen, '提交')
  await said(chen, '图片上传失败')
  await plugIn(chen)
  await tap(chen, '提交')
  await said(chen, '评论成功')

  await go(lin, 'user/Comment?userId=lin')
  const review = top(lin).getByRole('article').filter({ hasText: '栈道上那张' })
  await review.getByText('匿名用户').waitFor()
  expect(await review.getByRole('img', { includeHidden: true }).count()).toBeGreaterThan(1)
  const pictures = await review
    .locator('.pictures img')
    .evaluateAll((all) =>
      Promise.all(all.map(async (one) => (await fetch((one as HTMLImageElement).src)).text())),
    )
  expect(pictures.map((data) => data.includes('39.90N'))).toEqual([false, false])
  await review.getByRole('button', { name: '赞 0' }).click()
  await review.getByRole('button', { name: '赞 1' }).waitFor()
  await review.getByRole('button', { name: '回复 0' }).click()
  await unplug(lin)
  await say(lin, '那天风很大')
  await said(lin, /网络错误|评论失败/)
  await plugIn(lin)
  await lin.keyboard.press('Enter')
  await review.getByRole('button', { name: '回复 1' }).waitFor()
  await review.getByText('栈道上那张').click()
  await top(lin).getByText('那天风很大').waitFor()
  await tap(lin, '返回')

  // What was seen on the review's own page isn't the newest for ever.
  await review.getByRole('button', { name: '赞 1' }).click()
  await review.getByRole('button', { name: '赞 0' }).waitFor()
  await top(lin).getByRole('button', { name: '苏禾' }).first().click()
  await at(lin, 'contact/UserDetailPage')
  await tap(lin, '返回')
  await at(lin, 'user/Comment')
  await review.getByRole('button', { name: '赞 0' }).waitFor()
})
