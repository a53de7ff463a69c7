import type { Page } from 'playwright-core'
import { tap, top } from './browser'

export const row = (phone: Page, words: string) => top(phone).getByText(words, { exact: true }).last().click()

/** What the menu calls the album; where films may be posted too, they have an entry of their own. */
const albumOf = (name: string) => (/\.(mp4|webm)$/.test(name) ? /^从相册选择(视频)?$/ : /^从相册选择(图片)?$/)

/** Writes into the field that a tap has opened, and sends it. */
export async function say(phone: Page, words: string) {
  await phone.locator(':is(input, textarea, [contenteditable]):focus').waitFor()
  await phone.keyboard.insertText(words)
  await phone.keyboard.press('Enter')
}

type Files = Parameters<Page['setInputFiles']>[1]

/** Chooses files where these taps lead to the album; the phone asks for the right the first time. */
export async function chooseFiles(phone: Page, files: Files, ...taps: (string | RegExp)[]) {
  const choosing = phone.waitForEvent('filechooser')
  for (const name of taps) await tap(phone, name)
  await Promise.race([choosing, phone.getByRole('button', { name: '允许' }).click()])
  await (await choosing).setFiles(files)
}

/** Chooses pictures or films of the scene. */
export const pickFiles = (phone: Page, button: string, ...names: string[]) =>
  chooseFiles(
    phone,
    names.map((name) => `server/seed/files/${name}`),
    button,
    albumOf(names[0]!),
  )
