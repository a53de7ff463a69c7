import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { type Browser, type BrowserContext, chromium, type Locator, type Page } from 'playwright-core'
import { expect } from 'vitest'
import { startServer } from '../server/app'
import type { SceneName } from '../server/seed'
import { signIn } from '../server/testClient'
import { findChromium } from '../tools/chromium'
import { PATIENCE } from './limits'

// People of the scene "friends", by their numbers.
export const LIN = '13800000001'
export const CHEN = '13800000002'
export const ZHOU = '13800000003'
export const SU = '13800000004'
export const GU = '13800000005'
export const YE = '13800000006'
export const WANG = '13800000007'
export const MIA = '13800000008'

/** The page on top, not one that is covered or still sliding away. */
export const top = (phone: Page) => phone.locator('section.page:not([inert])')

/** The last of the buttons in sight that are called so. */
export const tap = (phone: Page, name: string | RegExp) =>
  phone
    .getByRole('button', { name, exact: true })
    .and(phone.locator(':not([inert] *)'))
    .filter({ visible: true })
    .last()
    .click()

export const at = (phone: Page, route: string) => phone.waitForURL((url) => url.hash === `#/pages/${route}`)

/** Opens a page by its address. Windows in the background draw too seldom for a test to go on. */
export async function go(phone: Page, address: string) {
  await phone.bringToFront()
  await phone.evaluate((to) => void (location.hash = `#/pages/${to}`), address)
}

/** The network goes, and with it the phone's lines, which a browser would only hold up. */
export async function unplug(phone: Page) {
  await phone.context().setOffline(true)
  await phone.evaluate(() => {
    for (const line of lines.splice(0)) line.dispatchEvent(new CloseEvent('close'))
  })
}

export const plugIn = (phone: Page) => phone.context().setOffline(false)

/** Starts the phone anew with an IM line that can be cut, and stays so until it is mended. */
export async function cuttableLine(phone: Page) {
  let isDown = false
  let end = () => {}
  await phone.routeWebSocket(/\/im$/, (line) => {
    if (isDown) return line.close()
    const server = line.connectToServer()
    end = () => [line, server].forEach((side) => side.close())
  })
  await phone.reload()
  return {
    cut() {
      isDown = true
      end()
    },
    mend: () => void (isDown = false),
  }
}

/** What the phone asks there arrives, and the answer gets lost. */
export const loseAnswers = (phone: Page, url: string) =>
  phone.route(url, async (route) => {
    await route.fetch()
    await route.abort()
  })

/** The phone has said it, maybe for a moment only. What it had said before counts no more. */
export const said = (phone: Page, words: string | RegExp) =>
  phone.waitForFunction(
    (what) => {
      const place = sayings.findIndex((saying) => saying.search(what) >= 0)
      return place >= 0 && sayings.splice(0, place + 1)
    },
    words,
    { polling: 100 },
  )

/** Where something lies once it has come to rest. */
export async function restingPlace(one: Locator) {
  const place = () => one.boundingBox().then((box) => JSON.stringify(box))
  let last: string
  await expect
    .poll(async () => [last, (last = await place())], { interval: 300 })
    .toSatisfy(([before, now]) => before === now)
  return JSON.parse(last!) as { x: number; y: number; width: number; height: number }
}

/** These words stand on the screen, between the bars at its edges. */
export const seen = (phone: Page, words: string) =>
  expect
    .poll(async () => (await top(phone).getByText(words).first().boundingBox())?.y)
    .toSatisfy((y) => y > 90 && y < phone.viewportSize()!.height - 80)

export const fileName = (title: string) => title.replace(/[^\p{L}\p{N}]+/gu, '-')

interface TownOptions {
  scene?: SceneName
  /** where the built app lies */
  appDir?: string
  /** serves the app from its sources */
  dev?: boolean
  /** of the phones */
  size?: { width: number; height: number }
  zoom?: number
  /** one that others use too */
  browser?: Browser
  /** a folder with data to begin with, which stays as it is */
  data?: string
}

export type Town = Awaited<ReturnType<typeof openTown>>

export const openBrowser = () => chromium.launch(findChromium())

