import { defineComponent, h, ref } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { openInPhone } from '@/pages/openInPhone'
import { timeOf } from '../timeAgo'
import TimeSheet from './TimeSheet.vue'

afterEach(() => void vi.useRealTimers())

async function openSheet(value: string) {
  vi.useFakeTimers({ now: timeOf('2025-06-01 09:00:00'), toFake: ['Date'] })
  const isOpen = ref(false)
  const pick = vi.fn()
  const phone = await openInPhone(
    defineComponent(() => () => h(TimeSheet, { title: '', open: isOpen.value, value, onPick: pick })),
  )
  isOpen.value = true
  await phone.settled()
  await phone.tap('下一步')
  return { phone, pick }
}

test('begins at the next full hour when the time of before is over', async () => {
  const { phone, pick } = await openSheet('2024-12-22 13:30:00')
  await phone.tap('确定')
  expect(pick.mock.calls).toEqual([['2025-06-01 10:00:00']])
})

test('takes the hour that a wheel is still turning to, and the minute to which keys have turned one', async () => {
  const { phone, pick } = await openSheet('2025-06-02 08:30:00')
  const hours = phone.screen.findAll('.van-picker-column')[3]!
  const finger = (clientY: number) => ({ touches: [{ clientX: 0, clientY }] })
  await hours.trigger('touchstart', finger(200))
  await hours.trigger('touchmove', finger(100))
  await hours.trigger('touchend')
  const minute = phone.screen.findAll('[aria-selected=true]').at(-1)!
  expect(minute.text()).toBe('30分')
  await minute.trigger('keydown', { key: 'ArrowDown' })
  await phone.tap('确定')
  expect(pick.mock.calls).toEqual([[expect.stringMatching(/^2025-06-02 (?!08)\d\d:31:00$/)]])
})
