import { expect, test } from 'vitest'
import { HeldMessages } from './held'
import type { MessageRow, State } from './protocol'

const conversation = { type: 0, target: 'bo', line: 0 }
const row = (uid: number, v = uid): MessageRow => ({
  v,
  uid,
  key: 0,
  conversation,
  from: 'bo',
  timestamp: uid,
  content: { type: 1 },
})
const rows = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, i) => row(first + i))
const uids = (held: HeldMessages) => held.of('0:0:bo').map(({ uid }) => uid)
const state = (messages: MessageRow[], changed: State['changed'] = []) =>
  ({ conversations: [{ conversation, gone: false }], messages, changed }) as unknown as State

test('memory holds a bounded number of messages, the newest without a hole', () => {
  const held = new HeldMessages()
  held.startOver(state(rows(5001, 5020)))
  for (const older of rows(1, 5000).reverse()) held.remember(older)
  held.take(rows(5021, 9000))
  expect(uids(held)).toEqual(rows(8801, 9000).map(({ uid }) => uid))
  expect(rows(1, 9000).filter(({ uid }) => held.get(uid)).length).toBeLessThan(2000)

  held.put(row(3))
  expect(uids(held)[0]).toBe(8801)
})

test('an answer that comes late brings no deleted message back', () => {
  const held = new HeldMessages()
  held.startOver({ ...state([row(1), row(3)]), newest: 4 })
  for (const uid of [2, 5]) held.put(row(uid))
  expect(uids(held)).toEqual([1, 3, 5])
})

test('after an absence it tells what is new, changed and deleted, and nothing twice', () => {
  const held = new HeldMessages()
  held.startOver(state(rows(1, 20)))
  const back = state([...rows(31, 49), row(50)], [row(4, 51), { uid: 5, v: 52, gone: true }])
  expect(held.startOver(back)).toEqual({ arrived: rows(31, 50), changed: [row(4, 51)], deleted: [5] })
  expect(held.get(4)).toEqual(row(4, 51))
  expect(held.get(5)).toBeUndefined()
  expect(held.take([...rows(30, 50), row(4, 51)])).toEqual({ arrived: [], changed: [], deleted: [] })
  expect(uids(held)).toEqual(rows(31, 50).map(({ uid }) => uid))
})
