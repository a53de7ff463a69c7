import { beforeEach, expect, test, vi } from 'vitest'
import { session } from '@/base/session'
import { deleteFile, fileBlob, keepFile } from '@/host'
import { downloadedFile, keepDownload } from './downloads'

const onPhone = new Map<string, Blob>()
let count = 0
vi.mock('@/host', () => ({ keepFile: vi.fn(), fileBlob: vi.fn(), deleteFile: vi.fn() }))

const signIn = (userId: string) => session.begin({ userId, token: 't', imToken: 'i' })
const URL = 'http://here/files/a.pdf'
const WEEK = 7 * 24 * 3600_000

beforeEach(async () => {
  vi.useFakeTimers({ now: 0 })
  onPhone.clear()
  vi.mocked(keepFile).mockImplementation(async (file) => {
    const path = `file:///kept/${count++}`
    onPhone.set(path, file)
    return path
  })
  vi.mocked(fileBlob).mockImplementation(async (path) => {
    if (!onPhone.has(path)) throw new Error('gone')
    return onPhone.get(path) as File
  })
  vi.mocked(deleteFile).mockImplementation(async (path) => void onPhone.delete(path))
  session.end('signed-out')
  signIn('lin')
  await keepDownload(new Blob(['lin']), URL, '路线.pdf')
})

interface Case {
  who?: string
  url?: string
  name?: string
  later?: number
  isThere: boolean
}

test.each<[string, Case]>([
  ['the same file', { isThere: true }],
  ['the same file after exactly a week', { later: WEEK, isThere: true }],
  ['the same file later', { later: WEEK + 1, isThere: false }],
  ['the same address under another name', { name: '账单.pdf', isThere: false }],
  ['another address under the same name', { url: 'http://there/a.pdf', isThere: false }],
  ['somebody else’s file', { who: 'su', isThere: false }],
])('%s', async (_, { who = 'lin', url = URL, name = '路线.pdf', later = 0, isThere }) => {
  vi.setSystemTime(later)
  if (who !== 'lin') signIn(who)
  expect(!!(await downloadedFile(url, name))).toBe(isThere)
  // A file whose record is gone would fill the phone.
  expect(onPhone.size).toBe(later > WEEK ? 0 : 1)
})

test('a file that the phone has lost is forgotten, and a new one takes the place of the old one', async () => {
  await keepDownload(new Blob(['new']), URL, '路线.pdf')
  expect([...onPhone.values()].map(({ size }) => size)).toEqual([3])
  onPhone.clear()
  expect(await downloadedFile(URL, '路线.pdf')).toBeUndefined()
})

test('what arrives after the user has gone belongs to nobody', async () => {
  const kept = keepDownload(new Blob(['late']), URL, '晚到.pdf')
  signIn('su')
  await kept
  expect(onPhone.size).toBe(1)
  expect(await downloadedFile(URL, '晚到.pdf')).toBeUndefined()
})
