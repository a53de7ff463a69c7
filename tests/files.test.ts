import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { CompositeMessageContent, Conversation, Long, Message, TextMessageContent } from '@/cvk'
import { ask, signIn } from '../server/testClient'
import { MIA, top, YE } from './browser'
import { chat, choose, open, ownClient, press } from './chatSteps'
import { it } from './it'

const file = (name: string, content: string) => ({
  name,
  mimeType: 'application/octet-stream',
  buffer: Buffer.from(content),
})

const openFile = (phone: Page, name: string) =>
  chat(phone)
    .getByRole('button', { name: new RegExp(name) })
    .click()

it('downloads a file with a pause, opens it, and has it at hand the next time', async ({ gu, lin }) => {
  await open(gu, '林晓雨')
  await open(lin, '顾南')
  await choose(gu, '文件', file('装备.txt', '防滑的鞋\n'.repeat(60_000)))
  await chat(lin).getByText('装备.txt').waitFor()
  const line = await lin.context().newCDPSession(lin)
  const speed = (downloadThroughput: number) =>
    line.send('Network.emulateNetworkConditions', {
      offline: false,
      latency: 0,
      uploadThroughput: -1,
      downloadThroughput,
    })
  await speed(200_000)
  await openFile(lin, '装备.txt')
  await lin.getByText('正在接收文件').waitFor()
  await press(lin, '暂停下载')
  await lin.getByText('下载已暂停').waitFor()
  await speed(-1)
  await press(lin, '继续下载')
  await press(lin, '打开')
  await lin.getByText('防滑的鞋').waitFor()

  await lin.goBack()
  await lin.getByText('防滑的鞋').waitFor({ state: 'detached' })
  await lin.goBack()
  await lin.route('**/files/*', (route) => route.abort())
  await openFile(lin, '装备.txt')
  await press(lin, '打开')
  await lin.getByText('防滑的鞋').waitFor()
})

it('runs no script of a file that somebody sent', async ({ gu, lin }) => {
  await open(gu, '林晓雨')
  await open(lin, '顾南')
  const script = '<script>opener.document.title = parent.document.title = document.title = "mine"</script>'
  const files = {
    '账单.html': script,
    '地图.svg': `<svg xmlns="http://www.w3.org/2000/svg">${script}</svg>`,
    '照片.png': `<html>${script}</html>`,
  }
  for (const [name, content] of Object.entries(files)) {
    await choose(gu, '文件', file(name, content))
    await openFile(lin, name)
    const handedOver = name.endsWith('png') ? undefined : lin.waitForEvent('download')
    await press(lin, '打开')
    if (handedOver) expect((await handedOver).suggestedFilename()).toBe(name)
    else {
      await lin.getByText('图片打不开').waitFor()
      await lin.goBack()
      await lin.getByText('图片打不开').waitFor({ state: 'detached' })
    }
    await lin.goBack()
    expect(lin.context().pages()).toHaveLength(1)
    expect(await lin.title()).not.toBe('mine')
  }
})

it('shows a record that is too long for a message whole, and its beginning while its file is away', async ({
  lin,
  town,
}) => {
  const record = new CompositeMessageContent()
  record.title = '读书会的聊天记录'
  const texts = ['一', '二', '三', '四'].map((number) => `第${number}章 ${'山路十八弯'.repeat(1500)}`)
  record.setMessages(
    texts.map((text, i) => {
      const message = new Message(new Conversation(0, 'ye'), new TextMessageContent(text))
      return Object.assign(message, { from: 'mia', messageUid: Long.fromNumber(i + 1) })
    }),
  )
  const payload = record.encode()
  const form = new FormData()
  form.append('file', record.file as File)
  const { accessToken } = await signIn(town.url, MIA)
  const { data } = await ask(`${town.url}/ossfile/upload`, form, accessToken)
  const ye = await ownClient(town, YE)
  const nothing = () => {}
  const toLin = { type: 0, target: 'lin', line: 0 }
  await ye.sendMessage(toLin, { ...payload, remoteMediaUrl: data }, [], 0, nothing, nothing)
  ye.disconnect()

  await open(lin, '叶老师')
  await lin.route('**/files/*.data', (route) => route.abort())
  await chat(lin)
    .getByRole('button', { name: /读书会/ })
    .click()
  const rows = top(lin).getByRole('article')
  await lin.getByText('后面的消息没有加载出来').waitFor()
  expect(await rows.count()).toBe(2)
  await lin.unroute('**/files/*.data')
  await press(lin, '重试')
  await expect.poll(() => rows.count()).toBe(4)
})
