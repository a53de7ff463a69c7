import { expect } from 'vitest'
import { at, go, tap } from './browser'
import { chat, choose, open } from './chatSteps'
import { it } from './it'

it('downloads a file with a pause, opens it, and has it at hand until the user signs out', async ({
  gu,
  lin,
}) => {
  await open(gu, '林晓雨')
  await open(lin, '顾南')
  const buffer = Buffer.from('防滑的鞋\n'.repeat(60_000))
  await choose(gu, '文件', { name: '装备.txt', mimeType: 'text/plain', buffer })
  const file = chat(lin).getByRole('button', { name: /装备.txt/ })
  await file.waitFor()
  const line = await lin.context().newCDPSession(lin)
  const speed = (downloadThroughput: number) =>
    line.send('Network.emulateNetworkConditions', {
      offline: false,
      latency: 0,
      uploadThroughput: -1,
      downloadThroughput,
    })
  await speed(20_000)
  await file.click()
  await lin.getByText('正在接收文件').waitFor()
  await tap(lin, '暂停下载')
  await lin.getByText('下载已暂停').waitFor()
  await speed(-1)
  await tap(lin, '继续下载')
  await tap(lin, '打开')
  await lin.getByText('防滑的鞋').waitFor()

  await lin.goBack()
  await lin.getByText('防滑的鞋').waitFor({ state: 'detached' })
  // The phone takes back the step that only closed the text.
  await at(lin, 'conversation/FileReceivePreviewPage')
  await lin.goBack()
  await lin.route('**/files/*', (route) => route.abort())
  await file.click()
  await tap(lin, '打开')
  await lin.getByText('防滑的鞋').waitFor()

  await lin.goBack()
  await lin.getByText('防滑的鞋').waitFor({ state: 'detached' })
  expect(await lin.evaluate(keptFiles)).toBe(1)
  await go(lin, 'settings/Settings')
  await tap(lin, '退出登录')
  await lin.getByRole('dialog').getByRole('button').last().click()
  await at(lin, 'login/LoginPage')
  await expect.poll(() => lin.evaluate(keptFiles)).toBe(0)
})

/** Runs in the window: how many files the phone has. */
const keptFiles = () =>
  new Promise<number>((done) => {
    const opening = indexedDB.open('phone-lin')
    opening.onsuccess = () => {
      const counting = opening.result.transaction('files').objectStore('files').count()
      counting.onsuccess = () => {
        opening.result.close()
        done(counting.result)
      }
    }
  })
