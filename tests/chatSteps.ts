import type { Page } from 'playwright-core'
import { top } from './browser'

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
