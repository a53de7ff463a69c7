import {
  type Browser,
  type BrowserContextOptions,
  type CDPSession,
  chromium,
  type Page,
} from 'playwright-core'
import { findChromium } from '../chromium'

/** All that a phone keeps over a reload. */
export type Stored = BrowserContextOptions['storageState']

/** A phone in a browser of its own, which has nothing of the app in its cache. */
export class Phone {
  private constructor(
    private browser: Browser,
    readonly page: Page,
    private devtools: CDPSession,
  ) {}

  /** `hurries`: draws the next frame as soon as one is done, so that a long way down takes no longer than its work. */
  static async open(url: string, slowdown: number, storageState?: Stored, hurries = false) {
    const found = findChromium()
    const args = [...found.args, '--disable-background-timer-throttling', '--disable-renderer-backgrounding']
    if (hurries) args.push('--disable-frame-rate-limit', '--disable-gpu-vsync')
    const browser = await chromium.launch({ ...found, args })
    const context = await browser.newContext({
      baseURL: url,
      storageState,
      viewport: { width: 390, height: 844 },
      deviceScaleFactor: 2,
      isMobile: true,
      hasTouch: true,
      locale: 'zh-CN',
    })
    const page = await context.newPage()
    const devtools = await context.newCDPSession(page)
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
    return new Phone(browser, page, devtools)
  }

  async limitLine({ latency, kBPerSecond }: { latency: number; kBPerSecond: number }) {
    const [downloadThroughput, uploadThroughput] = [kBPerSecond * 1000, kBPerSecond * 1000]
    await this.devtools.send('Network.enable')
    await this.devtools.send('Network.emulateNetworkConditions', {
      offline: false,
      latency,
      downloadThroughput,
      uploadThroughput,
    })
  }

  /** Script memory in MB, after a collection. */
  async heap() {
    await this.devtools.send('HeapProfiler.enable')
    await this.devtools.send('HeapProfiler.collectGarbage')
    const { usedSize } = await this.devtools.send('Runtime.getHeapUsage')
    return Number((usedSize / 1e6).toFixed(1))
  }

  close() {
    return this.browser.close()
  }
}

const signedIn = new Map<string, Promise<Stored>>()

/**
 * What a phone has stored when somebody has signed in and the list has been there for a while. Each signs in once: a
 * second sign-in would end the first, and codes can't be asked for that often.
 */
export function signIn(url: string, number: string): Promise<Stored> {
  const known = signedIn.get(number) ?? signInBySms(url, number)
  signedIn.set(number, known)
  return known
}

async function signInBySms(url: string, number: string): Promise<Stored> {
  const phone = await Phone.open(url, 1)
  const { page } = phone
  await page.goto('/')
  await page.locator('input[type=tel]').fill(number)
  await page.getByRole('checkbox').click()
  await page.getByText('获取验证码').click()
  await page.locator('.notice').click()
  await page.getByText('允许', { exact: true }).click()
  await page.locator('.conversation').first().waitFor()
  await page.waitForTimeout(1500)
  const stored = await page.context().storageState({ indexedDB: true })
  await phone.close()
  return stored
}
