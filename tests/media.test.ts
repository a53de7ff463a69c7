import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { chat, choose, field, open, picture, press } from './chatSteps'
import { it } from './it'

const shown = (phone: Page, name: string | RegExp) => chat(phone).getByRole('button', { name })

/** Holds the button for speaking. */
async function speak(phone: Page) {
  await phone.getByRole('button', { name: '按住说话' }).hover()
  await phone.mouse.down()
  await phone.getByText('正在录音').waitFor()
}

it('carries pictures, films, voice, files, places, cards and stickers to the other phone', async ({
  chen,
  lin,
}) => {
  await open(chen, '林晓雨')
  await open(lin, '陈一舟')
  await choose(chen, '相册', [await picture(chen, 120), await picture(chen, 140)])
  await shown(lin, '图片').nth(1).click()
  await lin.getByText('2 / 2').waitFor()
  await lin.goBack()

  await press(chen, '拍摄')
  await press(chen, '录像')
  await press(chen, '允许')
  await press(chen, '开始录像')
  await chen.getByText('00:01').waitFor()
  await press(chen, '停止录像')
  await press(chen, '使用')
  await shown(lin, '视频').click()
  await lin.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0.2)
  await lin.goBack()

  await choose(chen, '文件', { name: '路线.pdf', mimeType: 'application/pdf', buffer: Buffer.alloc(3000) })
  await shown(lin, '路线.pdf 2.9 KB').waitFor()

  await press(chen, '位置')
  await press(chen, '允许')
  await press(chen, '确定')
  await shown(lin, /北京市东城区/).click()
  await lin.getByRole('heading', { name: '位置' }).waitFor()
  await lin.goBack()

  await press(chen, '名片')
  await chen.getByText('顾南').last().click()
  await shown(lin, /顾南.*个人名片/).waitFor()

  await press(chen, '表情')
  await press(chen, '表情包 2')
  await press(chen, '666')
  await expect.poll(() => chat(lin).locator('.sticker').count()).toBe(1)

  await press(chen, '语音')
  await press(chen, '允许')
  await speak(chen)
  await chen.getByText('2″').waitFor()
  await chen.mouse.up()
  const voice = shown(lin, '语音，2 秒')
  await voice.click()
  await expect.poll(() => voice.getAttribute('aria-pressed')).toBe('true')
  await expect.poll(() => voice.getAttribute('aria-pressed'), { timeout: 5000 }).toBe('false')
})

it('sends pictures that were picked without a network after a reload, once and in order', async ({
  chen,
  lin,
}) => {
  await open(chen, '林晓雨')
  await open(lin, '陈一舟')
  await press(chen, '更多功能')
  await chen.context().setOffline(true)
  const widths = [110, 130, 150]
  await choose(chen, '相册', await Promise.all(widths.map((width) => picture(chen, width))))
  await shown(chen, '图片').nth(2).waitFor()

  await chen.context().setOffline(false)
  await chen.route('**/ossfile/upload', (route) => route.abort())
  await chen.reload()
  await open(chen, '林晓雨')
  await shown(chen, '图片').nth(2).waitFor()
  await chen.unroute('**/ossfile/upload')
  await shown(lin, '图片').nth(2).waitFor()
  const boxes = await chat(lin).locator('.box').all()
  const arrived = await Promise.all(boxes.map(async (box) => Math.round((await box.boundingBox())!.width)))
  expect(arrived).toEqual(widths)
})

it('sends nothing of a recording that is cut off by leaving the chat, or slid away from', async ({
  chen,
  lin,
}) => {
  await open(lin, '陈一舟')
  await open(chen, '林晓雨')
  await press(chen, '语音')
  await press(chen, '允许')
  await speak(chen)
  await chen.getByText('1″').waitFor()
  await chen.goBack()
  await chen.mouse.up()

  await open(chen, '林晓雨')
  await press(chen, '语音')
  await speak(chen)
  await chen.getByText('1″').waitFor()
  await chen.mouse.move(100, 300)
  await chen.getByText('松开手指，取消发送').waitFor()
  await chen.mouse.up()

  await press(chen, '键盘')
  await field(chen).fill('说完了')
  await press(chen, '发送')
  await chat(lin).getByText('说完了').waitFor()
  expect(await shown(lin, /语音/).count()).toBe(0)
})

it('sends as a picture or a film what the phone can show, and anything else as a file with name and size', async ({
  chen,
}) => {
  await open(chen, '林晓雨')
  const { buffer } = await picture(chen, 120)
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
    const before = await shown(chen, shows).count()
    await choose(chen, '文件', file)
    await expect.poll(() => shown(chen, shows).count(), { message: file.name }).toBe(before + 1)
  }
})
