import type { Page } from 'playwright-core'

/** In the page: whether one of the last bubbles has the text and is in view. */
declare global {
  var isShown: (text: string) => boolean
  var pressedAt: number
}

/** Answers when the list showed, by the page's clock. */
export async function startApp(page: Page) {
  await page.addInitScript(() => {
    globalThis.isShown = (text) => {
      const bubble = [...document.querySelectorAll('.bubble')]
        .slice(-3)
        .find((one) => one.textContent!.includes(text))
      const bar = document.querySelector('textarea')
      return !!bubble && !!bar && bubble.getBoundingClientRect().bottom < bar.getBoundingClientRect().top
    }
    addEventListener(
      'keydown',
      () => (globalThis.pressedAt = performance.timeOrigin + performance.now()),
      true,
    )
  })
  await page.goto('/', { waitUntil: 'commit' })
  const listed = await page.waitForFunction(
    () => document.querySelector('.conversation') && performance.now(),
    null,
    { polling: 'raf' },
  )
  return (await listed.jsonValue())!
}

/** What the app fetches after its first list is there. */
export const settled = (page: Page) => page.waitForLoadState('networkidle')

/** Taps on a conversation; answers how long it takes until its newest message is painted. */
export function openChat(page: Page, name: string) {
  return page.evaluate(async (name) => {
    const row = [...document.querySelectorAll<HTMLElement>('.conversation')].find(
      (one) => one.querySelector('.title')!.textContent === name,
    )!
    const newest = row.querySelector('.text')!.textContent!.split(': ').at(-1)!
    const began = performance.now()
    row.click()
    while (!isShown(newest)) await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
    return performance.now() - began
  }, name)
}

const PATIENCE = 60_000

/** When a text shows among the newest messages, and the longest time without a frame until then. */
export function shows(page: Page, text: string) {
  return page.evaluate(
    async ({ text, PATIENCE }) => {
      const began = performance.now()
      let last = began
      let longestGap = 0
      while (!isShown(text)) {
        await new Promise(requestAnimationFrame)
        const now = performance.now()
        longestGap = Math.max(longestGap, now - last)
        last = now
        if (now - began > PATIENCE) throw new Error(`"${text}" did not show`)
      }
      return { at: performance.timeOrigin + performance.now(), longestGap }
    },
    { text, PATIENCE },
  )
}

/** Scrolls up until the chat's first message shows. */
export function scrollBack(page: Page) {
  return page.evaluate(async () => {
    const list = document.querySelector('[role=log]')!
    for (let still = 0; still < 60; still++) {
      if (list.scrollTop > 0) still = 0
      list.scrollTop -= 3000
      await new Promise(requestAnimationFrame)
    }
  })
}
