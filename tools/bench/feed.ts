import type { Page } from 'playwright-core'
import { startApp } from './chat'
import { median } from './figures'
import { BUSY } from './people'
import { Phone, signIn } from './phone'
import { scrollThrough } from './scrollThrough'

const POSTS = 300
const TIMES = 5

/** Somebody looks what friends have posted, as every day, and once reads on to the end. */
export async function feed(url: string, slowdown: number) {
  const phone = await Phone.open(url, slowdown, await signIn(url, BUSY.number))
  const { page } = phone
  try {
    const times: number[] = []
    for (let i = 0; i <= TIMES; i++) {
      await page.goto('about:blank')
      await startApp(page)
      await page.waitForTimeout(1500)
      times.push(await openFeed(page))
      await page.waitForTimeout(1000)
    }
    const feedGapMs = await scrollThrough(page, POSTS)
    // The first visit has left what the next ones show at once.
    return { feedMs: median(times.slice(1)), feedGapMs, heapFeedMB: await phone.heap() }
  } finally {
    await phone.close()
  }
}

/** From the tap on the tab until the first posts are painted. */
const openFeed = (page: Page) =>
  page.evaluate(async () => {
    const tab = [...document.querySelectorAll<HTMLElement>('.page:not([inert]) .tab')].find((one) =>
      one.textContent!.includes('动态'),
    )!
    const began = performance.now()
    tab.click()
    while (!document.querySelector('.page:not([inert]) article')) await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
    return performance.now() - began
  })
