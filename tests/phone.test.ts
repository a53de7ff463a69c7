import { cpSync, mkdtempSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { build } from 'vite'
import { expect } from 'vitest'
import { whole } from '../tools/vite/whole'
import { at, CHEN, go, LIN, openTown, plugIn, said, tap, top, unplug } from './browser'
import { chat, choose, open, picture, shows, write } from './chatSteps'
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

it('is used by keys alone: they press rows, stay in a sheet, and go on from where they were', async ({
  lin: phone,
}) => {
  const isFocused = (words: string) =>
    phone.waitForFunction(
      (what) => (document.activeElement?.ariaLabel || document.activeElement?.textContent) === what,
      words,
    )

  // What remembers the focus comes after the first list.
  await isFocused('聊天')
  await phone.getByRole('button', { name: '更多' }).press('Enter')
  await phone.getByRole('menuitem', { name: '添加朋友' }).press('Enter')
  await isFocused('添加好友')
  await phone.goBack()
  await isFocused('更多')
  // Each goes while the next one comes.
  await phone.getByRole('button', { name: '更多' }).press('Enter')
  await phone.getByRole('menuitem', { name: '扫一扫' }).press('Enter')
  await isFocused('允许“Tessaly”使用相机吗？')
  await phone.keyboard.press('Escape')
  await isFocused('提示')
  await phone.keyboard.press('Escape')
  await isFocused('更多')

  await go(phone, 'settings/Settings')
  await isFocused('设置')
  await top(phone).getByRole('button', { name: '关于我们' }).press('Space')
  await isFocused('关于我们')
  await phone.goBack()
  await at(phone, 'settings/Settings')
  await phone.waitForFunction(() => document.activeElement?.matches('.van-cell'))

  await go(phone, 'group/GroupMainPage')
  await top(phone).getByRole('button', { name: '加入', exact: true }).first().press('Enter')
  await isFocused('加入群组')
  // Its own buttons, and the first of them again.
  for (const _ of '1234') await phone.keyboard.press('Tab')
  await isFocused('关闭')
  await phone.keyboard.press('Escape')
  await isFocused('加入')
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

/**
 * Starts the app anew on a phone that gets none of these scripts. Not before: a browser whose requests are watched keeps
 * nothing, and loads each script twice.
 */
async function loseScripts(phone: Page, which: RegExp) {
  await phone.route(which, (route) => route.abort())
  await phone.reload()
  await phone.getByText('林晓雨', { exact: true }).waitFor()
}

it('opens what was tapped once the line is back that was lost while a new phone fetched its scripts', async ({
  chen: phone,
}) => {
  await loseScripts(phone, /assets\/(?!index).*js/)
  let starts = 0
  phone.on('request', (request) => void (starts += Number(request.isNavigationRequest())))
  await phone.getByText('林晓雨', { exact: true }).click()
  await phone.getByText('没能打开，请检查网络').waitFor()
  await phone.unrouteAll()
  await tap(phone, '重试')
  await chat(phone).waitFor()
  expect(starts).toBe(0)
})

it('opens any page without a network once the list has been there for a moment', async ({ chen: phone }) => {
  // One after the other: a page that has to look for all of them again and again can't fetch them.
  await phone.evaluate(async () => {
    const script = document.querySelector<HTMLScriptElement>('script[type=module]')!
    const parts: string[][] = await (await fetch(script.src.replace(/js$/, 'json'))).json()
    const isKept = (file: string) =>
      fetch(`/${file}`, { cache: 'only-if-cached', mode: 'same-origin' }).then(
        ({ ok }) => ok,
        () => false,
      )
    for (const file of parts.flat()) {
      while (!(await isKept(file))) await new Promise((later) => setTimeout(later, 500))
    }
  })
  await unplug(phone)
  await go(phone, 'group/FaceToFaceGroupPage')
  const key = top(phone).getByRole('button', { name: '删除' }).locator('img')
  await expect
    .poll(() => key.evaluate((picture: HTMLImageElement) => picture.naturalWidth))
    .toBeGreaterThan(0)
  await go(phone, 'settings/AboutUs?from=test')
  await phone.getByRole('heading', { name: '关于' }).waitFor()
  await go(phone, 'nowhere/Nothing')
  await said(phone, '没有这个页面')
  await at(phone, 'settings/AboutUs')
})

it('goes on in an open window when a newer build takes the place of the app', async ({
  browser,
  data,
  onTestFinished,
}) => {
  const root = mkdtempSync(join(tmpdir(), 'app-'))
  const appDir = join(root, 'dist')
  // Without what earlier builds have left there.
  const made = statSync('dist/index.html').mtimeMs
  cpSync('dist', appDir, { recursive: true, filter: (file) => statSync(file).mtimeMs >= made })
  const town = await openTown({ browser, data, appDir })
  onTestFinished(() => town.close())
  const [lin, chen] = await Promise.all([town.phoneOf(LIN, 'lin'), town.phoneOf(CHEN, 'chen')])
  await loseScripts(chen, /assets\/(settings|voip|callDesk)/)
  await go(chen, 'card/EditCard')
  const words = top(chen).getByPlaceholder('好的介绍')
  await words.fill('慢慢走')

  writeFileSync(join(root, 'index.html'), 'newer')
  await build({ root, configFile: false, logLevel: 'silent', plugins: [whole()], build: { outDir: appDir } })
  await go(chen, 'settings/AboutUs')
  await chen.getByText('没能打开，请检查网络').waitFor()
  await chen.unrouteAll()
  await tap(chen, '重试')
  await chen.getByRole('heading', { name: '关于' }).waitFor()
  await tap(chen, '返回')
  expect(await words.inputValue()).toBe('慢慢走')

  await open(lin, '陈一舟')
  await tap(lin, '更多功能')
  await tap(lin, '语音通话')
  await tap(lin, '允许')
  await chen.getByText('邀请你语音聊天').waitFor()
})

it('says that what a tap opens did not come, and opens it at the next one', async ({ chen: phone }) => {
  await phone.route(/assets\/regionTable.*js/, (route) => route.abort())
  await go(phone, 'me/UserInfo')
  const choose = () => top(phone).getByText('地区', { exact: true }).click()
  await choose()
  await said(phone, '没有加载出来，请检查网络')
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

/** Runs in the window, whose page gets no database: whether the phone keeps what waits there to be sent. */
const isKept = (text: string) =>
  new Promise<boolean>((done) => {
    const opening = window.frames[0]?.indexedDB.open('phone-lin')
    if (!opening) return done(false)
    opening.onsuccess = () => {
      const waiting = IDBKeyRange.bound('im-outbox', 'im-outbox\uffff')
      const asked = opening.result.transaction('values').objectStore('values').getAll(waiting)
      asked.onsuccess = () => done(asked.result.join().includes(text))
      opening.result.close()
    }
  })

it('keeps what is written also where the browser gives its page no database any more', async ({
  lin: phone,
}) => {
  await open(phone, '顾南')
  await phone.evaluate(() => {
    IDBDatabase.prototype.transaction = IDBFactory.prototype.open = () => {
      throw new DOMException('', 'UnknownError')
    }
  })
  await unplug(phone)
  await write(phone, '还在吗')
  await expect.poll(() => phone.evaluate(isKept, '还在吗')).toBe(true)
  await plugIn(phone)
  await phone.reload()
  await open(phone, '顾南')
  await shows(phone, '还在吗')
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
  await said(gu, '这个浏览器不支持通话')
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
