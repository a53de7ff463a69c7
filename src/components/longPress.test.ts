import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { h, withDirectives } from 'vue'
import { vLongPress } from './longPress'

beforeEach(() => void vi.useFakeTimers())

it.each([
  ['rests', [0, 0], 600, true],
  ['trembles', [3, 4], 600, true],
  ['scrolls', [0, 40], 600, false],
  ['taps', [0, 0], 100, false],
])('a finger that %s', (_, [x, y], time, opens) => {
  const pressed = vi.fn()
  const { element } = mount(() => withDirectives(h('p'), [[vLongPress, pressed]]))
  const touch = (type: string, clientX = 0, clientY = 0) => {
    const event = new Event(type, { cancelable: true })
    element.dispatchEvent(Object.assign(event, { touches: [{ clientX, clientY }] }))
    return event
  }
  touch('touchstart')
  touch('touchmove', x, y)
  vi.advanceTimersByTime(time)
  // Without this a tap would follow.
  expect(touch('touchend').defaultPrevented).toBe(opens)
  vi.advanceTimersByTime(1000)
  expect(pressed).toHaveBeenCalledTimes(Number(opens))
})
