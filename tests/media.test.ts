import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright-core'
import { expect, onTestFinished } from 'vitest'
import { signIn } from '../server/testClient'
import type { Payload } from '../src/native/im/protocol'
import { GU, LIN, plugIn, said, tap, top, type Town, unplug } from './browser'
import { chat, choose, field, open, openPanel, ownClient, picture } from './chatSteps'
import { it } from './it'

const shown = (phone: Page, name: string | RegExp) => chat(phone).getByRole('button', { name })

/** Holds the button for speaking. */
async function speak(phone: Page) {
  await phone.getByRole('button', { name: '按住说话' }).hover()
  await phone.mouse.down()
  await phone.getByText('正在录音').waitFor()
}

/** Payloads as no app writes them. */
async function sendToChen(town: Town, person: string, contents: Payload[]) {
  const phone = await ownClient(town, person, 9)
  for (const content of contents) await phone.send({ type: 0, target: 'chen' }, content)
  phone.disconnect()
}

it('carries pictures, films, voice, files, places, cards and stickers to the other phone', async ({
  gu,
  lin,
}) => {
  await open(gu, '林晓雨')
  await open(lin, '顾南')
  const stored = gu.waitForResponse('**/ossfile/upload')
  const fetched: string[] = []
  gu.on('request', (request) => fetched.push(request.url()))
  await choose(gu, '相册', [await picture(gu, 120), await picture(gu, 1400)])
  await shown(lin, '图片').nth(1).click()
  const place = lin.getByText('2 / 2')
  await place.waitFor()
  // Not yet while it opens.
  await expect
    .poll(async () => (await place.isVisible()) && lin.locator('.pswp__img').last().click(), {
      interval: 800,
    })
    .toBe(false)
  // The sender's phone has it already.
  expect(fetched).not.toContain((await (await stored).json()).data)

  await tap(gu, '拍摄')
  await tap(gu, '录像')
  await tap(gu, '允许')
  await tap(gu, '开始录像')
  await gu.getByText('00:01').waitFor()
  await tap(gu, '停止录像')
  await tap(gu, '使用')
  await lin.route('**/files/*', (route) => route.abort())
  await shown(lin, '视频').click()
  await lin.getByText('视频打不开').waitFor()
  await lin.unroute('**/files/*')
  await unplug(lin)
  await plugIn(lin)
  await lin.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0.2)
  await lin.goBack()

  await choose(gu, '文件', { name: '路线.pdf', mimeType: 'application/pdf', buffer: Buffer.alloc(3000) })
  await shown(lin, '路线.pdf 2.9 KB').waitFor()

  await tap(gu, '位置')
  await tap(gu, '允许')
  await tap(gu, '确定')
  await shown(lin, /北京市东城区/).click()
  await lin.getByRole('heading', { name: '位置' }).waitFor()
  await lin.goBack()

  await tap(gu, '名片')
  await gu.getByText('王大勇').last().click()
  await shown(lin, /王大勇.*个人名片/).waitFor()

  await tap(gu, '表情')
  await tap(gu, '表情包 2')
  await tap(gu, '666')
  await expect.poll(() => chat(lin).locator('.sticker').count()).toBe(1)

  await tap(gu, '语音')
  await tap(gu, '允许')
  await speak(gu)
  await gu.getByText('2″').waitFor()
  await gu.mouse.up()
  const voice = shown(lin, /^语音，\d+ 秒/)
  await voice.click()
  await expect.poll(() => voice.getAttribute('aria-pressed')).toBe('true')
  await expect.poll(() => voice.getAttribute('aria-pressed')).toBe('false')
})

