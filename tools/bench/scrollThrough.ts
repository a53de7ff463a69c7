import type { Page } from 'playwright-core'

/** The longest time without a frame on the way down, past so many posts. */
export const scrollThrough = (page: Page, posts: number) =>
  page.evaluate(async (all) => {
    const first = document.querySelector('.page:not([inert]) article')!
    const list = first.closest('.scroller')!
    let last = performance.now()
    let longest = 0
    while (
      list.querySelectorAll('article').length < all ||
      list.scrollTop + list.clientHeight < list.scrollHeight - 2
    ) {
      list.scrollTop += 100
      await new Promise(requestAnimationFrame)
      const now = performance.now()
      longest = Math.max(longest, now - last)
      last = now
    }
    return Math.round(longest)
  }, posts)
