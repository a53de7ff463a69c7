import { flushPromises } from '@vue/test-utils'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { type Component, defineComponent, h, nextTick } from 'vue'
import {
  confirm,
  type EventChannel,
  goBack,
  offer,
  onAskUnsaved,
  onBackPress,
  onHide,
  onLoad,
  onReachBottom,
  onReturn,
  onShow,
  onUnload,
  openerChannel,
  openPage,
  pageStack,
  redirectTo,
  reLaunch,
  showLoading,
  switchTab,
  useLeave,
} from '.'
import { dialogs } from './dialogs'
import { showOverlay } from './overlays'
import { shell, userBack } from './pages'
import { mountPhone } from './testPhone'

let heard: string[] = []
let refused = ''
let holdsBack = false
let unsaved = ''
let channel: EventChannel
/** what pages call when their work is done */
let leave: Record<string, () => boolean> = {}

const reporter = (route: string): Component =>
  defineComponent(() => {
    const name = route.split('/').at(-1)!
    const tell = (what: string) => () => void heard.push(`${name} ${what}`)
    onLoad((query) => void heard.push(`${name} load ${JSON.stringify(query)}`))
    onShow(tell('show'))
    onReturn(tell('return'))
    onHide(tell('hide'))
    onUnload(tell('unload'))
    onBackPress(() => holdsBack)
    onAskUnsaved(() => unsaved === name)
    leave[name] = useLeave()
    onReachBottom(tell('bottom'))
    offer('reedit', tell('reedit'))
    channel = openerChannel()
    return () => h('p', name)
  })

const tabPage = (name: string, tab: number) => ({ path: `tabs/${name}`, title: '', own: true, tab })
const screen = mountPhone({
  routes: [
    tabPage('Home', 0),
    tabPage('Me', 1),
    ...['A', 'B', 'C'].map((name) => ({ path: `p/${name}`, title: name })),
  ],
  tabs: ['Home', 'Me'].map((text) => ({
    pagePath: `tabs/${text}`,
    text,
    iconPath: '',
    selectedIconPath: '',
  })),
  load: async (route) => reporter(route),
  guard: () => refused,
})
const routes = () =>
  pageStack()
    .map(({ route }) => route.split('/').at(-1))
    .join('>')

beforeEach(async () => {
  refused = ''
  holdsBack = false
  unsaved = ''
  await reLaunch('/tabs/Home')
  heard = []
})

describe('a page hears', () => {
  it('that it is opened, covered, uncovered and closed', async () => {
    await openPage('/p/A?name=%E5%BC%A0%26&empty')
    await openPage('/p/B')
    goBack()
    goBack()
    expect(heard).toEqual([
      'Home hide',
      'A load {"name":"张&","empty":""}',
      'A show',
      'A hide',
      'B load {}',
      'B show',
      'B hide',
      'B unload',
      'A show',
      'A return',
      'A hide',
      'A unload',
      'Home show',
      'Home return',
    ])
  })

  it('that it may be out of date, when it was built behind another one', async () => {
    void openPage('/p/A')
    await openPage('/p/B')
    goBack()
    expect(heard.slice(-2)).toEqual(['A show', 'A return'])
  })

  it('nothing when another page takes the place of the one above it', async () => {
    await openPage('/p/A')
    await openPage('/p/B')
    heard = []
    await redirectTo('/p/C')
    expect(heard).toEqual(['B hide', 'B unload', 'C load {}', 'C show'])
    expect(routes()).toBe('Home>A>C')
  })
})

it('keeps tabs alive, and closes everything at a relaunch', async () => {
  await switchTab('/tabs/Me')
  await openPage('/p/A')
  await switchTab('/tabs/Home')
  await switchTab('/tabs/Me')
  expect(heard.filter((line) => line.includes('load'))).toEqual(['Me load {}', 'A load {}', 'A unload'])
  heard = []
  await reLaunch('/p/B')
  expect(heard).toEqual(['Me hide', 'Home unload', 'Me unload', 'B load {}', 'B show'])
  expect(screen.findAll('.page')).toHaveLength(1)
})

it('has what lies over a page wait while another one covers that', async () => {
  const answers: unknown[] = []
  const ask = (showCancel = true) =>
    void confirm({ content: '删除？', showCancel }).then((yes) => answers.push(yes))
  const isAsked = async () => {
    await nextTick()
    return screen.text().includes('删除？')
  }
  await openPage('/p/A')
  ask()
  expect(await isAsked()).toBe(true)
  await openPage('/p/B')
  expect(await isAsked()).toBe(false)
  userBack()
  expect([routes(), await isAsked(), answers]).toEqual(['Home>A', true, []])
  // It ends with its page, whether somebody sees that or not.
  goBack()
  expect([await isAsked(), answers]).toEqual([false, [false]])
  await openPage('/p/A')
  ask()
  await openPage('/p/B')
  goBack(2)
  expect([await isAsked(), answers]).toEqual([false, [false, false]])
  // What only tells something is still told.
  await openPage('/p/A')
  ask(false)
  await redirectTo('/p/B')
  expect([await isAsked(), answers]).toEqual([true, [false, false]])
  userBack()
})