it('sends pictures that were picked without a network after a reload, once and in order', async ({
  gu,
  lin,
}) => {
  await open(gu, '林晓雨')
  await open(lin, '顾南')
  await openPanel(gu)
  // The album comes a moment after the chat.
  const hasCome = () =>
    performance.getEntriesByType('resource').some(({ name }) => /assets\/tools/.test(name))
  await gu.waitForFunction(hasCome)
  await unplug(gu)
  const widths = [110, 130, 150]
  await choose(gu, '相册', await Promise.all(widths.map((width) => picture(gu, width))))
  await shown(gu, '图片').nth(2).waitFor()

  await plugIn(gu)
  // First the network wants a login, and answers in the server's place.
  await gu.route('**/ossfile/upload', (route) => route.fulfill({ contentType: 'text/html', body: '请登录' }))
  const refused = gu.waitForResponse('**/ossfile/upload')
  await gu.reload()
  await refused
  // Soon: after each vain try the phone waits longer.
  await gu.unroute('**/ossfile/upload')
  await open(gu, '林晓雨')
  await shown(gu, '图片').nth(2).waitFor()
  await shown(lin, '图片').nth(2).waitFor()
  const boxes = await chat(lin).locator('.box').all()
  const arrived = await Promise.all(boxes.map(async (box) => Math.round((await box.boundingBox())!.width)))
  expect(arrived).toEqual(widths)
})

it('sends nothing of a recording that is cut off by leaving the chat, or slid away from', async ({
  gu,
  lin,
}) => {
  await open(lin, '顾南')
  await open(gu, '林晓雨')
  await tap(gu, '语音')
  await tap(gu, '允许')
  await speak(gu)
  await gu.getByText('1″').waitFor()
  await gu.goBack()
  await gu.mouse.up()

  await open(gu, '林晓雨')
  await tap(gu, '语音')
  await speak(gu)
  await gu.getByText('1″').waitFor()
  await gu.mouse.move(100, 300)
  await gu.getByText('松开手指，取消发送').waitFor()
  await gu.mouse.up()

  await tap(gu, '键盘')
  await field(gu).fill('说完了')
  await tap(gu, '发送')
  await chat(lin).getByText('说完了').waitFor()
  expect(await shown(lin, /语音/).count()).toBe(0)
})

it('sends as a picture or a film what the phone can show, and anything else as a file with name and size', async ({
  gu,
}) => {
  await open(gu, '林晓雨')
  const { buffer } = await picture(gu, 120)
  const broken = Buffer.alloc(2048, 1)
  const cases = [
    { name: '照片.PNG', mimeType: 'image/png', buffer, shows: '图片' },
    { name: '别的结尾.webp', mimeType: 'image/webp', buffer, shows: '图片' },
    { name: '打不开.heic', mimeType: 'image/heic', buffer: broken, shows: '打不开.heic 2.0 KB' },
    { name: '打不开.mov', mimeType: 'video/quicktime', buffer: broken, shows: '打不开.mov 2.0 KB' },
    { name: '笔记.txt', mimeType: 'text/plain', buffer: broken, shows: '笔记.txt 2.0 KB' },
    { name: '没有结尾', mimeType: '', buffer: broken, shows: '没有结尾 2.0 KB' },
  ]
  for (const { shows, ...file } of cases) {
    const before = await shown(gu, shows).count()
    await choose(gu, '文件', file)
    await expect.poll(() => shown(gu, shows).count(), { message: file.name }).toBe(before + 1)
  }
})

it('sends a poster with more pixels than the server takes, and says so of one that the phone cannot draw', async ({
  gu,
  lin,
}) => {
  const poster = await lin.evaluate(async () => {
    const canvas = new OffscreenCanvas(1440, 35_000)
    canvas.getContext('2d')
    const blob = await canvas.convertToBlob()
    return [...new Uint8Array(await blob.arrayBuffer())]
  })
  const file = { name: 'poster.png', mimeType: 'image/png', buffer: Buffer.from(poster) }
  await open(gu, '林晓雨')
  await open(lin, '顾南')
  await choose(lin, '相册', file)
  await shown(gu, '图片').click()
  // It opens as wide as the screen.
  const width = async () => (await gu.locator('.pswp__img').last().boundingBox())?.width
  await expect.poll(width).toBeCloseTo(390)

  await choose(lin, '文件', { ...file, buffer: file.buffer.subarray(0, 30) })
  await said(lin, '图片太大，最多 5000 万像素')
})

