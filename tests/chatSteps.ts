import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { signIn } from '../server/testClient'
import type { Payload } from '@/native/im/protocol'
import { nodePhone } from '../tools/nodePhone'
import { tap, top, type Town } from './browser'

// What people do in a chat.

export const field = (phone: Page) => top(phone).getByRole('textbox', { name: '消息' })
export const chat = (phone: Page) => top(phone).getByRole('log')
export const shows = (phone: Page, text: string) =>
  chat(phone).getByText(text, { exact: true }).last().waitFor()

/** A row of the list, by its title. */
export const named = (phone: Page, name: string) => top(phone).getByText(name, { exact: true })

export async function open(phone: Page, name: string) {
  if (await field(phone).isVisible()) await top(phone).getByRole('button', { name: '返回' }).click()
  await named(phone, name).first().click()
  await field(phone).waitFor()
}

export async function write(phone: Page, text: string) {
  await field(phone).fill(text)
  await field(phone).press('Enter')
}

/** A picture file as wide as asked for. */
export async function picture(phone: Page, width: number) {
  const buffer = await phone.screenshot({ clip: { x: 0, y: 0, width, height: 100 } })
  return { name: `${width}.png`, mimeType: 'image/png', buffer }
}

type Files = Parameters<Page['setInputFiles']>[1]

/** Opens the panel below the input. A second tap while it loads would close it. */
export async function openPanel(phone: Page) {
  // One that is on its way out still shows.
  const album = phone.locator('.panel:not(.grow-leave-active)').getByRole('button', { name: '相册' })
  if (await album.isVisible()) return
  await tap(phone, '更多功能')
  await album.waitFor()
}

export async function choose(phone: Page, item: string, files: Files) {
  await openPanel(phone)
  const chooser = phone.waitForEvent('filechooser')
  await tap(phone, item)
  if (item === '相册') {
    await tap(phone, '从相册选择图片')
    const question = phone.getByRole('button', { name: '允许' })
    await Promise.race([chooser, question.click()])
  }
  await (await chooser).setFiles(files)
}

/** What somebody with an IM client of their own can write. */
export async function ownClient(town: Town, person: string, platform = 2) {
  const { userId, imToken } = await signIn(town.url, person, platform)
  const phone = nodePhone({ platform })
  phone.connect(new URL(town.url).host, userId, imToken)
  await expect.poll(() => phone.getConnectionStatus()).toBe(1)
  const nothing = () => {}
  return {
    ...phone,
    /** Ends once the server has it. */
    send: (chat: { type: number; target: string }, content: Payload) =>
      phone.sendMessage({ line: 0, ...chat }, content, [], 0, nothing, nothing),
  }
}
