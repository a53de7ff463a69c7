import { beforeEach, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { $eventBus } from '@/app/pageHelpers'
import { isYouthMode } from '@/app/youthMode'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import UserCardView from '@/components/people/UserCardView.vue'
import { Conversation, cvk } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import GiftPanelSlot from '../conversation/gifts/GiftPanelSlot.vue'
import { openInPhone } from '../openInPhone'
import YouthMode from './YouthMode.vue'

installImDouble({ getUserInfos: (ids: string[]) => ids.map((uid) => ({ uid, displayName: uid })) })
vi.stubGlobal('fetch', () => new Promise(() => {}))

const signIn = (userId: string) => session.begin({ userId, token: userId, imToken: userId })
beforeEach(() => {
  session.end('signed-out')
  signIn('ann')
})

type Phone = Awaited<ReturnType<typeof openInPhone>>
const typed = (phone: Phone) => phone.top().get('[role=status]').attributes('aria-label')
async function type(phone: Phone, digits: string) {
  for (const digit of digits) await phone.tap(digit)
}

async function switchOn(password: string) {
  const phone = await openInPhone(YouthMode)
  await phone.tap('开启')
  expect(phone.top().text()).toContain('我已阅读并同意')
  await phone.tap('我已阅读并同意')
  await phone.tap('开启')
  await type(phone, password)
  await phone.tap('确认')
  await type(phone, password)
  await phone.tap('确认')
  await phone.settled()
  return phone
}

async function switchOff(password: string) {
  const phone = await openInPhone(YouthMode)
  await phone.tap('关闭')
  await type(phone, password)
  await phone.tap('关闭')
  return phone
}

test('a repetition that differs is typed again; the way back finds the first password', async () => {
  const phone = await openInPhone(YouthMode)
  await phone.tap('我已阅读并同意')
  await phone.tap('开启')
  await type(phone, '1234567')
  expect(typed(phone)).toBe('已输入 6 位')
  await phone.tap('确认')
  await type(phone, '123450')
  await phone.tap('确认')
  expect(phone.screen.text()).toContain('两次密码不一致')
  expect(typed(phone)).toBe('已输入 0 位')
  await phone.tap('取消')
  expect(typed(phone)).toBe('已输入 6 位')
  expect(isYouthMode()).toBe(false)
})

test('only the password ends the mode, also for whoever signs in after a refused token', async () => {
  await switchOn('123456')
  await expect.poll(isYouthMode).toBe(true)
  expect(getStorageItem('youth_mode_password')).not.toContain('123456')

  session.end('unauthorized')
  signIn('bob')
  const phone = await switchOff('654321')
  await vi.waitFor(() => expect(phone.screen.text()).toContain('密码错误'))
  expect([isYouthMode(), typed(phone)]).toEqual([true, '已输入 0 位'])
  await switchOff('123456')
  await expect.poll(isYouthMode).toBe(false)
})

test('six digits that an older version kept are right once, and kept no longer', async () => {
  setStorageItem('youth_mode_status', 'enabled')
  setStorageItem('youth_mode_password', '112233')
  await switchOff('112233')
  await expect.poll(isYouthMode).toBe(false)
  expect(getStorageItem('youth_mode_password')).toMatch(/^[0-9a-f]{32}:[0-9a-f]{64}$/)
})

test.each([
  ['gold is bought and no gift given', () => $eventBus.$emit('openGiftPanel', 'bob'), '送给'],
  ['stranger is asked to be a friend', (phone: Phone) => phone.tap('添加好友'), '发送好友请求'],
])('in a chat no %s', async (_, begin, opened) => {
  const phone = await openInPhone(() => [
    h(GiftPanelSlot, { conversation: new Conversation(0, 'bob') }),
    h(UserCardView, { userInfo: cvk.getUserInfo('bob') }),
  ])
  setStorageItem('youth_mode_status', 'enabled')
  await begin(phone)
  await vi.waitFor(() => expect(phone.screen.text()).toContain('青少年模式下不可用'))
  expect(phone.screen.text()).not.toContain(opened)
  setStorageItem('youth_mode_status', 'disabled')
  await begin(phone)
  await vi.waitFor(() => expect(phone.screen.text()).toContain(opened))
})
