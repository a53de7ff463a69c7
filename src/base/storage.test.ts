import { beforeEach, expect, test, vi } from 'vitest'
import { isRef, ref } from 'vue'
import { installPlatformStore, type KeyValueStore } from './platformStore'
import { cacheManager, clearAllStorage, getStorageItem, setStorageItem } from './storage'

let phone: Map<string, unknown>
const store: KeyValueStore = {
  get: (key) => phone.get(key) ?? null,
  set: (key, value) => void phone.set(key, value),
  remove: (key) => void phone.delete(key),
  keys: () => [...phone.keys()],
  clear: (isMeant) => [...phone.keys()].filter(isMeant).forEach((key) => phone.delete(key)),
}

beforeEach(() => {
  phone = new Map()
  installPlatformStore(store)
  cacheManager.clearMemoryCache()
  setStorageItem('userId', 'u100')
})

/** As a new start of the app finds it. */
function readAgain(key: string) {
  cacheManager.clearMemoryCache()
  return cacheManager.getItem(key)
}

test.each<[string, unknown, unknown]>([
  ['undefined', undefined, null],
  ['null', null, null],
  ['date', new Date(1700000000123), '2023-11-14T22:13:20.123Z'],
  ['regexp', /a+b/gi, { source: 'a+b', flags: 'gi' }],
  [
    'map',
    new Map<unknown, unknown>([
      [7, 'sieben'],
      ['k', [1]],
    ]),
    [
      [7, 'sieben'],
      ['k', [1]],
    ],
  ],
  ['set', new Set(['b', 'a']), ['b', 'a']],
  ['bigint', 9007199254740993n, '9007199254740993'],
  ['typedarray', new Uint16Array([1, 513]), { constructor: 'Uint16Array', buffer: [1, 0, 1, 2] }],
  ['arraybuffer', Uint8Array.from([0, 255]).buffer, [0, 255]],
  ['string', '{"type":"date"}', '{"type":"date"}'],
  ['number', 0, 0],
  ['boolean', false, false],
  ['object', { list: [1, { a: '岛' }] }, { list: [1, { a: '岛' }] }],
])('%s comes back as it was, from the record that every version reads', (type, value, data) => {
  cacheManager.setItem('key', value)
  expect(JSON.parse(phone.get('u100:key') as string)).toEqual({ type, data, timestamp: expect.any(Number) })
  expect(readAgain('key')).toEqual(value)
})

test('errors, symbols and references come back as new ones with the same content', () => {
  cacheManager.setItem('error', new TypeError('kaputt'))
  expect(readAgain('error')).toMatchObject({ name: 'TypeError', message: 'kaputt' })
  cacheManager.setItem('symbol', Symbol('sign'))
  expect(readAgain('symbol').description).toBe('sign')
  cacheManager.setItem('ref', ref([1]))
  expect(isRef(readAgain('ref')) && readAgain('ref').value).toEqual([1])
})

test('a record belongs to the user who wrote it, a raw key to the phone', () => {
  cacheManager.setItem('draft', 'mine')
  setStorageItem('privacy_agreement', 'false')
  setStorageItem('userId', 'u200')
  expect(cacheManager.getItem('draft')).toBeNull()
  expect(getStorageItem('privacy_agreement')).toBe('false')
  expect(phone.get('privacy_agreement')).toBe('false')
  expect(getStorageItem('im_token')).toBe('')
  setStorageItem('userId', 'u100')
  expect(cacheManager.getItem('draft')).toBe('mine')
  cacheManager.removeItem('draft')
  expect(readAgain('draft')).toBeNull()
})

test('what cannot be written leaves the earlier record; what cannot be read is missing', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const round: { self?: unknown } = {}
  round.self = round
  cacheManager.setItem('key', 'before')
  cacheManager.setItem('key', round)
  expect(readAgain('key')).toBe('before')
  phone.set('u100:key', 'no record')
  expect(readAgain('key')).toBeNull()
})

test('a phone that refuses a write costs the caller nothing, and the value can be read', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const full = () => {
    throw new Error('quota')
  }
  installPlatformStore({ ...store, set: full })
  cacheManager.setItem('key', [1])
  setStorageItem('token', 't')
  expect([cacheManager.getItem('key'), getStorageItem('token')]).toEqual([[1], 't'])
})

test('a full memory map is emptied, and nothing stored is lost by it', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  for (let i = 0; i < 5001; i++) cacheManager.setItem(`key${i}`, i)
  expect([cacheManager.getItem('key0'), cacheManager.getItem('key5000'), getStorageItem('userId')]).toEqual([
    0,
    5000,
    'u100',
  ])
})

test('an expiring value lasts to the millisecond', () => {
  vi.useFakeTimers({ now: 1000 })
  cacheManager.setWithExpiry('key', 'v', 50)
  vi.setSystemTime(1050)
  expect(cacheManager.getWithExpiry('key')).toBe('v')
  vi.setSystemTime(1051)
  expect(cacheManager.getWithExpiry('key')).toBeNull()
  vi.useRealTimers()
})

test.each([
  [false, ['privacy_agreement', 'u100:unanswered_payments', 'u200:key']],
  [true, ['u200:key']],
])(
  'clearing leaves what others have, and of one’s own what has to last; account closed: %s',
  (isClosed, left) => {
    setStorageItem('userId', 'u200')
    cacheManager.setItem('key', 2)
    setStorageItem('userId', 'u100')
    cacheManager.setItem('key', 1)
    setStorageItem('unanswered_payments', {})
    setStorageItem('privacy_agreement', 'true')
    setStorageItem('youth_mode_status', '1')
    phone.set('notification_settings', '{}')
    clearAllStorage({ isClosed })
    expect([...phone.keys()].sort()).toEqual(left)
    expect([getStorageItem('userId'), cacheManager.getItem('key')]).toEqual(['', null])
  },
)
