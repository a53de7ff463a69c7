import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, go, top } from './browser'
import { chat, field, open, picture, press, write } from './chatSteps'
import { it } from './it'

const row = (phone: Page, name: string) => top(phone).getByRole('button', { name }).first()

/** Chooses pictures from the album, where a button asks for them. */
async function pick(phone: Page, button: string, way: string, widths: number[]) {
  const files = await Promise.all(widths.map((width) => picture(phone, width)))
  const choosing = phone.waitForEvent('filechooser')
  await press(phone, button)
  await press(phone, way)
  const question = phone.getByRole('button', { name: '允许' })
  await Promise.race([choosing, question.click().catch(() => {})])
  await (await choosing).setFiles(files)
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
  await press(lin, '允许')
  await press(lin, '个人资料')
  await row(lin, '头像').click()
  await pick(lin, '选择图片', '相册', [380])
  await press(lin, '完成')
  await press(lin, '保存')
  await at(lin, 'me/UserInfo')

  await row(lin, '昵称').click()
  await top(lin).getByRole('textbox').fill(' 晓雨 Lin ')
  await press(lin, '保存')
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
