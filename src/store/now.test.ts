import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { computed, h, onUpdated } from 'vue'
import { cvk, EventType } from '@/cvk'
import { watchAppLife } from '@/host/appLife'
import { installImDouble } from '@/native/im/testDouble'
import { chatHelper } from './formatting'
import { now } from './now'

const at = (day: number, hour: number, minute: number) => new Date(2024, 4, day, hour, minute).getTime()
const MINUTE = 60_000
let ahead = 0

beforeEach(() => {
  vi.useFakeTimers({ now: at(19, 23, 50) })
  ahead = 0
  installImDouble({ getServerDeltaTime: () => ahead })
  if (!cvk.isInitialized) cvk.init()
  cvk.eventEmitter.emit(EventType.ConnectionStatusChanged, 1)
})
afterEach(() => void vi.useRealTimers())

/** A row of a list with the time of something, and how often it was drawn anew. */
function row(words: () => string) {
  const drawn = vi.fn()
  const text = computed(words)
  const shown = mount({ setup: () => (onUpdated(drawn), () => h('p', text.value)) })
  return { drawn, text: () => shown.text() }
}

test('an open chat and its row say the day once midnight is over, and are drawn anew only then', async () => {
  const time = at(19, 14, 9)
  const rows = [row(() => chatHelper.timeFormat(time)), row(() => chatHelper.dateFormat(time))]
  const texts = () => rows.map(({ text }) => text())
  await vi.advanceTimersByTimeAsync(9 * MINUTE)
  expect(texts()).toEqual(['14:09', '14:09'])
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(texts()).toEqual(['昨天 14:09', '2024/5/19'])
  await vi.advanceTimersByTimeAsync(30 * MINUTE)
  for (const { drawn } of rows) expect(drawn).toHaveBeenCalledOnce()
})

test('a phone that slept, or whose clock is wrong, knows the time when it shows and when it connects', async () => {
  watchAppLife()
  const { text } = row(() => new Date(now()).toTimeString().slice(0, 5))
  // No timer runs in a sleeping phone.
  vi.setSystemTime(at(20, 7, 0))
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(0)
  expect(text()).toBe('07:00')
  ahead = 3 * MINUTE
  cvk.eventEmitter.emit(EventType.ConnectionStatusChanged, 1)
  await vi.advanceTimersByTimeAsync(0)
  expect(text()).toBe('07:03')
})
