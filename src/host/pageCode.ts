import type { Component } from 'vue'
import { logAt } from '@/base/log'
import type { Page } from './page'
import { readUrl } from './url'

/** Brings the code of the app's pages. */
export interface PageCode {
  load(route: string): Promise<Component>
  /** Takes up a newer version of the app, and comes back to the page on top. */
  startAgain(): void
  /** Whether it may do so for this page without being asked. */
  mayStartAgain(page: Page): Promise<boolean>
}

const PATIENCE = 10_000
let app: PageCode
const loaded = new Map<string, Component>()
const onWay = new Set<Promise<Component>>()

export const takeCodeFrom = (what: PageCode) => void (app = what)

/** Fetches a page's code, so that opening it shows it at once. */
export async function preparePage(url: string) {
  await load(readUrl(url).route)
}

/** Once nobody waits for the code of a page. */
export async function pagesArrived() {
  while (onWay.size) await Promise.allSettled(onWay)
}

export async function loadPage(page: Page) {
  page.view.failed = false
  page.view.component = loaded.get(page.route)
  if (page.view.component) return
  try {
    page.view.component = await load(page.route)
  } catch (error) {
    logAt('error', __AT__, `${page.route} 加载失败:`, error)
    // Where the file is there and can't be used, the browser remembers that a part of it was lost once.
    const [file] = /https?:\S+\.js/.exec(String(error)) ?? []
    if ((await serverAnswers(file)) && (await app.mayStartAgain(page))) app.startAgain()
    else page.view.failed = true
  }
}

export async function loadPageAgain(page: Page) {
  await loadPage(page)
  if (page.view.failed) await startAgain()
}

export const serverAnswers = (file = location.pathname) =>
  fetch(file, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(PATIENCE) }).then(
    ({ ok }) => ok,
    () => false,
  )

/**
 * Where the server answers and code still doesn't come, there is a newer version of the app, or the browser remembers
 * a script that was lost with the line. A reload helps with both.
 */
export async function startAgain() {
  if (await serverAnswers()) app.startAgain()
}

async function load(route: string) {
  const known = loaded.get(route)
  if (known) return known
  const coming = app.load(route)
  onWay.add(coming)
  try {
    const component = await coming
    loaded.set(route, component)
    return component
  } finally {
    onWay.delete(coming)
  }
}