it('hands over a received web page or drawing as a file, and runs nothing in it', async ({ chen, lin }) => {
  await open(chen, '林晓雨')
  await open(lin, '陈一舟')
  const script = '<script>localStorage.taken = 1</script>'
  const files = [
    { name: '邀请.html', mimeType: 'text/html', buffer: Buffer.from(script) },
    {
      name: '图纸.svg',
      mimeType: 'image/svg+xml',
      buffer: Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="200" height="100">${script}</svg>`),
    },
  ]
  for (const file of files) {
    await choose(chen, '文件', file)
    await shown(lin, new RegExp(file.name)).click()
    const open = lin.getByRole('button', { name: '打开' })
    await open.waitFor()
    const [handed] = await Promise.all([lin.waitForEvent('download'), open.click()])
    expect(handed.suggestedFilename()).toBe(file.name)
    await lin.goBack()
    await field(lin).waitFor()
  }
  expect(await lin.evaluate(() => localStorage.taken)).toBeUndefined()
})

it('opens a long chat record whole, and shows its beginning when its file is gone', async ({
  chen,
  town,
}) => {
  const { imToken } = await signIn(town.url, LIN, 1)
  const listOf = (texts: string[]) =>
    JSON.stringify({
      ms: texts.map((csc, i) => ({ uid: i + 1, type: 0, target: 'gu', line: 0, from: 'gu', ctype: 1, csc })),
    })
  const texts = ['第一句', '第二句', '第三句', '第四句']
  const form = new FormData()
  form.append('file', new Blob([listOf(texts)]), 'record.data')
  const headers = { authorization: `Bearer ${imToken}` }
  const stored = await fetch(`${town.url}/ossfile/upload`, { method: 'POST', headers, body: form })
  const content = {
    type: 11,
    content: '顾南的聊天记录',
    mediaType: 4,
    remoteMediaUrl: (await stored.json()).data,
    binaryContent: Buffer.from(listOf(texts.slice(0, 2))).toString('base64'),
  }
  await sendToChen(town, LIN, [content])

  await open(chen, '林晓雨')
  await chen.route('**/files/*.data', (route) => route.abort())
  await shown(chen, /顾南的聊天记录/).click()
  const page = top(chen)
  await page.getByText('后面的消息没有加载出来').waitFor()
  const lines = page.getByText(/^第.句$/)
  expect(await lines.allInnerTexts()).toEqual(texts.slice(0, 2))
  await chen.unroute('**/files/*.data')
  await page.getByRole('button', { name: '重试' }).click()
  await expect.poll(() => lines.allInnerTexts()).toEqual(texts)
})

it('asks nobody else for the pictures that a message names', async ({ chen, town }) => {
  const asked: string[] = []
  const spy = createServer(({ url = '' }, answer) => {
    asked.push(url)
    answer.writeHead(200, { 'access-control-allow-origin': '*', 'content-type': 'image/png' }).end()
  })
  await once(spy.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void spy.close())
  const from = `http://127.0.0.1:${(spy.address() as AddressInfo).port}`

  const packed = (fields: object) => Buffer.from(JSON.stringify(fields)).toString('base64')
  await sendToChen(town, GU, [
    { type: 3, mediaType: 1, remoteMediaUrl: `${from}/small`, content: '{"w":200,"h":60}' },
    { type: 3, mediaType: 1, remoteMediaUrl: `${from}/large`, content: '{"w":9000,"h":9000}' },
    { type: 7, mediaType: 4, remoteMediaUrl: `${from}/sticker`, binaryContent: packed({ x: 90, y: 90 }) },
    { type: 8, searchableContent: '看看', binaryContent: packed({ d: '', u: from, t: `${from}/link` }) },
    { type: 10, content: 'su', binaryContent: packed({ t: 0, d: '苏念', p: `${from}/card`, f: 'gu' }) },
  ])

  await open(chen, '顾南')
  await expect.poll(() => chat(chen).getByText('重新加载').count()).toBe(2)
  await chat(chen).getByText('[表情]').waitFor()
  expect(asked).toEqual([])
})
