import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, go, said, top } from './browser'
import { it } from './it'

const frame = (phone: Page) => top(phone).frameLocator('iframe')
const setting = (phone: Page, name: string): Promise<any> =>
  phone.evaluate((key) => (globalThis as any).__TESSALY__[key], name)

it('opens a web app from a notification, which knows who one is and lets one pick friends', async ({
  lin,
}) => {
  await lin.getByText('山野手帖').first().click()
  await top(lin).getByText('你关注的路线适合出行').click()
  await at(lin, 'workspace/WorkspaceWebViewPage')
  const app = frame(lin)
  await app.getByText('你好，林晓雨').waitFor()
  await top(lin).getByRole('heading', { name: '出行报名' }).waitFor()

  await app.getByRole('button', { name: '选择同伴' }).click()
  await at(lin, 'pick/PickUserPage')
  for (const friend of ['顾南', '苏禾']) await top(lin).getByText(friend).first().click()
  await top(lin).getByRole('button', { name: /完成/ }).click()
  await app.getByText('同行：顾南、苏禾').waitFor()

  await app.getByRole('button', { name: '提示一句话' }).click()
  await said(lin, '周六早上七点，香山东门见')
  await app.getByRole('button', { name: '打开另一个页面' }).click()
  await frame(lin).getByText('还没有选同伴').waitFor()
  expect(await lin.locator('iframe').last().getAttribute('src')).toContain('?from=1&to=2#top')
  await frame(lin).getByRole('button', { name: '关闭' }).click()
  await frame(lin).getByText('同行：顾南、苏禾').waitFor()
})

it('lets no web app lead away from a page that was opened over it', async ({ lin }) => {
  const workspace: string = await setting(lin, 'WORKSPACE_URL')
  await go(lin, `workspace/WorkspaceWebViewPage?url=${encodeURIComponent(workspace)}`)
  await frame(lin).getByText('你好，林晓雨').waitFor()
  const app = lin.frames().find((one) => one.url() === workspace)!
  await go(lin, 'wallet/balance')
  await at(lin, 'wallet/balance')
  await app.evaluate(() => {
    for (const words of [['close'], ['openUrl', location.href], ['chooseContacts'], ['toast', '说完了']])
      (globalThis as any).__cv_bridge_.call(...words)
  })
  await said(lin, '说完了')
  expect(lin.url()).toMatch(/wallet\/balance$/)
})

/** Asks for what only a named web app gets, and says what came of it. */
const intruder = (named: string) => `<body>silence<script>
  onmessage = () => document.body.textContent = 'answered'
  const request = { type: 'cv-op-request', requestId: 0, appUrl: '${named}',
    handlerName: 'config', args: { appId: 'outing', appType: 0 } }
  for (const words of [{ obj: JSON.stringify(request) }, { type: 'login' }, { type: 'close' }])
    parent.postMessage(words, '*')
  setTimeout(() => document.body.append(' kept'), 700)
</script>`

it('answers no page but those that were named, whatever they call themselves and however they came', async ({
  lin,
}) => {
  const workspace: string = await setting(lin, 'WORKSPACE_URL')
  const { game } = await setting(lin, 'SERVICE_URLS')
  await lin.route(/outside\.test/, (route) =>
    route.fulfill({ contentType: 'text/html', body: intruder(workspace) }),
  )
  const otherPort = workspace.replace(/:\d+/, ':9')
  await lin.route(otherPort, (route) =>
    route.fulfill({ contentType: 'text/html', body: intruder(workspace) }),
  )
  for (const url of ['http://outside.test/', otherPort]) {
    await go(lin, `workspace/WorkspaceWebViewPage?url=${encodeURIComponent(url)}`)
    await frame(lin).getByText('silence kept').waitFor()
    await lin.getByRole('button', { name: '返回' }).last().click()
  }

  // The web app's own frame, and a service's, go on to another page.
  const moved = `<script>location.href = 'http://outside.test/'</script>`
  for (const [address, page] of [
    [workspace, `workspace/WorkspaceWebViewPage?url=${encodeURIComponent(workspace)}`],
    [game, 'discovery/GamePage'],
  ]) {
    await lin.route(address!, (route) => route.fulfill({ contentType: 'text/html', body: moved }))
    await go(lin, page!)
    await frame(lin).getByText('silence kept').waitFor()
    await lin.getByRole('button', { name: '返回' }).last().click()
  }
})

it("tells a service's own page who one is, shares for it, and closes with it", async ({ lin }) => {
  await go(lin, 'discovery/DiscoveryPage')
  await lin.getByText('游戏', { exact: true }).click()
  const service = frame(lin)
  await service.getByRole('button', { name: '登录' }).click()
  await service.getByText('你好，林晓雨').waitFor()
  await service.getByRole('button', { name: '分享' }).click()
  await lin.getByText('来看看游戏').waitFor()
  await lin.getByText('快来体验这个精彩游戏吧！').waitFor()
  await lin.getByRole('button', { name: '取消' }).click()
  await service.getByRole('button', { name: '关闭' }).click()
  await at(lin, 'discovery/DiscoveryPage')
})

it('keeps what the AI wrote from the next user of the phone', async ({ lin }) => {
  await go(lin, 'discovery/AICouplets')
  await lin.getByRole('button', { name: '生成春联' }).click()
  await lin.getByText('复制全部').waitFor()
  await go(lin, 'discovery/AIChat')
  await lin.getByPlaceholder('输入消息...').fill('讲个笑话')
  await lin.getByRole('button', { name: '发送' }).click()
  await top(lin).getByRole('button', { name: '复制' }).nth(1).waitFor()

  await go(lin, 'test/testPage')
  await lin.getByRole('button', { name: '退出' }).click()
  await at(lin, 'login/LoginPage')
  const number = '13912345678'
  await lin.getByLabel('手机号码').fill(number)
  await lin.getByRole('checkbox').click()
  await lin.getByRole('button', { name: '获取验证码' }).click()
  await lin.getByRole('button', { name: `发给 ${number}` }).click()
  await at(lin, 'chat/index')
  await go(lin, 'discovery/AICouplets')
  await lin.getByText('还没有内容').waitFor()
  await go(lin, 'discovery/AIChat')
  await lin.getByText('有什么想问的？').waitFor()
})
