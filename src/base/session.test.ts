import { afterEach, expect, test, vi } from 'vitest'
import { platformStore } from './platformStore'
import { session } from './session'
import { cacheManager, clearAllStorage, getStorageItem, setStorageItem } from './storage'

const ann = { userId: 'ann', token: 'a', imToken: 'ia' }
const eve = { userId: 'eve', token: 'e', imToken: 'ie' }

const steps: string[] = []
session.attach({ begin: (who) => void steps.push(`begin ${who.userId}`), end: (why) => void steps.push(why) })
session.attach({
  begin: () => {
    throw new Error('a part that fails')
  },
  end: () => {
    throw new Error('a part that fails')
  },
})
session.attach({ end: () => void steps.push(`${cacheManager.getItem('draft')}`) })
session.onEnded((why, text) => void steps.push(`told ${why} ${text} ${getStorageItem('token') || 'clean'}`))

afterEach(() => {
  session.end('signed-out')
  clearAllStorage()
  steps.length = 0
})

test.each([
  ['signed-out', false],
  ['kicked-off', false],
  ['closed', false],
  ['unauthorized', true],
  ['refused', true],
] as const)('%s: every part ends, then the reason is told; records stay: %s', (why, stay) => {
  session.begin(ann)
  cacheManager.setItem('draft', 'half a sentence')
  setStorageItem('privacy_agreement', 'true')
  const { signal } = session
  session.end(why, '原因')
  session.end(why, 'once more')

  expect(steps).toEqual(['begin ann', 'half a sentence', why, `told ${why} 原因 clean`])
  expect(signal.aborted).toBe(true)
  expect(session.current).toBeNull()
  expect(session.stored()).toBeNull()
  expect(getStorageItem('privacy_agreement')).toBe('true')
  expect(platformStore.get('privacy_agreement')).toBe(why === 'closed' ? null : 'true')
  session.begin(ann)
  expect(cacheManager.getItem('draft')).toBe(stay ? 'half a sentence' : null)
})

test('another user takes over without a word, and each finds only their own records', () => {
  session.begin(ann)
  cacheManager.setItem('draft', 'half a sentence')
  session.begin(eve)
  expect(steps).toEqual(['begin ann', 'half a sentence', 'replaced', 'begin eve'])
  expect(cacheManager.getItem('draft')).toBeNull()
  expect(session.stored()).toEqual(eve)
  session.begin(ann)
  expect(cacheManager.getItem('draft')).toBe('half a sentence')
})

test('what takes longer than the session in which it began comes to nothing', async () => {
  const promise = new Promise<string>((done) => setTimeout(done, 10, 'a picture'))
  session.begin(ann)
  const anns = session.within(promise)
  const failing = session.within(promise.then(() => Promise.reject(new Error('for nobody to read'))))
  session.end('signed-out')
  const nobodys = session.within(promise)
  session.begin(eve)
  const eves = session.within(promise)
  await expect(anns).rejects.toMatchObject({ message: '' })
  await expect(failing).rejects.toMatchObject({ message: '' })
  expect(await Promise.all([nobodys, eves])).toEqual(['a picture', 'a picture'])
})

test('a part that ends the session while it begins keeps later parts from beginning', () => {
  const late = vi.fn()
  let refuse = true
  session.attach({ begin: () => refuse && session.end('refused') })
  session.attach({ begin: late })
  session.begin(ann)
  expect(late).not.toHaveBeenCalled()
  refuse = false
})
