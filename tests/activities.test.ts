import type { Page } from 'playwright-core'
import { at, go, top } from './browser'
import { it } from './it'

const tap = (phone: Page, name: string | RegExp) =>
  phone.getByRole('button', { name, exact: true }).filter({ visible: true }).last().click()
const row = (phone: Page, words: string) => top(phone).getByText(words, { exact: true }).last().click()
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

it('one publishes a hike; another finds it, signs up and asks; he accepts her and changes the place; she ends her own', async ({
  gu,
  lin,
}) => {
  await go(gu, 'activity/ActivityPublishPage')
  await tap(gu, '发布')
  await gu.getByText('请填写活动名称').last().waitFor()
  await top(gu).getByLabel('活动名称').fill('京西古道 <img src=x onerror=alert(1)>')
  await row(gu, '活动类型')
  await pick(gu)
  await top(gu).getByLabel('活动介绍').fill('走到哪算哪')
  await choosePlace(gu, '集合地点', '苹果园地铁站')
  await row(gu, '活动开始时间')
  await tap(gu, '下一步')
  await pick(gu)
  await top(gu).getByLabel('活动人数').fill('8')
  await row(gu, '费用类型')
  await pick(gu)
  await tap(gu, '发布')
  await gu.getByText('发布成功，等待审核').waitFor()

  // The reviewer takes ten seconds.
  await go(gu, 'activity/ActivityManagePage')
  await top(gu).getByText('待审核').nth(1).waitFor()
  await lin.bringToFront()
  await lin.waitForTimeout(10_000)
  await top(lin).getByRole('button', { name: /活动$/ }).last().click()
  await allow(lin, () => top(lin).getByText('桌游下午').waitFor())
  await top(lin).getByPlaceholder('搜索你想找的活动').fill('京西古道')
  await top(lin)
    .getByRole('button', { name: /京西古道/ })
    .click()
  await tap(lin, '我要报名')
  await lin.getByText('报名成功').waitFor()
  await tap(lin, '欢迎感兴趣的搭子留言')
  await lin.keyboard.insertText('要带登山杖吗')
  await lin.keyboard.press('Enter')
  await lin.getByText('留言成功').waitFor()
  await lin.goBack()
  await top(lin).getByText('已报名', { exact: true }).waitFor()

  await gu.bringToFront()
  const own = top(gu).getByRole('article').filter({ hasText: '京西古道' })
  await own.getByText('已通过').waitFor()
  await own.getByRole('button', { name: '参与者' }).click()
  await tap(gu, '通过')
  await gu.getByText('已通过').last().waitFor()
  await tap(gu, '关闭')
  await own.getByRole('button', { name: '编辑' }).click()
  await top(gu).getByText('苹果园地铁站').waitFor()
  await choosePlace(gu, '集合地点', '香山公园')
  await tap(gu, '保存')
  await gu.getByText('修改成功').waitFor()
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
