import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { appServerApi } from '@/api'
import { useSmsCode } from './useSmsCode'

it('counts down a minute, also when the clock is put back meanwhile', async () => {
  vi.useFakeTimers()
  vi.spyOn(appServerApi, 'sendCode').mockResolvedValue(undefined as never)
  const scope = effectScope()
  const { countdown, requestCode } = scope.run(useSmsCode)!
  await requestCode('13800000001')
  vi.setSystemTime(Date.now() - 3600_000)
  vi.advanceTimersByTime(10_000)
  expect(countdown.value).toBe(50)
  vi.advanceTimersByTime(50_000)
  expect(countdown.value).toBe(0)
  scope.stop()
  vi.useRealTimers()
})
