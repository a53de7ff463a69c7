import { beforeEach, expect, test, vi } from 'vitest'
import { askPermission, topMessage } from './askPermission'

let isHere = true
const host = vi.hoisted(() => ({
  confirm: vi.fn(),
  permissions: { ask: vi.fn(), state: vi.fn(), openSettings: vi.fn() },
  systemInfo: vi.fn(),
  useOnTop: () => () => isHere,
}))
vi.mock('@/host', () => host)

/** What the phone answers for each permission; an error when it can't ask. */
let said: Record<string, 'yes' | 'no' | 'error'>

beforeEach(() => {
  vi.resetAllMocks()
  host.systemInfo.mockReturnValue({ platform: 'android', osVersion: '14' })
  host.permissions.state.mockReturnValue('unasked')
  host.permissions.ask.mockImplementation(async (name: string) => {
    if (said[name] === 'error') throw new Error('no dialog')
    return { granted: said[name] === 'yes' ? [name] : [] }
  })
  host.confirm.mockResolvedValue(true)
})

const ask = (...names: string[]) => askPermission(names, '权限使用说明', '用于通话', '请前往设置中打开')

test.each<[string, typeof said, boolean]>([
  ['granted', { CAMERA: 'yes' }, true],
  ['refused', { CAMERA: 'no' }, false],
  ['not even asked for', { CAMERA: 'error' }, false],
  ['granted in part', { CAMERA: 'no', RECORD_AUDIO: 'yes' }, false],
  ['granted, all of them', { CAMERA: 'yes', RECORD_AUDIO: 'yes' }, true],
])('what is %s', async (_, answers, allowed) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  said = answers
  expect(await ask(...Object.keys(said))).toBe(allowed)
  await Promise.resolve()
  expect(host.confirm.mock.calls).toEqual(allowed ? [] : [[{ title: '提示', content: '请前往设置中打开' }]])
  expect(host.permissions.openSettings).toHaveBeenCalledTimes(allowed ? 0 : 1)
})

test.each([
  ['android', '12', 'POST_NOTIFICATIONS', 'unasked', true],
  ['ios', '17', 'CAMERA', 'unasked', true],
  ['ios', '17', 'CAMERA', 'denied', false],
])('%s %s answers for %s, %s, without a question', async (platform, osVersion, name, state, allowed) => {
  host.systemInfo.mockReturnValue({ platform, osVersion })
  host.permissions.state.mockReturnValue(state)
  expect(await ask(name)).toBe(allowed)
  expect(host.permissions.ask).not.toHaveBeenCalled()
})

test('the explanation stays until the user has answered', async () => {
  let decide!: (answer: object) => void
  host.permissions.ask.mockReturnValue(new Promise((done) => (decide = done)))
  const allowed = ask('CAMERA')
  expect(topMessage.value?.title).toBe('权限使用说明')
  decide({ granted: ['CAMERA'] })
  expect(await allowed).toBe(true)
  expect(topMessage.value).toBeUndefined()
})

test('whoever has gone to another page meanwhile is led nowhere', async () => {
  for (const answer of ['yes', 'no'] as const) {
    said = { CAMERA: answer }
    const allowed = ask('CAMERA')
    isHere = false
    expect(await allowed).toBe(false)
    isHere = true
  }
  expect(host.confirm).not.toHaveBeenCalled()
})
