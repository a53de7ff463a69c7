import type { Page } from 'playwright-core'
import { settled, startApp } from './chat'
import { median } from './figures'
import { BUSY } from './people'
import { Phone, signIn } from './phone'
import { scrollThrough } from './scrollThrough'

const POSTS = 300
const TIMES = 5

/** Somebody looks what friends have posted, as every day, and once reads on to the end. */
export async function feed(url: string, slowdown: number) {
  const stored = await signIn(url, BUSY.number)
  const phone = await Phone.open(url, slowdown, stored)
  const times: number[] = []
  for (let i = 0; i <= TIMES; i++) {
    await phone.page.goto('about:blank')
    times.push(await openFeed(phone.page))
    await phone.page.waitForTimeout(300)
  }
  await phone.close()

  const reader = await Phone.open(url, slowdown, stored, true)
  await openFeed(reader.page)
  const feedGapMs = await scrollThrough(reader.page, POSTS)
  const heapFeedMB = await reader.heap()
  await reader.close()
  // The first visit has left what the next ones show at once.
  return { feedMs: median(times.slice(1)), feedGapMs, heapFeedMB }
}

/** After a start, from the tap on the tab until the first posts are painted. */
async function openFeed(page: Page) {
  await startApp(page)
  await settled(page)
  return page.evaluate(async () => {
    const tab = [...document.querySelectorAll<HTMLElement>('.page:not([inert]) .tab')].find((one) =>
      one.textContent!.includes('动态'),
    )!
    const began = performance.now()
    tab.click()
    while (!document.querySelector('.page:not([inert]) article')) await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
    return performance.now() - began
  })
}
