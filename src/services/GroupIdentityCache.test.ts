import { beforeEach, expect, test, vi } from 'vitest'
import { cvk, EventType } from '@/cvk'
import { GroupIdentityCache, groupIdentityCache } from './GroupIdentityCache'

const { ask } = vi.hoisted(() => ({ ask: vi.fn() }))
vi.mock('@/api/identities', () => ({ identities: { getGroupIdentitys: ask } }))

const rows = [
  { memberId: 'u1', identityId: 5, identityName: '船长' },
  { memberId: 'u2', identityId: '5', identityName: '船长' },
  { memberId: 'u3', identityId: 0, identityName: '' },
]
let cache: GroupIdentityCache

beforeEach(() => {
  vi.useFakeTimers({ now: 0 })
  ask.mockReset().mockResolvedValue(rows)
  cache = new GroupIdentityCache()
})

test('readers at the same time share one request, and its answer lasts five minutes', async () => {
  const [title, members, raw] = await Promise.all([
    cache.getUserIdentity('g', 'u1'),
    cache.getMembersByIdentityId('g', '5'),
    cache.getGroupIdentitiesRaw('g'),
  ])
  expect([title, members.length, raw.length]).toEqual(['船长', 2, 3])
  expect(await cache.getUserIdentity('g', 'u3')).toBe('')
  expect(await cache.getMembersByIdentityId('g', 0)).toEqual([rows[2]])
  vi.setSystemTime(299999)
  await cache.getGroupIdentities('g')
  expect(ask).toHaveBeenCalledTimes(1)
  vi.setSystemTime(300000)
  await cache.getGroupIdentities('g')
  expect(ask).toHaveBeenCalledTimes(2)
})

test('after a failure nobody has a title for five minutes, or until there is a connection again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const title = () => groupIdentityCache.getUserIdentity('g', 'u1')
  ask.mockRejectedValue(new Error('offline'))
  expect(await title()).toBe('')
  ask.mockResolvedValue(rows)
  vi.setSystemTime(299999)
  expect(await title()).toBe('')
  vi.setSystemTime(300000)
  expect(await title()).toBe('船长')

  groupIdentityCache.clearAllCache()
  ask.mockRejectedValueOnce(new Error('offline'))
  expect(await title()).toBe('')
  cvk.eventEmitter.emit(EventType.ConnectionStatusChanged, 1)
  expect(await title()).toBe('船长')
})

test('what was asked before clearing reaches those who wait and nobody else', async () => {
  let answer!: (titles: typeof rows) => void
  ask.mockReturnValueOnce(new Promise((done) => (answer = done)))
  const waiting = cache.getUserIdentity('g', 'u1')
  cache.clearGroupCache('g')
  const later = cache.getUserIdentity('g', 'u1')
  answer([{ memberId: 'u1', identityId: 1, identityName: '从前' }])
  expect(await waiting).toBe('从前')
  expect(await later).toBe('船长')
  expect(await cache.getUserIdentity('g', 'u1')).toBe('船长')
  expect(ask).toHaveBeenCalledTimes(2)
})
