import type { Page } from 'playwright-core'
import { openChat, settled, startApp } from './chat'
import { median } from './figures'
import { BUSY, GROUP } from './people'
import { Phone, signIn } from './phone'

const TIMES = 7

/** Starts the app anew on a signed-in phone, and opens a chat. */
export async function starts(url: string, slowdown: number) {
  const stored = await signIn(url, BUSY.number)
  const lists: number[] = []
  const chats: number[] = []
  let loaded = { jsKB: 0, cssKB: 0 }
  for (let i = 0; i < TIMES; i++) {
    const phone = await Phone.open(url, slowdown, stored)
    const began = Date.now()
    const listedAt = await startApp(phone.page)
    lists.push(Date.now() - began)
    loaded = await loadedBy(phone.page, listedAt)
    await settled(phone.page)
    chats.push(await openChat(phone.page, GROUP))
    await phone.close()
  }
  return { list200ms: median(lists), openChat1000ms: median(chats), ...loaded }
}

/** What the page had loaded by then, compressed as it came. */
function loadedBy(page: Page, time: number) {
  return page.evaluate((time) => {
    const row = document.querySelector('.conversation')!
    const rows = row.closest('.list')!.scrollHeight / row.clientHeight
    if (rows < 200) throw new Error(`${rows} conversations are listed instead of 200`)
    const loaded = { js: 0, css: 0 }
    const resources = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    for (const { name, responseEnd, encodedBodySize } of resources) {
      const kind = name.split('.').at(-1)!
      if (kind in loaded && responseEnd < time) loaded[kind as 'js' | 'css'] += encodedBodySize
    }
    return { jsKB: Math.round(loaded.js / 1000), cssKB: Math.round(loaded.css / 1000) }
  }, time)
}
