import type { Page } from 'playwright-core'
import { expect, onTestFinished, vi } from 'vitest'
import { REVIEW } from '../server/activities/reading'
import { at, go, said, tap, top } from './browser'
import { pickFiles, row, say } from './formSteps'
import { it } from './it'

const pick = (phone: Page) => tap(phone, '确定')
const allow = async (phone: Page, then: () => Promise<void>) => {
  const button = phone.getByRole('button', { name: '允许' })
  await Promise.race([then(), button.click().then(() => new Promise(() => {}))])
}

async function choosePlace(phone: Page, line: string, place: string) {
  await row(phone, line)
  await allow(phone, () => phone.getByLabel('搜索地点').fill(place))
  await phone.getByRole('button', { name: place }).first().click()
  await tap(phone, '确定')
}

/** All that an activity must have. */
async function plan(phone: Page, title: string) {
  await go(phone, 'activity/ActivityPublishPage')
  await tap(phone, '发布')
  await said(phone, '请填写活动名称')
  await top(phone).getByLabel('活动名称').fill(title)
  await row(phone, '活动类型')
  await pick(phone)
  await top(phone).getByLabel('活动介绍').fill('走到哪算哪')
  await choosePlace(phone, '集合地点', '苹果园地铁站')
  await row(phone, '活动开始时间')
  await tap(phone, '下一步')
  await pick(phone)
  await top(phone).getByLabel('活动人数').fill('8')
  await row(phone, '费用类型')
  await pick(phone)
}

it('one publishes a hike; another finds it, signs up and asks; he accepts her and changes the place; she ends her own', async ({
  gu,
  lin,
}) => {
  await plan(gu, '京西古道 <img src=x onerror=alert(1)>')
  await tap(gu, '发布')
  await said(gu, '发布成功，等待审核')

  await go(gu, 'activity/ActivityManagePage')
  await top(gu).getByText('待审核').nth(1).waitFor()
  // The reviewer takes ten seconds, which pass at once for the server.
  const later = vi.spyOn(Date, 'now')
  later.mockImplementation(() => performance.timeOrigin + performance.now() + REVIEW)
  onTestFinished(() => later.mockRestore())
  await lin.bringToFront()
  await top(lin).getByRole('button', { name: /活动$/ }).last().click()
  await allow(lin, () => top(lin).getByText('桌游下午').waitFor())
  await top(lin).getByPlaceholder('搜索你想找的活动').fill('京西古道')
  await top(lin)
    .getByRole('button', { name: /京西古道/ })
    .click()
  await tap(lin, '我要报名')
  await said(lin, '报名成功')
  await tap(lin, '欢迎感兴趣的搭子留言/报名')
  await say(lin, '要带登山杖吗')
  await said(lin, '留言成功')
  await lin.goBack()
  await top(lin).getByText('已报名', { exact: true }).waitFor()

  await gu.bringToFront()
  const own = top(gu).getByRole('article').filter({ hasText: '京西古道' })
  await own.getByText('已通过').waitFor()
  await own.getByRole('button', { name: '参与者' }).click()
  await tap(gu, '通过')
  await said(gu, '已通过')
  await tap(gu, '关闭')
  await own.getByRole('button', { name: '编辑' }).click()
  await top(gu).getByText('苹果园地铁站').waitFor()
  await choosePlace(gu, '集合地点', '香山公园')
  await tap(gu, '保存')
  await said(gu, '修改成功')
  await at(gu, 'activity/ActivityManagePage')

  await lin.bringToFront()
  await top(lin)
    .getByRole('button', { name: /京西古道/ })
    .click()
  await top(lin).getByText('香山公园').first().waitFor()

  await go(lin, 'activity/ActivityManagePage')
  const circle = top(lin).getByRole('article').filter({ hasText: '每月一本书' })
  await circle.getByRole('button', { name: '结束' }).click()
  await tap(lin, '确定')
  await circle.getByText('已结束').waitFor()
})

it('an activity stays whole when its film does not get through, and is published at the second try', async ({
  gu,
}) => {
  await plan(gu, '看日出')
  await pickFiles(gu, '上传您的活动相册(最多9张图片)', 'maples.jpg', 'dusk.jpg')
  await gu.route('**/ossfile/upload', (route) => route.abort())
  await pickFiles(gu, '上传您的活动视频', 'clouds.webm')
  await top(gu).getByText('上传失败', { exact: true }).waitFor()
  await tap(gu, '发布')
  await said(gu, /(图片|视频)上传失败/)
  expect(await top(gu).getByLabel('活动名称').inputValue()).toBe('看日出')

  // None is still on its way, to fail later.
  await expect.poll(() => top(gu).getByText('上传失败', { exact: true }).count()).toBe(3)
  await gu.unroute('**/ossfile/upload')
  await tap(gu, '发布')
  await said(gu, '发布成功，等待审核')
  await go(gu, 'activity/ActivityManagePage')
  await top(gu).getByText('看日出').click()
  await top(gu).getByRole('button', { name: '查看第 2 张图片' }).waitFor()
  await top(gu).getByRole('heading', { name: '活动视频' }).waitFor()
  await top(gu).getByLabel('视频', { exact: true }).waitFor()
})

it('the list shows only what is near enough, and on the chosen day', async ({ lin }) => {
  await go(lin, 'activity/ActivityListPage')
  const rows = top(lin).getByRole('article')
  await allow(lin, () => rows.first().waitFor())
  const shown = async (of: RegExp) => (await rows.allTextContents()).map((text) => of.exec(text)?.[1] ?? '')
  const distance = /距您([\d.]+(?:km|m))/
  const kilometres = (text: string) => parseFloat(text) / (text.endsWith('km') ? 1 : 1000)
  expect((await shown(distance)).some((text) => kilometres(text) > 3)).toBe(true)

  await tap(lin, '附近')
  await lin.getByText('选择距离').click()
  await lin.getByText('3km', { exact: true }).click()
  await pick(lin)
  const farthest = async () => Math.max(...(await shown(distance)).map(kilometres))
  await expect.poll(farthest).toSatisfy((far) => far > 0 && far <= 3)

  await tap(lin, '重置')
  await tap(lin, '日期')
  const dayIn = (days: number) => {
    const date = new Date(Date.now() + days * 86_400_000)
    return `${date.getMonth() + 1}月${date.getDate()}日`
  }
  const name = dayIn(3)
  await lin.getByRole('button', { name: dayIn(10), exact: true }).press('ArrowUp')
  await lin.keyboard.press('Enter')
  await top(lin).getByText(name, { exact: true }).waitFor()
  await expect.poll(async () => [...new Set(await shown(/(\d+月\d+日) 周/))]).toEqual([name])
})
