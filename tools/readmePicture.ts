/**
 * Makes the picture at the top of README.md anew: `npx tsx tools/readmePicture.ts`. The machine needs a font with
 * Chinese letters. Look at the result before you commit it.
 */
import { writeFileSync } from 'node:fs'
import { LIN, openBrowser, openTown, top } from '../tests/browser'
import { open, shows, write } from '../tests/chatSteps'
import { buildToLook } from './build'

const FILE = 'docs/phones.webp'
const WIDTH = 1200
/** Three phones with their frames, 410 px wide each, fit into it, and are sharp in the window's corner. */
const ZOOM = 0.9
const IN_CORNER = '.desk { place-items: start !important; place-content: start !important }'

const browser = await openBrowser()
const town = await openTown({ browser, appDir: buildToLook(), size: { width: 900, height: 822 }, zoom: ZOOM })
// By the server's clock it is the evening on which people have last talked.
const { now } = Date
const since = now() - new Date().setHours(-2, 24)
Date.now = () => now() - since

const phone = await town.phoneOf(LIN)

async function shoot(page: string, prepare?: () => Promise<void>) {
  await phone.goto('about:blank')
  await phone.goto(`${town.url}/?phone=a#/pages/${page}`)
  await prepare?.()
  await phone.waitForLoadState('networkidle')
  await phone.waitForFunction(isDrawn)
  return phone.locator('.phone-screen').screenshot({ animations: 'disabled', style: IN_CORNER })
}

/** Runs in the phone: all pictures in sight are there. */
const isDrawn = () =>
  [...document.images].every(
    (one) => one.complete || !one.checkVisibility() || one.getBoundingClientRect().bottom > innerHeight,
  )

async function talk() {
  await open(phone, '周末徒步小队')
  await write(phone, '闹钟定了三个')
  await shows(phone, '闹钟定了三个')
}

const showFirstPost = () =>
  top(phone)
    .locator('article footer')
    .first()
    .evaluate((end) => end.scrollIntoView(false))

try {
  // Else a word about them takes the room of the hills.
  await shoot('moments/MomentNotices')
  const shots = [
    await shoot('chat/index'),
    await shoot('chat/index', talk),
    await shoot('moments/Moments', showFirstPost),
  ]
  const picture = await browser.newPage({ viewport: { width: WIDTH, height: 711 } })
  await picture.setContent(`<style>
    body { display: flex; justify-content: space-between; margin: 0 }
    img { border-radius: ${56 * ZOOM}px }
  </style>${shots.map((shot) => `<img src="data:image/png;base64,${shot.toString('base64')}">`).join('')}`)
  const devTools = await picture.context().newCDPSession(picture)
  await devTools.send('Emulation.setDefaultBackgroundColorOverride', { color: { r: 0, g: 0, b: 0, a: 0 } })
  const { data } = await devTools.send('Page.captureScreenshot', { format: 'webp', quality: 95 })
  writeFileSync(FILE, data, 'base64')
} finally {
  await town.close()
  await browser.close()
}
