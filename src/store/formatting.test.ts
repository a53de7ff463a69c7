import { expect, test, vi } from 'vitest'
import { chatHelper } from './formatting'

const now = new Date(2024, 4, 20, 15, 0)

test.each([
  ['09:05', '09:05', new Date(2024, 4, 20, 9, 5)],
  ['昨天 21:30', '2024/5/19', new Date(2024, 4, 19, 21, 30)],
  ['星期五 08:00', '2024/5/17', new Date(2024, 4, 17, 8, 0)],
  ['05-12 08:00', '2024/5/12', new Date(2024, 4, 12, 8, 0)],
  ['04-30 08:00', '2024/4/30', new Date(2024, 3, 30, 8, 0)],
  ['2023-12-31 08:00', '2023/12/31', new Date(2023, 11, 31, 8, 0)],
])('%s in a chat is %s in lists', (inChat, inList, time) => {
  vi.useFakeTimers({ now })
  expect(chatHelper.timeFormat(time.getTime())).toBe(inChat)
  expect(chatHelper.dateFormat(time.getTime())).toBe(inList)
  vi.useRealTimers()
})

test('sizes have one decimal', () => {
  expect([512, 1048576, 1048577, 5 * 1048576].map(chatHelper.humanSize)).toEqual([
    '0.5 KB',
    '1024.0 KB',
    '1.0 M',
    '5.0 M',
  ])
})
