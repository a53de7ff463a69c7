import { expect } from 'vitest'
import { at, go, LIN, plugIn, tap, top, unplug } from './browser'
import { chat, choose, open, picture } from './chatSteps'
import { it } from './it'

it('opens, switches tabs, opens a page by its address, goes back and starts anew at a reload', async ({
  lin: phone,
}) => {
  await phone.getByRole('button', { name: '我的' }).last().click()
  await at(phone, 'me/MePage')
  await phone.getByRole('button', { name: '允许' }).click()

  await go(phone, 'contact/GroupListPage?secret=1')
  await phone.getByRole('heading', { name: '我的群组' }).waitFor()
  await at(phone, 'contact/GroupListPage')

  await phone.goBack()
  await at(phone, 'me/MePage')
  await phone.getByRole('heading', { name: '我的群组' }).waitFor({ state: 'detached' })

  await go(phone, 'settings/Settings')
  await at(phone, 'settings/Settings')
  await phone.reload()
  await at(phone, 'chat/index')
})

it('ends what lies over a page before it leaves it, by the browser as by the keyboard', async ({
  chen: phone,
}) => {
  const menu = phone.getByRole('menu')
  await phone.getByRole('button', { name: '更多' }).click()
  await menu.waitFor()
  await phone.goBack()
  await menu.waitFor({ state: 'detached' })

  await go(phone, 'settings/Settings')
  await phone.getByRole('button', { name: '退出登录' }).click()
  await phone.getByRole('dialog').waitFor()
  await phone.keyboard.press('Enter')
  await phone.keyboard.press('Escape')
  await phone.getByRole('dialog').waitFor({ state: 'detached' })

  await phone.goBack()
  await at(phone, 'chat/index')
  await phone.goBack()
  await phone.waitForURL('about:blank')
})

it('lets a page slide away as it was, though what it showed is closed', async ({ chen: phone }) => {
  await phone.getByText('林晓雨', { exact: true }).click()
  await phone.getByRole('log').getByText('你站在栈道上回头那张最好，光刚好落下来').waitFor()
  const leaving = await phone.getByRole('button', { name: '返回' }).evaluate(async (back: HTMLElement) => {
    back.click()
    await new Promise(requestAnimationFrame)
    return document.querySelector('.leaving')!.textContent
  })
  expect(leaving).toContain('你站在栈道上回头那张最好，光刚好落下来')
})

it('takes up a newer version of the app when a page of the old one is gone', async ({ chen: phone }) => {
  let isOld = true
  phone.on('request', (request) => request.isNavigationRequest() && (isOld = false))
  await phone.route(/assets\/Settings.*js/, (route) =>
    isOld ? route.fulfill({ status: 404 }) : route.continue(),
  )
  await go(phone, 'settings/Settings')
  await phone.getByText('没能打开，请重试').waitFor()
  await phone.getByRole('button', { name: '重试' }).click()
  await phone.getByRole('button', { name: '退出登录' }).waitFor()
  expect(isOld).toBe(false)
})

it('starts anew by itself for a page of whose code a part was lost earlier, and again only when asked', async ({
  chen: phone,
}) => {
  let starts = 0
  phone.on('request', (request) => void (starts += Number(request.isNavigationRequest())))
  await phone.route(/assets\/common-.*js/, (route) => (starts < 3 ? route.abort() : route.continue()))
  await phone.reload()
  await phone.getByText('林晓雨', { exact: true }).click()
  await phone.getByText('没能打开，请重试').waitFor()
  expect(starts).toBe(2)
  await tap(phone, '重试')
  await phone.getByRole('log').getByText('你站在栈道上回头那张最好，光刚好落下来').waitFor()
  expect(starts).toBe(3)
})

it('opens a page that did not load when the network is back, and says so where there is none', async ({
  chen: phone,
}) => {
  await unplug(phone)
  await go(phone, 'settings/AboutUs?from=test')
  await phone.getByText('没能打开，请检查网络').waitFor()
  await plugIn(phone)
  let reloads = 0
  phone.on('request', (request) => void (reloads += Number(request.isNavigationRequest())))
  await phone.getByRole('button', { name: '重试' }).click()
  await phone.getByRole('heading', { name: '关于' }).waitFor()

  // This one is part of other pages, too.
  await phone.route(/assets\/CardDetails.*js/, (route) => route.abort())
  await go(phone, 'card/CardDetails?id=0')
  await phone.getByText('没能打开，请重试').waitFor()
  await phone.unrouteAll()
  await tap(phone, '重试')
  await phone.getByText('名片不存在或已删除').waitFor()
  await tap(phone, '返回')
  expect(reloads).toBe(0)
  await go(phone, 'nowhere/Nothing')
  await phone.getByText('没有这个页面').waitFor()
  await at(phone, 'settings/AboutUs')
})

