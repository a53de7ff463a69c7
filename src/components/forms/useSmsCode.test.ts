import { expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { appServerApi } from '@/api'
import { useSmsCode } from './useSmsCode'

it('counts down a minute for each number by itself, also when the clock is put back meanwhile', async () => {
  vi.useFakeTimers()
  const sendCode = vi.spyOn(appServerApi, 'sendCode').mockResolvedValue({} as never)
  const phone = ref('13800000001')
  const scope = effectScope()
  const { countdown, requestCode } = scope.run(() => useSmsCode(() => phone.value))!
  expect([await requestCode(), countdown.value, await requestCode()]).toEqual([true, 60, false])
  vi.setSystemTime(Date.now() - 3600_000)
  vi.advanceTimersByTime(20_000)

  phone.value = '13800000002'
  expect([countdown.value, await requestCode(), countdown.value]).toEqual([0, true, 60])
  phone.value = '13800000001'
  expect(countdown.value).toBe(40)
  vi.advanceTimersByTime(40_000)

  sendCode.mockRejectedValueOnce(new Error())
  await expect(requestCode()).rejects.toThrow()
  expect([countdown.value, await requestCode()]).toEqual([0, true])
  vi.advanceTimersByTime(60_000)
  expect(vi.getTimerCount()).toBe(0)
  scope.stop()
  vi.useRealTimers()
})
