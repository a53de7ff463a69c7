import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { WebSocket } from 'ws'
import { signIn as signInElsewhere } from '../../server/testClient'
import { settled, startApp } from './chat'
import { median } from './figures'
import { BUSY, FRIEND } from './people'
import { Phone, signIn } from './phone'

const TIMES = 5
const PHOTOS = 200
/** 12 megapixels */
const SIZE = { w: 4000, h: 3000 }

/** Somebody sends photos of a phone's camera, and scrolls through a chat that is full of them. */
export async function photos(url: string, slowdown: number) {
  const folder = mkdtempSync(join(tmpdir(), 'photo-'))
  const phone = await Phone.open(url, slowdown, await signIn(url, BUSY.number))
  const { page } = phone
  try {
    const photo = join(folder, 'photo.jpg')
    const { large, small } = await draw(page)
    writeFileSync(photo, large, 'base64')
    await receive(url, Uint8Array.from(Buffer.from(large, 'base64')), small)

    await startApp(page)
    await settled(page)
    await page.getByText(FRIEND.name, { exact: true }).first().click()
    await page.locator('.box').last().waitFor()
    await page.waitForTimeout(1000)
    const photoGapMs = await scrollThrough(page)
    const heapPhotosMB = await phone.heap()
    await page.getByRole('button', { name: '回到最新消息' }).click()
    const own: number[] = []
    for (let i = 0; i < TIMES; i++) own.push(await sendOwn(page, photo))
    return { ownPhotoMs: median(own), photoGapMs, heapPhotosMB }
  } finally {
    await phone.close()
    rmSync(folder, { recursive: true })
  }
}

/** A photo with as much in it as one of a forest has, and its thumbnail, as base64. */
async function draw(page: Page) {
  return page.evaluate(async ({ w, h }) => {
    const canvas = new OffscreenCanvas(w, h)
    const pen = canvas.getContext('2d')!
    for (let i = 0; i < 60_000; i++) {
      pen.fillStyle = `hsl(${80 + Math.random() * 80} ${30 + Math.random() * 40}% ${Math.random() * 70}%)`
      pen.fillRect(Math.random() * w, Math.random() * h, Math.random() * 60, Math.random() * 60)
    }
    const little = new OffscreenCanvas(80, 60)
    little.getContext('2d')!.drawImage(canvas, 0, 0, 80, 60)
    const [large, small] = await Promise.all(
      [canvas, little].map(async (drawn) => {
        const blob = await drawn.convertToBlob({ type: 'image/jpeg', quality: 0.85 })
        const text = new FileReader()
        text.readAsDataURL(blob)
        await new Promise((done) => (text.onload = done))
        return (text.result as string).split(',')[1]!
      }),
    )
    return { large: large!, small: small! }
  }, SIZE)
}

/** A friend sends that many photos; each is fetched and decoded anew. */
async function receive(url: string, photo: Uint8Array<ArrayBuffer>, thumbnail: string) {
  const { imToken } = await signInElsewhere(url, FRIEND.number, 1)
  const form = new FormData()
  form.append('file', new Blob([photo]), 'photo.jpg')
  const headers = { authorization: `Bearer ${imToken}` }
  const answer = await fetch(`${url}/ossfile/upload`, { method: 'POST', headers, body: form })
  const { data: address } = (await answer.json()) as { data: string }

  const socket = new WebSocket(`${url.replace('http', 'ws')}/im`)
  await once(socket, 'open')
  socket.send(JSON.stringify({ t: 'hello', token: imToken, platform: 1, clientId: 'photos', since: 0 }))
  await once(socket, 'message')
  socket.send('{"t":"taken"}')
  const conversation = { type: 0, target: BUSY.id, line: 0 }
  let done = 0
  const all = new Promise<void>((end) =>
    socket.on('message', (text) => {
      const frame = JSON.parse(String(text))
      if (frame.t === 'part' || frame.t === 'state') socket.send('{"t":"taken"}')
      done += frame.done?.length ?? 0
      if (done === PHOTOS) end()
    }),
  )
  for (let i = 0; i < PHOTOS; i++) {
    const content = {
      type: 3,
      mediaType: 1,
      remoteMediaUrl: `${address}?${i}`,
      content: JSON.stringify(SIZE),
      binaryContent: thumbnail,
    }
    const key = 2 ** 52 + 10_000 + i
    socket.send(JSON.stringify({ t: 'do', key, op: 'sendMessage', args: [conversation, content, []] }))
  }
  await all
  socket.close()
}

/** The longest time without a frame on the way up past all photos, each of them some 200 pixels high. */
function scrollThrough(page: Page) {
  return page.evaluate(async (steps) => {
    const list = document.querySelector('[role=log]')!
    let last = performance.now()
    let longest = 0
    for (let i = 0; i < steps; i++) {
      list.scrollTop -= 100
      await new Promise(requestAnimationFrame)
      const now = performance.now()
      longest = Math.max(longest, now - last)
      last = now
    }
    return Math.round(longest)
  }, PHOTOS * 2)
}

/** From the choice until the photo is painted in one's own bubble. */
async function sendOwn(page: Page, photo: string) {
  if (!(await page.getByRole('button', { name: '相册' }).isVisible())) {
    await page.getByRole('button', { name: '更多功能' }).click()
  }
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '相册' }).click()
  await page.getByRole('button', { name: '从相册选择图片' }).click()
  const allow = page.getByRole('button', { name: '允许' })
  await Promise.race([chooser, allow.click().catch(() => {})])
  const painted = page.evaluate(async () => {
    const own = document.getElementsByClassName('own')
    const before = own[own.length - 1]
    for (;;) {
      await new Promise(requestAnimationFrame)
      const newest = own[own.length - 1]!
      const picture = newest !== before && newest.querySelector<HTMLImageElement>('.box img')
      if (!picture) continue
      await picture.decode()
      await new Promise(requestAnimationFrame)
      return performance.timeOrigin + performance.now()
    }
  })
  const began = Date.now()
  await (await chooser).setFiles(photo)
  const time = (await painted) - began
  await page.waitForTimeout(500)
  return time
}
