import { beforeEach, expect, test, vi } from 'vitest'
import { permission } from './permission'
import {
  askPermission,
  createTopMessage,
  hideTopMessage,
  requestPermissions,
  topMessage,
} from './topMessageView'

const host = vi.hoisted(() => ({
  confirm: vi.fn(),
  permissions: { ask: vi.fn(), state: vi.fn(), openSettings: vi.fn() },
  systemInfo: vi.fn(),
}))
vi.mock('@/host', () => host)

const CAMERA = 'android.permission.CAMERA'
const answer = (fields: object) => ({ granted: [], deniedPresent: [], deniedAlways: [], ...fields })

beforeEach(() => {
  vi.resetAllMocks()
  host.systemInfo.mockReturnValue({ platform: 'android', osVersion: '14' })
  host.permissions.state.mockReturnValue('unasked')
  host.confirm.mockResolvedValue(true)
})

test.each([
  ['granted', answer({ granted: [CAMERA] }), 0, false],
  ['refused', answer({ deniedPresent: [CAMERA] }), 1, true],
  ['refused for good', answer({ deniedAlways: [CAMERA] }), 1, true],
  ['not even asked for', new Error('no dialog'), -2, true],
])('a permission that is %s', async (_, said, code, settings) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  host.permissions.ask.mockImplementation(async () => {
    if (said instanceof Error) throw said
    return said
  })
  const result = await requestPermissions('CAMERA', '请前往设置中打开')
  expect(result.code).toBe(code)
  expect(host.permissions.ask).toHaveBeenCalledWith(CAMERA)
  await Promise.resolve()
  expect(host.confirm.mock.calls).toEqual(settings ? [[{ title: '提示', content: '请前往设置中打开' }]] : [])
  expect(host.permissions.openSettings).toHaveBeenCalledTimes(settings ? 1 : 0)
})

test('notifications need no permission before Android 13', async () => {
  host.systemInfo.mockReturnValue({ platform: 'android', osVersion: '12' })
  expect((await requestPermissions('POST_NOTIFICATIONS')).code).toBe(0)
  expect(host.permissions.ask).not.toHaveBeenCalled()
})

test('the explanation stays as long as the user thinks, and goes with the answer', async () => {
  vi.useFakeTimers()
  let decide!: (answer: object) => void
  host.permissions.ask.mockReturnValue(new Promise((done) => (decide = done)))
  const allowed = askPermission('CAMERA', '相机权限使用说明', '用于扫码', '请前往设置中打开')
  await vi.advanceTimersByTimeAsync(60000)
  expect(topMessage.value?.title).toBe('相机权限使用说明')
  decide(answer({ granted: [CAMERA] }))
  expect(await allowed).toBe(true)
  expect(topMessage.value).toBeUndefined()
  vi.useRealTimers()
})

test('a new overlay is not closed by the time of the one before', () => {
  vi.useFakeTimers()
  createTopMessage('A', '')
  vi.advanceTimersByTime(3000)
  createTopMessage('B', '')
  vi.advanceTimersByTime(3999)
  expect(topMessage.value?.title).toBe('B')
  vi.advanceTimersByTime(1)
  expect(topMessage.value).toBeUndefined()
  hideTopMessage()
  vi.useRealTimers()
})

test('of several permissions the worst answer counts', async () => {
  const said = [
    answer({ deniedPresent: ['a'] }),
    answer({ deniedAlways: ['b'] }),
    answer({ deniedPresent: ['c'] }),
  ]
  host.permissions.ask.mockImplementation(async () => said.shift() ?? answer({ granted: ['d'] }))
  expect(await permission.requestAndroid(['a', 'b', 'c'])).toBe(-1)
  expect(await permission.requestAndroid(['d'])).toBe(1)
  host.permissions.state.mockImplementation((name) => (name === 'CAMERA' ? 'denied' : 'unasked'))
  expect([
    await permission.requestIOS(['record']),
    await permission.requestIOS(['record', 'camera']),
  ]).toEqual([1, 0])
})
