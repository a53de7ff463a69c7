import { expect, test } from 'vitest'
import { cvk, EventType } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { entering, hasLeft } from './whyClosed'

test('who has paid is in a group before the IM client hears of it, but not once it has heard of the end', async () => {
  installImDouble()
  await entering('g', async () => {})
  expect(hasLeft('g')).toBe(false)
  const hear = () => cvk.eventEmitter.emit(EventType.GroupMembersUpdate, 'g', [])
  hear()
  expect(hasLeft('g')).toBe(true)
  await entering('g', async () => hear())
  expect(hasLeft('g')).toBe(true)
})
