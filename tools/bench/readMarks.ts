import { setTimeout as pause } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { median } from './figures'

const TIMES = 15
/** Reports of what comes in quick succession are gathered. */
const REST = 350

/** From Enter until the writer sees that the message was read, while the reader has the chat open. */
export async function readMarks(writer: Page) {
  const times: number[] = []
  const field = writer.locator('textarea')
  for (let i = 0; i < TIMES; i++) {
    const text = `read ${i}.`
    await field.fill(text)
    await pause(REST)
    const read = writer.evaluate(isRead, text)
    await field.press('Enter')
    times.push((await read) - (await writer.evaluate(() => globalThis.pressedAt)))
  }
  return median(times)
}

/** Runs in the page: when the mark under the message is painted. */
async function isRead(text: string) {
  for (let mark: string | null | undefined = ''; mark !== '已读';) {
    await new Promise(requestAnimationFrame)
    const bubbles = [...document.querySelectorAll('.bubble')].slice(-3)
    const bubble = bubbles.find((one) => one.textContent!.includes(text))
    mark = bubble?.closest('.what')!.querySelector('.receipt')!.textContent
  }
  await new Promise(requestAnimationFrame)
  return performance.timeOrigin + performance.now()
}
