import { expect, test, vi } from 'vitest'
import { Config } from './config'

test.each([
  ['ios', 'phone', 1],
  ['ios', 'pad', 8],
  ['android', 'phone', 2],
  ['android', 'pad', 9],
  ['tv', 'phone', 0],
])('a device with %s that is a %s has the code %i', (osName, deviceType, code) => {
  const read = vi.fn(() => ({ osName, platform: '', deviceType }))
  Config.installDevice(read)
  expect([Config.getCVKPlatform(), Config.getCVKPlatform()]).toEqual([code, code])
  expect(read).toHaveBeenCalledTimes(code ? 1 : 2)
})
