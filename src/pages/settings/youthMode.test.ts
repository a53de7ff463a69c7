import { beforeEach, expect, test, vi } from 'vitest'
import { isYouthMode } from '@/app/youthPassword'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import YouthMode from './YouthMode.vue'

installImDouble()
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
