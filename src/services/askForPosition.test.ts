import { expect, test, vi } from 'vitest'
import { AppError } from '@/base/errors'
import { mayChoosePlace } from './askForPosition'
import { topMessage } from './askPermission'

const host = vi.hoisted(() => ({
  getPosition: vi.fn(),
  permissions: { state: () => 'unasked' },
  systemInfo: () => ({ platform: 'android' }),
}))
vi.mock('@/host', () => host)

test.each([
  ['the user agrees', undefined, true],
  ['the user refuses', new AppError(0, ''), false],
  ['nobody could ask, which the map will say', new TypeError('offline'), true],
])('whoever is to choose a place reads why only while the phone asks: %s', async (_, problem, leads) => {
  let read: string | undefined
  host.getPosition.mockImplementation(async () => {
    read = topMessage.value?.text
    if (problem) throw problem
  })
  expect(await mayChoosePlace()).toBe(leads)
  expect(read).toContain('展示位置')
  expect(topMessage.value).toBeUndefined()
})