/** A server with data of its own, and a browser whose windows are phones. */
export async function openTown(options: TownOptions = {}) {
  const { scene, appDir, dev, size, zoom, browser: shared, data } = options
  const dataDir = mkdtempSync(join(tmpdir(), 'tessaly-'))
  if (data) cpSync(data, dataDir, { recursive: true })
  const [server, browser] = await Promise.all([
    startServer({ port: 0, dataDir, scene, appDir, dev }),
    shared ?? openBrowser(),
  ])
  // Windows of their own: a tab behind another one draws nothing.
  const contexts = new Map<string, Promise<BrowserContext>>()
  /** what the app failed to handle */
  const faults: string[] = []
  const look = {
    viewport: size ?? { width: 390, height: 844 },
    deviceScaleFactor: zoom,
    locale: 'zh-CN',
    // Without a network, only those who may use them find each other for a call.
    permissions: ['microphone', 'camera', 'clipboard-read', 'clipboard-write'],
  }
  const contextOf = (id: string) => {
    if (!contexts.has(id)) contexts.set(id, newContext())
    return contexts.get(id)!
  }
  async function newContext() {
    const context = await browser.newContext(look)
    context.setDefaultTimeout(PATIENCE)
    await context.addInitScript(keepLines)
    await context.addInitScript(keepSayings)
    context.on('weberror', (fault) => faults.push(`${fault.page()?.url()}: ${fault.error().message}`))
    return context
  }

  return {
    url: server.url,
    faults,

    /** A new window: phone "a" unless another is named, at an address such as "#/pages/chat/index". */
    async phone(id = 'a', address = ''): Promise<Page> {
      const page = await (await contextOf(id)).newPage()
      await page.goto(`${server.url}/?phone=${id}${address}`)
      return page
    },

    /** A phone on which the person has already signed in. Somebody's second one has another `platform`. */
    async phoneOf(person: string, id = 'a', address = '', platform?: number): Promise<Page> {
      const page = await (await contextOf(id)).newPage()
      await signInOn(person, page, server.url, id, platform)
      await page.goto(`${server.url}/?phone=${id}${address}`)
      return page
    },

    /** What all phones show now, in files; answers where they lie. */
    async pictures(title: string) {
      const pages = (await Promise.all(contexts.values())).flatMap((context) => context.pages())
      const paths = pages.map((_, i) => resolve(`data/pictures/${fileName(`${title} ${i + 1}`)}.png`))
      await Promise.all(pages.map((page, i) => page.screenshot({ path: paths[i] })))
      return paths.join('\n')
    },

    async close() {
      if (shared) for (const context of contexts.values()) await (await context).close()
      else await browser.close()
      await server.close()
      rmSync(dataDir, { recursive: true, force: true })
    },
  }
}

/** Has somebody signed in on the phone that the page is to open. */
export async function signInOn(person: string, page: Page, url: string, phone = 'a', platform?: number) {
  const { userId, accessToken, imToken } = await signIn(url, person, platform)
  // From the server, but not the app, which would take the phone.
  await page.goto(`${url}/phone/people`)
  await page.evaluate(keep, { phone, identity: { userId, token: accessToken, im_token: imToken } })
  await page.goto('about:blank')
}

/** Runs in the window: the phone has the identity, and has asked about notifications. */
function keep({ phone, identity }: { phone: string; identity: Record<string, string> }) {
  localStorage[`phone:${phone}`] = JSON.stringify({ permissions: { POST_NOTIFICATIONS: 'granted' } })
  return new Promise<void>((done, fail) => {
    const opening = indexedDB.open(`phone-${phone}`, 1)
    opening.onerror = fail
    opening.onupgradeneeded = () => {
      for (const name of ['values', 'files']) opening.result.createObjectStore(name)
    }
    opening.onsuccess = () => {
      const writing = opening.result.transaction('values', 'readwrite')
      for (const [key, value] of Object.entries(identity)) writing.objectStore('values').put(value, key)
      writing.oncomplete = () => done()
      writing.onerror = fail
    }
  })
}

declare global {
  /** the sockets that a window has opened */
  var lines: WebSocket[]
  /** what the phone has said, until a test asks about it */
  var sayings: string[]
}

/** Runs in each window, before the app. */
function keepLines() {
  globalThis.lines = []
  globalThis.WebSocket = class extends WebSocket {
    constructor(...where: ConstructorParameters<typeof WebSocket>) {
      super(...where)
      lines.push(this)
    }
  }
}

/** Runs in each window, before the app. */
function keepSayings() {
  globalThis.sayings = []
  new MutationObserver((changes) => {
    for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
      if (!(node instanceof Element)) continue
      const said = node.matches('[role=status]') ? [node] : node.querySelectorAll('[role=status]')
      for (const { textContent } of said) sayings.push(textContent)
    }
  }).observe(document, { childList: true, subtree: true })
}