it('opens a chat after its file, which holds other things too, once did not come', async ({
  chen: phone,
}) => {
  await phone.route(/assets\/chat-.*js/, (route) => route.abort())
  await phone.reload()
  await phone.getByText('林晓雨').first().click()
  await phone.getByText('没能打开，请重试').waitFor()
  await phone.unrouteAll()
  let reloads = 0
  phone.on('request', (request) => void (reloads += Number(request.isNavigationRequest())))
  await tap(phone, '重试')
  await chat(phone).waitFor()
  expect(reloads).toBe(0)
})

it('says that what a tap opens did not come, and opens it at the next one', async ({ chen: phone }) => {
  await phone.route(/assets\/RegionPicker.*js/, (route) => route.abort())
  await go(phone, 'me/UserInfo')
  const choose = () => top(phone).getByText('地区', { exact: true }).click()
  await choose()
  await phone.getByText('没有加载出来，请检查网络').waitFor()
  await phone.unrouteAll()
  await choose()
  await phone.getByText('使用当前位置').waitFor()
})

it('opens a shared topic alone, with the chat tab behind it', async ({ town }) => {
  const phone = await town.phoneOf(LIN, 'a', '#/pages/bar/BarDetail?topicId=1&token=x')
  await phone.waitForURL(/BarDetail$/)
  await phone.getByRole('button', { name: '返回' }).click()
  await at(phone, 'chat/index')
})

it('opens a page by its address before anybody has signed in, over the sign-in page', async ({ town }) => {
  const phone = await town.phone('a', '#/pages/contact/GroupListPage?key=value')
  await phone.getByRole('heading', { name: '我的群组' }).waitFor()
  await phone.getByRole('button', { name: '返回' }).click()
  await at(phone, 'login/LoginPage')
})

it('says so where the browser keeps nothing for the site', async ({ town }) => {
  const phone = await town.phone()
  await phone.addInitScript(() => {
    const denied = () => {
      throw new DOMException('denied', 'SecurityError')
    }
    Object.defineProperty(window, 'localStorage', { get: denied })
  })
  await phone.reload()
  await phone.getByText('浏览器不让 Tessaly 保存数据').waitFor()
})

it('says so where the browser is too old', async ({ town }) => {
  const phone = await town.phone()
  await phone.addInitScript(() => void Reflect.deleteProperty(AbortSignal, 'any'))
  await phone.reload()
  await phone.getByText('浏览器版本太旧').waitFor()
})

it('sends a photo where the browser keeps no files, and says that it can’t call', async ({ gu, lin }) => {
  await gu.addInitScript(() => {
    const { put } = IDBObjectStore.prototype
    IDBObjectStore.prototype.put = function (value, key) {
      if (value instanceof File) throw new DOMException('not supported', 'DataCloneError')
      return put.call(this, value, key)
    }
    Reflect.deleteProperty(window, 'RTCPeerConnection')
  })
  await gu.reload()
  await open(gu, '林晓雨')
  await open(lin, '顾南')
  await choose(gu, '相册', [await picture(gu, 120)])
  await chat(lin).getByRole('button', { name: '图片' }).last().waitFor()
  await tap(gu, '语音通话')
  await gu.getByText('这个浏览器不支持通话').waitFor()
})

it('keeps phones apart, and each to one window', async ({ town }) => {
  const first = await town.phoneOf(LIN, 'b')
  await at(first, 'chat/index')
  const second = await town.phone('c', '#/pages/chat/index')
  await at(second, 'login/LoginPage')

  const again = await town.phone('b')
  const next = await town.phone('b')
  await again.getByRole('button', { name: '打开另一部手机' }).click()
  await again.waitForURL(/phone=[^bc]#/)
  await first.close()
  await at(next, 'chat/index')
})
