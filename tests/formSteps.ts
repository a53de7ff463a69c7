import type { Page } from 'playwright-core'
import { tap, top } from './browser'

export const row = (phone: Page, words: string) => top(phone).getByText(words, { exact: true }).last().click()

/** What the menu calls the album; where films may be posted too, they have an entry of their own. */
export const albumOf = (name: string) =>
  /\.(mp4|webm)$/.test(name) ? /^从相册选择(视频)?$/ : /^从相册选择(图片)?$/

/** Writes into the field that a tap has opened, and sends it. */
export async function say(phone: Page, words: string) {
  await phone.locator(':is(input, textarea, [contenteditable]):focus').waitFor()
  await phone.keyboard.insertText(words)
  await phone.keyboard.press('Enter')
}

/** Chooses pictures or films of the scene from the album; the phone asks for the right the first time. */
export async function pickFiles(phone: Page, button: string, ...names: string[]) {
  const choosing = phone.waitForEvent('filechooser')
  await tap(phone, button)
  await phone.getByText(albumOf(names[0]!)).click()
  await Promise.race([choosing, phone.getByRole('button', { name: '允许' }).click()])
  await (await choosing).setFiles(names.map((name) => `server/seed/files/${name}`))
}
