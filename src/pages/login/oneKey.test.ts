/*
 * Plays the carrier's side of the one-tap sign-in against the login page and checks how the page
 * responds. A fake native module takes the calls; the callbacks handed to its getLoginToken are
 * kept by the mock, and results, events and taps on controls are told through them. Timeouts are
 * faked, so delayed steps go on when pass moves the clock and flushes the promises. The choice in
 * otherWay and the stored consent outlast a page, so they are put back before each test.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { appServerApi, type SignInResult } from '@/api'
import { AppError } from '@/base/errors'
import { session } from '@/base/session'
import { getStorageItem, removeStorageItem, setStorageItem } from '@/base/storage'
import { nativeEvents, registerNativeModule } from '@/host'
import { dialogs, waiting } from '@/host/dialogs'
import { phone as device } from '@/host/phone'
import { openInPhone } from '../openInPhone'
import LoginPage from './LoginPage.vue'
import { otherWay } from './otherWay'
import { buildFullscreenAndWebviewBg } from './ui-config'

const carrier = {
  setAuthSDKInfo: vi.fn(),
  getLoginToken: vi.fn(),
  setCheckboxIsChecked: vi.fn(),
  quitLoginPage: vi.fn(),
  closePrivactAlertView: vi.fn(),
}
registerNativeModule('AliCloud-NirvanaPns', carrier)
const exchange = vi.spyOn(appServerApi, 'loginByaliSDK')

const TIMED_OUT = '一键登录超时，请使用手机号登录'
const said = () => dialogs.toast?.text
const calls = () => carrier.getLoginToken.mock.calls.length

async function pass(time: number) {
  await vi.advanceTimersByTimeAsync(time)
  await flushPromises()
}

/** What the carrier says about the newest presentation: its result, an event on its page, a tap on a control. */
async function say(about: 'result' | 'event' | 'widget', told: object, time = 0) {
  // The callbacks are the arguments at index 2, 3 and 4 of the newest getLoginToken call, so the
  // carrier must have been asked before anything can be said.
  carrier.getLoginToken.mock.lastCall![{ result: 2, event: 3, widget: 4 }[about]](told)
  await pass(time)
}
/**
 * The second that passes leaves time for the page's next try, which the counts of calls rely on.
 */
const result = (resultCode: string, more = {}) => say('result', { resultCode, ...more }, 1000)
const event = (resultCode: string, more = {}) => say('event', { resultCode, ...more })

async function open(wait = 500) {
  const phone = await openInPhone(LoginPage)
  await pass(wait)
  return phone
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  vi.clearAllMocks()
  otherWay.isChosen = false
  dialogs.toast = undefined
  removeStorageItem('privacy_agreement')
})
afterEach(() => void vi.useRealTimers())

it('gives up after three time-outs, and says so again when asked', async () => {
  const phone = await open()
  for (const times of [1, 2, 3]) {
    expect(calls()).toBe(times)
    await result('600015')
  }
  expect([calls(), said()]).toEqual([3, TIMED_OUT])
  dialogs.toast = undefined
  await phone.tap('本机号码一键登录')
  await pass(300)
  // Three time-outs are the limit: the tap brings the message back, but no fourth call.
  expect([calls(), said()]).toEqual([3, TIMED_OUT])
})

it('counts time-outs anew after a token; a refused one closes the page and says why', async () => {
  setStorageItem('privacy_agreement', 'true')
  exchange.mockRejectedValue(new AppError(400, '一键登录已失效，请重试'))
  const phone = await open()
  await result('600015')
  await result('600015')
  await result('600001')
  expect(carrier.setCheckboxIsChecked).toHaveBeenLastCalledWith(false)
  await result('600000', { token: 'one' })
  expect(exchange).toHaveBeenCalledWith('one', expect.any(AbortSignal))
  expect(carrier.quitLoginPage).toHaveBeenCalled()
  expect(said()).toBe('一键登录已失效，请重试')

  await phone.tap('本机号码一键登录')
  await pass(300)
  for (let i = 0; i < 3; i++) await result('600015')
  // Opening and two time-outs make three calls, the tap a fourth, and two more follow until the
  // third new time-out ends it: six. Had the old count been kept, the first new time-out would
  // have ended it at four.
  expect(calls()).toBe(6)
})

it('is silent about a failure at the start, and tells it to who has asked', async () => {
  const phone = await open()
  await result('600102', { msg: '网络错误' })
  // Nobody has asked for the sign-in yet, so the failure only switches to the other way; after the
  // tap below, a failure is shown.
  expect([otherWay.isChosen, said()]).toEqual([true, undefined])
  await phone.tap('本机号码一键登录')
  await pass(300)
  await result('600101', { msg: '没有 SIM 卡' })
  expect(said()).toBe('没有 SIM 卡')
  expect(phone.top().find('[aria-label=本机号码一键登录]').exists()).toBe(false)
})