it('closes a page whose work is done below others, and none with unsaved words on the way to somewhere else', async () => {
  for (const name of ['A', 'B', 'C']) await openPage(`/p/${name}`)
  expect([leave.B!(), routes()]).toEqual([false, 'Home>A>C'])
  unsaved = 'A'
  await openPage('/p/B')
  userBack(3)
  expect(routes()).toBe('Home>A')
  await openPage('/p/B')
  await switchTab('/tabs/Me')
  expect(routes()).toBe('Me>A')
  expect(dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(false)
  expect([leave.A!(), routes()]).toEqual([true, 'Me'])
})

it('lets the user act on a page that covers one where they wait', async () => {
  const isWaiting = async () => {
    await nextTick()
    return screen.text().includes('文件上传中')
  }
  const wait = showLoading('文件上传中')
  await openPage('/p/A')
  expect(await isWaiting()).toBe(false)
  goBack()
  expect(await isWaiting()).toBe(true)
  // Nobody could answer under it.
  void confirm({ content: '允许？' })
  expect(await isWaiting()).toBe(false)
  userBack()
  wait.end()
})

it('leaves a view as it is when another one of its kind ends below it', async () => {
  const view = defineComponent<{ name: string }>(
    ({ name }) =>
      () =>
        h('p', name),
    { props: ['name'] },
  )
  const show = async (name: string) => {
    void showOverlay(name, async () => ({ default: view }), { name })
    await flushPromises()
  }
  await show('相册')
  await openPage('/p/A')
  await show('相机')
  dialogs.overlays[0]!.end()
  await nextTick()
  expect(screen.text()).toContain('相机')
  userBack()
  await nextTick()
  expect(screen.text()).not.toContain('相机')
})

it('tells a page of each new end that is reached, also when the last one was left at a leap', async () => {
  const scroller = screen.get('.page:not([inert]) .scroller')
  const look = { clientHeight: 800, scrollHeight: 0, scrollTop: 0 }
  for (const name of Object.keys(look) as (keyof typeof look)[]) {
    Object.defineProperty(scroller.element, name, { get: () => look[name] })
  }
  const scroll = async (scrollTop: number, scrollHeight: number) => {
    Object.assign(look, { scrollTop, scrollHeight })
    await scroller.trigger('scroll')
    return heard.splice(0).length
  }
  expect([await scroll(100, 2000), await scroll(1150, 2000), await scroll(1200, 2000)]).toEqual([0, 1, 0])
  expect(await scroll(1240, 2040)).toBe(0) // "loading" below the last row
  expect([await scroll(2200, 3000), await scroll(100, 3000), await scroll(2200, 3000)]).toEqual([1, 0, 1])
})

it("leaves a page's root its own style, whatever class that has", () => {
  const scopes = (element: Element) =>
    element.getAttributeNames().filter((name) => name.startsWith('data-v-'))
  const scroller = screen.get('.page:not([inert]) .scroller')
  expect(scopes(scroller.element)).toHaveLength(1)
  expect(scopes(scroller.get('p').element)).toEqual([])
})

it('unmounts a closed page once it has slid away', async () => {
  vi.useFakeTimers()
  openPage('/p/A')
  await vi.runAllTimersAsync()
  expect(screen.findAll('.page')).toHaveLength(2)
  goBack()
  await vi.runAllTimersAsync()
  expect(screen.findAll('.page')).toHaveLength(1)
  vi.useRealTimers()
})

it.each([
  [0, 'Home>A>B'],
  [1, 'Home>A'],
  [9, 'Home'],
])('goes back %i pages', async (delta, left) => {
  await openPage('/p/A')
  await openPage('/p/B')
  goBack(delta)
  expect(routes()).toBe(left)
})

it("lets a page answer the phone's back itself, but not the app's", async () => {
  await openPage('/p/A')
  holdsBack = true
  const below = vi.fn()
  shell.stack.at(-1)!.hook('back', below)
  const release = shell.stack.at(-1)!.hook('back', () => true)
  userBack()
  expect(below).not.toHaveBeenCalled()
  release()
  userBack()
  expect(routes()).toBe('Home>A')
  goBack()
  expect(routes()).toBe('Home')
})

it('resolves a relative address from the top page', async () => {
  await openPage('/p/A')
  await openPage('./B')
  await openPage('../p/C')
  expect(routes()).toBe('Home>A>B>C')
})

it('refuses what the guard refuses, what has no route and tabs that are not switched to', async () => {
  await expect(openPage('/p/None')).rejects.toHaveProperty('errMsg')
  await expect(openPage('/tabs/Me')).rejects.toHaveProperty('errMsg')
  await expect(switchTab('/p/A')).rejects.toHaveProperty('errMsg')
  refused = 'no'
  await expect(openPage('/p/A')).rejects.toEqual({ errMsg: 'no' })
  expect(routes()).toBe('Home')
})

it('carries live objects between a page and its opener, however early', async () => {
  const user = { name: '李' }
  const picked = vi.fn()
  const toPage = await openPage('/p/A', { events: { pickedUsers: picked } })
  toPage.emit('options', user)
  const options = vi.fn()
  channel.on('options', options)
  expect(options.mock.calls[0]![0]).toBe(user)
  const users: [] = []
  channel.emit('pickedUsers', users)
  expect(picked.mock.calls[0]![0]).toBe(users)
})

it('lets a page call what the one beneath it offers', async () => {
  await openPage('/p/A')
  await openPage('/p/B')
  heard = []
  pageStack().at(-2)!.offers.reedit!({} as never)
  expect(heard).toEqual(['A reedit'])
})

it('says which page is on top', async () => {
  await openPage('/p/A')
  await nextTick()
  expect(shell.stack.at(-1)!.shown).toBe(true)
  expect(screen.findAll('.page[inert]')).toHaveLength(1)
})
