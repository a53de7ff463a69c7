import { type Component, shallowReactive } from 'vue'
import { logAt } from '@/base/log'
import { appVisible, onAppHide, onAppShow } from './appLife'
import { createChannel, type EventChannel, type PageListeners } from './channel'
import { followHistory, leaveApp, showInHistory } from './history'
import { Page, type Route } from './page'
import { takeCodeFrom } from './pageCode'
import { type Query, readUrl } from './url'
import { dismissQuestion, turnTo } from './dialogs'

export interface Tab {
  pagePath: string
  text: string
  iconPath: string
  selectedIconPath: string
}

/** What the app tells the phone of its pages. */
export interface AppPages {
  load: (route: string) => Promise<Component>
  routes: Route[]
  tabs: Tab[]
  /** Why an address must not be opened; an empty text lets it pass. */
  guard(url: string): string
  typed(address: string): void
}

/** What is moving right now; covered pages show as long. */
type Motion = 'push' | 'pop' | 'still'

export const shell = shallowReactive({
  tabs: [] as (Tab & { badge: string })[],
  /** bottom to top */
  stack: [] as Page[],
  /** the stack, and the tab pages that wait beside it */
  alive: [] as Page[],
  /** the page that is sliding away, already unloaded */
  leaving: undefined as Page | undefined,
  motion: 'still' as Motion,
})

const SLIDE = 300
let app: AppPages
let routes = new Map<string, Route>()
let landing: ReturnType<typeof setTimeout> | undefined

export function startPages(what: AppPages) {
  app = what
  takeCodeFrom(what.load)
  routes = new Map(what.routes.map((route) => [route.path, route]))
  shell.tabs = what.tabs.map((tab) => ({ ...tab, badge: '' }))
  followHistory({ back: userBack, typed: what.typed })
  onAppShow(() => topPage()?.show())
  onAppHide(() => topPage()?.hide())
  addEventListener('beforeunload', (event) => {
    if (shell.stack.some(({ isUnsaved }) => isUnsaved)) event.preventDefault()
  })
}

export const topPage = (): Page | undefined => shell.stack.at(-1)

interface OpenPage {
  readonly route: string
  readonly query: Query
  /** what the page lets the one above it do */
  readonly offers: Partial<PageOffers>
  readonly isUnsaved: boolean
}

/** Bottom to top. */
export const pageStack = (): readonly OpenPage[] => shell.stack

interface Opening {
  /** what its opener hears of it */
  events?: PageListeners
  /** open pages that nobody needs any more when this one is there */
  instead?: readonly OpenPage[]
}

/** Opens a page on top. What comes back leads to it, once it is open. */
export function openPage(url: string, { events, instead = [] }: Opening = {}): Promise<EventChannel> {
  return navigate(url, async (route, query) => {
    if (route.tab !== undefined) throw { errMsg: `${route.path} 是标签页，请用 switchTab` }
    const page = new Page(route, query, createChannel(events))
    const stays = (other: OpenPage) => !instead.includes(other)
    const motion = stays(topPage()!) ? 'push' : 'still'
    change([...shell.stack.filter(stays), page], motion, (other) => isTab(other) && stays(other))
    await page.ready
    return page.channel
  })
}

/** Puts a page in the place of the top one. */
export const redirectTo = (url: string) => openPage(url, { instead: [topPage()!] })

/** Closes everything and opens one page. */
export function reLaunch(url: string): Promise<void> {
  return navigate(url, (route, query) => {
    const page = new Page(route, query, createChannel())
    change([page], 'still', () => false)
    return page.ready
  })
}

/**
 * Goes to one of the tabs, which stay alive; the pages above are closed. What holds unsaved words lies on top of the tab
 * then.
 */
export function switchTab(url: string): Promise<void> {
  return navigate(url, (route) => {
    if (route.tab === undefined) throw { errMsg: `${route.path} 不是标签页` }
    const page = shell.alive.find((open) => open.look === route) ?? new Page(route, {}, createChannel())
    change([page, ...shell.stack.filter((other) => other !== page && other.isUnsaved)], 'still')
    return page.ready
  })
}

/** Opens any page the way it can be opened. */
export function visitPage(url: string): Promise<unknown> {
  return routes.get(readUrl(url).route)?.tab === undefined ? openPage(url) : switchTab(url)
}

export const allRoutes = () => app.routes

/** Closes the top pages; the lowest stays, and the way ends at a page below the top that holds unsaved words. */
export function goBack(delta = 1) {
  const { length } = shell.stack
  const unsaved = shell.stack.slice(0, -1).findLastIndex(({ isUnsaved }) => isUnsaved)
  const left = Math.max(1, unsaved + 1, length - delta)
  if (left < length) change(shell.stack.slice(0, left), 'pop')
}

/** Closes a page whose work is done, wherever it lies. Those above it stay. */
export function closePage(page: Page) {
  if (page === topPage()) goBack()
  else if (shell.stack.includes(page))
    change(
      shell.stack.filter((other) => other !== page),
      'still',
    )
}

/** The phone's own back: it ends what is open on the page first, if the page says so. */
export function userBack(steps = 1) {
  if (dismissQuestion() || topPage()?.handlesBack()) showWhere()
  else if (shell.stack.length > 1) goBack(steps)
  else leaveApp()
}

export function setTabBadge(index: number, text: string) {
  shell.tabs = shell.tabs.map((tab, i) => (i === index ? { ...tab, badge: text } : tab))
}

export function pageMounted(page: Page) {
  page.mounted = true
  page.settle.opened()
  if (page === topPage() && appVisible()) page.show()
  page.isOld = true
}

/** A caller that doesn't wait for the answer needn't catch a refusal. */
function navigate<T>(url: string, go: (route: Route, query: Query) => Promise<T>): Promise<T> {
  const going = (async () => {
    const refusal = app.guard(url)
    if (refusal) throw { errMsg: refusal }
    const { route, query } = readUrl(url, topPage()?.route)
    const known = routes.get(route)
    if (!known) throw { errMsg: `没有页面 ${route}` }
    return go(known, query)
  })()
  going.catch((error) => logAt('warn', __AT__, '页面没有打开:', error.errMsg ?? error))
  return going
}

const isTab = ({ look }: Page) => look.tab !== undefined

function change(stack: Page[], motion: Motion, staysAside = isTab) {
  const before = topPage()
  const alive = [...new Set([...shell.alive.filter(staysAside), ...stack])]
  const closed = shell.alive.filter((page) => !alive.includes(page))
  if (before !== stack.at(-1)) before?.hide()
  shell.stack = stack
  shell.alive = alive
  turnTo(stack.at(-1)!, closed)
  slide(motion, before)
  for (const page of closed) {
    page.run('unload')
    page.settle.closed()
  }
  if (appVisible()) topPage()?.show()
  showWhere()
}

function slide(motion: Motion, before?: Page) {
  clearTimeout(landing)
  shell.motion = motion
  shell.leaving = motion === 'pop' ? before : undefined
  if (motion !== 'still') landing = setTimeout(() => slide('still'), SLIDE)
}

function showWhere() {
  showInHistory(topPage()!.route, shell.stack.length)
}
