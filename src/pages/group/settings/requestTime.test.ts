import { expect, test, vi } from 'vitest'
import { requestTime } from './requestTime'

const now = new Date(2024, 2, 7, 0, 20)

test.each([
  [undefined, '未知时间'],
  [new Date(2024, 2, 7, 0, 5), '00:05'],
  [new Date(2024, 2, 6, 23, 50), '昨天 23:50'],
  [new Date(2024, 2, 5, 14, 7), '2024年3月5日 星期二 14:07'],
  [new Date(2023, 2, 7, 0, 5), '2023年3月7日 星期二 00:05'],
])('%s reads "%s"', (time, text) => {
  vi.useFakeTimers({ now })
  expect(requestTime(time?.getTime())).toBe(text)
})