it.each(['700010', '700011'])(
  'closes at the back key (%s), and a later token signs nobody in',
  async (key) => {
    setStorageItem('privacy_agreement', 'true')
    await open()
    await result('600001')
    await event(key)
    expect(carrier.quitLoginPage).toHaveBeenCalled()
    expect(otherWay.isChosen).toBe(false)
    // The token comes after the page was closed, so it must not even be exchanged.
    await result('600000', { token: 'late' })
    expect(exchange).not.toHaveBeenCalled()
    expect(session.current).toBeNull()
  },
)

it.each(['700000', '700011'])('signs nobody in who goes back (%s) meanwhile', async (key) => {
  setStorageItem('privacy_agreement', 'true')
  // The promise puts its resolver into answer at once, so the test can end the exchange after the
  // user has gone back.
  let answer = (_: SignInResult) => {}
  exchange.mockReturnValue(new Promise((done) => (answer = done)))
  await open()
  await result('600001')
  await result('600000', { token: 'one' })
  expect(waiting()?.text).toBe('登录中...')
  await event(key)
  answer({ userId: 'lin', access_token: 'a', im_token: 'i' })
  await pass(0)
  expect([session.current, waiting(), said()]).toEqual([null, undefined, undefined])
})

it('comes for a new card, unless a number is being typed', async () => {
  const phone = await open()
  await result('600101')
  // A touch outside the field isn't typing, so the new card still brings a second call; the input
  // below then keeps it at two.
  await phone.top().get('h1').trigger('pointerdown')
  nativeEvents.emit('sim-card', { args: [] })
  await pass(500)
  expect(calls()).toBe(2)
  await phone.top().get('input').setValue('138')
  nativeEvents.emit('sim-card', { args: [] })
  await pass(500)
  expect(calls()).toBe(2)
})

it('stays away from whoever types', async () => {
  // After 100 ms the carrier hasn't been asked yet, so typing can still prevent the call; the
  // usual 500 ms are long enough for it to happen.
  const before = await open(100)
  await before.top().get('input').setValue('138')
  await pass(1000)
  expect(calls()).toBe(0)

  otherWay.isChosen = false
  const meanwhile = await open()
  expect(calls()).toBe(1)
  await meanwhile.top().get('input').setValue('138')
  // Forgets earlier closings, so that the single one expected comes from what the carrier says
  // next.
  carrier.quitLoginPage.mockClear()
  await result('600001')
  expect(carrier.quitLoginPage).toHaveBeenCalledOnce()
  await open()
  expect(calls()).toBe(1)
})

it('keeps the consent given in the alert, and not the one in the box', async () => {
  await open()
  await result('600001')
  // A ticked box alone stores nothing; the later event of the alert stores the consent and ticks
  // the box too.
  await event('700003', { result: { isChecked: true } })
  expect(getStorageItem('privacy_agreement')).not.toBe('true')
  await event('700008')
  expect(getStorageItem('privacy_agreement')).toBe('true')
  expect(carrier.setCheckboxIsChecked).toHaveBeenLastCalledWith(true)
  await say('widget', { widgetId: 'closePrivacyAlert' })
  expect(carrier.closePrivactAlertView).toHaveBeenCalledOnce()
  await say('widget', { widgetId: 'otherPhone' })
  expect(otherWay.isChosen).toBe(true)
})

it.each([
  ['android', 300, 250],
  ['ios', 350, 270],
] as const)('describes the page for a screen of 390 × 844 on %s', (platform, width, height) => {
  device.platform = platform
  // The test DOM has no layout and would give sizes of 0; configurable lets the second platform
  // define them again.
  Object.defineProperties(document.querySelector('.phone-screen'), {
    clientWidth: { value: 390, configurable: true },
    clientHeight: { value: 844, configurable: true },
  })
  const { uiConfig, widgets } = buildFullscreenAndWebviewBg()
  expect(uiConfig).toMatchObject({
    setNumberUi: { top: '228' },
    setSloganUi: { top: '266' },
    setLoginBtnUi: { top: '342' },
    setPrivacyAlertUi: { width, height },
  })
  // 11 units of 38 are 418, and 390 − 48 is 342, which only happens to equal the login button's
  // top of 9 × 38.
  expect(widgets[0]).toMatchObject({ top: '418', width: '342' })
  device.platform = 'android'
})
