import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { ask, signIn as signInElsewhere } from '../../server/testClient'
import { median } from './figures'
import { BUSY, FRIEND } from './people'
import { Phone, signIn } from './phone'
import { scrollThrough } from './scrollThrough'

const TOPICS = 300
/** One alone would write faster than the server takes it. */
const WRITERS = ['13912340001', '13912340002', '13912340003', '13912340004']
const TIMES = 5
/** as phones upload them */
const SIZE = { w: 1920, h: 1440 }
const film = new URL('../../server/seed/files/clouds', import.meta.url)

/** Somebody reads a bar that is full of pictures and films, and opens topics there. */
export async function bars(url: string, slowdown: number) {
  const stored = await signIn(url, BUSY.number)
  const phone = await Phone.open(url, slowdown, stored)
  await phone.page.goto('/')
  const bar = await fill(url, await draw(phone.page))
  await openBar(phone.page, bar)
  const times: number[] = []
  for (let i = 0; i < TIMES; i++) times.push(await openTopic(phone.page, i))
  await phone.close()

  const reader = await Phone.open(url, slowdown, stored, true)
  await reader.page.goto('/')
  await openBar(reader.page, bar)
  const barGapMs = await scrollThrough(reader.page, TOPICS)
  await reader.close()
  return { openTopicMs: median(times), barGapMs }
}

async function openBar(page: Page, id: string) {
  await page.evaluate((bar) => void (location.hash = `#/pages/bar/BarHome?id=${bar}`), id)
  await page.locator('article').first().waitFor()
  await page.waitForTimeout(1000)
}

/** Photos with as much in them as those of a forest have, as base64. */
const draw = (page: Page) =>
  page.evaluate(async ({ w, h }) => {
    const photos: string[] = []
    for (let n = 0; n < 9; n++) {
      const canvas = new OffscreenCanvas(w, h)
      const pen = canvas.getContext('2d')!
      for (let i = 0; i < 20_000; i++) {
        pen.fillStyle = `hsl(${n * 40 + Math.random() * 60} ${30 + Math.random() * 40}% ${Math.random() * 70}%)`
        pen.fillRect(Math.random() * w, Math.random() * h, Math.random() * 50, Math.random() * 50)
      }
      const bytes = new Uint8Array(
        await (await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.82 })).arrayBuffer(),
      )
      let text = ''
      for (const byte of bytes) text += String.fromCharCode(byte)
      photos.push(btoa(text))
    }
    return photos
  }, SIZE)

async function fill(url: string, photos: string[]) {
  const { accessToken } = await signInElsewhere(url, FRIEND.number)
  const send = async (path: string, body: object | FormData) =>
    (await ask(url + path, body, accessToken)).data
  const upload = (data: Buffer, name: string, poster?: Buffer) => {
    const form = new FormData()
    form.append('file', new Blob([new Uint8Array(data)]), name)
    if (poster) form.append('poster', new Blob([new Uint8Array(poster)]), 'poster.jpg')
    return send('/ossfile/upload', form)
  }
  const pictures: string[] = []
  for (const photo of photos) {
    pictures.push(await upload(Buffer.from(photo, 'base64'), `photo-${SIZE.w}x${SIZE.h}.jpg`))
  }
  const [moving, first] = ['.webm', '.first.jpg'].map((ending) => readFileSync(new URL(film.href + ending)))
  const bar = await send('/bbs/info/create', { name: '满', categoryId: 1, avatar: pictures[0] })
  const writers: string[] = []
  for (const number of WRITERS) writers.push((await signInElsewhere(url, number)).accessToken)
  for (let i = 0; i < TOPICS; i++) {
    const isFilm = i % 5 === 4
    const media = isFilm
      ? [await upload(moving!, 'film-640x360.webm', first)]
      : Array.from({ length: [1, 3, 9, 2][i % 5]! }, (_, j) => pictures[(i + j) % 9]!)
    const topic = { title: `第 ${i} 条`, content: '山在那里。'.repeat(i % 30), bbsId: bar.id, url: media }
    await ask(`${url}/bbs/topic/publish`, topic, writers[i % writers.length])
  }
  return bar.id as string
}

/** From the tap until title and text are painted; then goes back. */
async function openTopic(page: Page, place: number) {
  const time = await page.evaluate(async (nth) => {
    const topic = document.querySelectorAll<HTMLElement>('.page:not([inert]) article')[nth]!
    const title = topic.querySelector('h2')!.textContent
    const began = performance.now()
    topic.click()
    while (document.querySelector('.page:not([inert]) .topic > article h2')?.textContent !== title) {
      await new Promise(requestAnimationFrame)
    }
    await new Promise(requestAnimationFrame)
    return performance.now() - began
  }, place)
  await page.waitForTimeout(400)
  await page.goBack()
  await page.waitForTimeout(400)
  return time
}
