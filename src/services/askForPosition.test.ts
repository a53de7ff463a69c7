import { expect, test, vi } from 'vitest'
import { askBeforeMap } from './askForPosition'
import { topMessage } from './askPermission'

const host = vi.hoisted(() => ({
  permissions: { state: () => 'unasked', ask: vi.fn() },
  systemInfo: () => ({ platform: 'android' }),
  useOnTop: () => () => true,
}))
vi.mock('@/host', () => host)

test('whoever is to choose a place reads why only while the phone asks, and goes on after a refusal', async () => {
  let read: string | undefined
  host.permissions.ask.mockImplementation(async () => {
    read = topMessage.value?.text
    return { granted: [] }
  })
  await askBeforeMap()
  expect(read).toContain('展示位置')
  expect(topMessage.value).toBeUndefined()
})
