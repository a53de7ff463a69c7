import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, go, plugIn, said, tap, top, unplug } from './browser'
import { chat, field, open, picture, write } from './chatSteps'
import { chooseFiles } from './formSteps'
import { it } from './it'

const row = (phone: Page, name: string) => top(phone).getByRole('button', { name }).first()

/** Chooses pictures from the album, where a button asks for them. */
async function pick(phone: Page, button: string, way: string, widths: number[]) {
  await chooseFiles(phone, await Promise.all(widths.map((width) => picture(phone, width))), button, way)
}

it('shows a new portrait and name in the open chat of another phone, and in their group', async ({
  lin,
  chen,
}) => {
  await open(lin, '陈一舟')
  await write(lin, '你看我换头像了吗')
  await open(chen, '林晓雨')
  const portrait = chat(chen).locator('.portrait img').last()
  const before = await portrait.getAttribute('src')

  await go(lin, 'me/MePage')
  await tap(lin, '允许')
  await tap(lin, '个人资料')
  await row(lin, '头像').click()
  await pick(lin, '选择图片', '相册', [380])
  await tap(lin, '完成')
  await tap(lin, '保存')
  await at(lin, 'me/UserInfo')

  await row(lin, '昵称').click()
  await top(lin).getByRole('textbox').fill(' 晓雨 Lin ')
  await tap(lin, '保存')
  await at(lin, 'me/UserInfo')
  await row(lin, '昵称 晓雨 Lin').waitFor()

  await top(chen).getByRole('heading', { name: '晓雨 Lin' }).waitFor()
  await expect.poll(() => portrait.getAttribute('src')).not.toBe(before)
  const { naturalWidth, naturalHeight } = await portrait.evaluate((img: HTMLImageElement) => img)
  expect(naturalWidth).toBe(naturalHeight)
  await open(chen, '周末徒步小队')
  await chat(chen).getByText('晓雨 Lin').first().waitFor()
  await field(chen).waitFor()
})

it('keeps the portrait when the chosen file is no picture', async ({ lin }) => {
  await go(lin, 'me/AvatarUpload')
  const broken = { name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('no picture') }
  await chooseFiles(lin, broken, '选择图片', '相册')
  await said(lin, '这张图片打不开')
  expect(await top(lin).getByRole('button', { name: '保存' }).count()).toBe(0)
})

it('leads from the saved picture of one phone’s code to that person, on another phone', async ({
  lin,
  mia,
}) => {
  await go(lin, 'me/QRCode')
  const saving = lin.waitForEvent('download')
  await tap(lin, '保存图片')
  const saved = await (await saving).path()

  await go(mia, 'me/QRCode')
  await top(mia).getByText('扫一扫', { exact: true }).click()
  await tap(mia, '允许')
  const choosing = mia.waitForEvent('filechooser')
  await tap(mia, '从相册选择二维码图片')
  await (await choosing).setFiles({ name: 'code.png', mimeType: 'image/png', buffer: readFileSync(saved) })
  await at(mia, 'contact/UserDetailPage')
  await top(mia).getByRole('heading', { name: '林晓雨' }).waitFor()
})

it('sends feedback with screenshots, hears back and answers once', async ({ lin }) => {
  await go(lin, 'me/Feedback')
  await top(lin).getByRole('textbox').fill('  收藏的图片找不到了  ')
  await pick(lin, '添加图片', '从相册选择', [200, 240])
  await top(lin).getByRole('button', { name: '查看第 2 张' }).waitFor()
  await tap(lin, '提交')
  await said(lin, '反馈提交成功')

  await go(lin, 'me/FeedbackRecords')
  const mine = top(lin).getByRole('article').filter({ hasText: '收藏的图片' })
  await mine.getByText('回复+(0)').waitFor()
  expect(await mine.getByRole('button', { name: /查看第/ }).count()).toBe(2)
  await lin.evaluate(() =>
    fetch('/phone/feedback', {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ feedbackId: 3, content: '在“我的收藏”里' }),
    }),
  )
  await mine.getByRole('button', { name: /回复/ }).click()
  await top(lin).getByText('在“我的收藏”里').waitFor()
  await top(lin).getByRole('textbox').fill('找到了，谢谢')
  await tap(lin, '发送回复')
  await top(lin).getByText('请等待开发者回复后再继续留言').waitFor()
  await top(lin).getByText('找到了，谢谢').waitFor()
})

it('keeps a complaint on the page until its pictures are there', async ({ chen }) => {
  await go(chen, 'complaint/ComplaintPage?type=user&id=qiang')
  await top(chen).getByText('存在欺诈骗钱行为').click()
  await top(chen).getByRole('textbox').fill('收了定金就不回消息')
  await pick(chen, '添加图片', '从相册选择', [200])
  await top(chen).getByRole('button', { name: '查看第 1 张' }).waitFor()
  await unplug(chen)
  await tap(chen, '提交')
  await said(chen, '图片上传失败')
  expect(await top(chen).getByRole('textbox').inputValue()).toBe('收了定金就不回消息')
  await plugIn(chen)
  await tap(chen, '提交')
  await said(chen, '投诉已提交')
  const told = await chen.evaluate(async () => (await fetch('/phone/complaints')).text())
  expect(JSON.parse(told).data).toMatchObject([{ by: '陈一舟', about: '阿强装修', url: [expect.anything()] }])
})

it('closes three tabs and most pages in youth mode, also after a reload, until the password is typed', async ({
  lin,
}) => {
  const type = async (digits: string) => {
    for (const digit of digits) await tap(lin, digit)
  }
  await go(lin, 'settings/YouthMode')
  await top(lin).getByText('我已阅读并同意').click()
  await tap(lin, '开启')
  for (const _ of [1, 2]) {
    await type('246810')
    await tap(lin, '确认')
  }
  await said(lin, '青少年模式已开启')
  await lin.reload()
  await at(lin, 'chat/index')
  // A tab may begin with how much is new there.
  const tapTab = (name: string) =>
    lin
      .getByRole('navigation')
      .getByRole('button', { name: new RegExp(`${name}$`) })
      .click()
  for (const tab of ['兴趣群组', '活动', '动态']) {
    await tapTab(tab)
    await said(lin, '青少年模式下不可用')
    await at(lin, 'chat/index')
  }
  await open(lin, '陈一舟')
  await tap(lin, '返回')
  await tap(lin, '我的')
  await at(lin, 'me/MePage')
  await tap(lin, '允许')

  await go(lin, 'settings/YouthMode')
  await tap(lin, '关闭')
  await type('246810')
  await tap(lin, '关闭')
  await lin.getByText('青少年模式已关闭').waitFor()
  await tapTab('动态')
  await at(lin, 'moments/Moments')
})

it('takes the city from the phone’s position, or from the list, which opens there', async ({ lin }) => {
  await go(lin, 'me/UserInfo')
  await row(lin, '地区').click()
  await tap(lin, '使用当前位置')
  await tap(lin, '允许')
  await row(lin, '地区 北京市').waitFor()
  await said(lin, '位置已更新')
  await row(lin, '地区').click()
  await tap(lin, '确定')
  await row(lin, '地区 北京市 东城区').waitFor()
})
