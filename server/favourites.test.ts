/*
 * Checks which saves count as the same favourite by comparing the ids that come back.
 */
import { expect, test } from 'vitest'
import { favourites } from './favourites'
import { testApp } from './testApp'

test('keeps a message once for each user', async () => {
  const { ask } = await testApp([favourites], 'an', 'bo')
  const keep = async (who: string, record: object) =>
    (await ask(who, '/fav/add', { type: 1, title: '好', ...record })).data.id
  const first = await keep('an', { messageUid: '12' })
  expect(await keep('an', { messageUid: '12' })).toBe(first)
  expect(await keep('bo', { messageUid: '12' })).not.toBe(first)
  // A uid that isn't above zero identifies nothing, so the digest of the whole record does: equal
  // data finds the first favourite again, and other data makes a new one.
  const made = await keep('an', { messageUid: '-1', data: 'a' })
  expect(await keep('an', { messageUid: '-1', data: 'a' })).toBe(made)
  expect(await keep('an', { messageUid: '-1', data: 'b' })).not.toBe(made)
})
