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
const state = (messages: MessageRow[], more: Partial<State> = {}) =>
  ({ all: true, newest: 0, messages, joined: [], changed: [], ...more }) as State

test('memory holds a bounded number of messages, the newest without a hole', () => {
  const held = new HeldMessages()
  held.goOn(state(rows(5001, 5020)))
  for (const older of rows(1, 5000).reverse()) held.remember(older)
  held.take(rows(5021, 9000))
  expect(uids(held)).toEqual(rows(8801, 9000).map(({ uid }) => uid))
  expect(rows(1, 9000).filter(({ uid }) => held.get(uid)).length).toBeLessThan(2000)

  held.put(row(3))
  expect(uids(held)[0]).toBe(8801)
})

test('an answer that comes late brings no deleted message back', () => {
  const held = new HeldMessages()
  held.goOn(state([row(1), row(3)], { newest: 4, joined: [conversation] }))
  for (const uid of [2, 5]) held.put(row(uid))
  expect(uids(held)).toEqual([1, 3, 5])
})

test('after an absence it tells what is new, changed and deleted, and nothing twice', () => {
  const held = new HeldMessages()
  held.goOn(state(rows(1, 20), { joined: [conversation] }))
  const changed: State['changed'] = [row(4, 51), { uid: 5, v: 52, gone: true }]
  const back = state(rows(21, 30), { all: false, joined: [conversation], changed })
  expect(held.goOn(back)).toEqual({ arrived: rows(21, 30), changed: [row(4, 51)], deleted: [5] })
  expect(held.get(4)).toEqual(row(4, 51))
  expect(held.get(5)).toBeUndefined()
  expect(held.take([...rows(20, 30), row(4, 51)])).toEqual({ arrived: [], changed: [], deleted: [] })
  expect(uids(held)).toEqual([1, 2, 3, 4, ...rows(6, 30).map(({ uid }) => uid)])
  expect(held.isWhole('0:0:bo')).toBe(true)
})

test('what lies behind a hole is not held for the newest, until one has read back to it', () => {
  const held = new HeldMessages()
  held.goOn(state(rows(1, 20), { joined: [conversation] }))
  expect(held.goOn(state(rows(31, 50), { all: false })).arrived).toHaveLength(20)
  expect(uids(held)).toEqual(rows(31, 50).map(({ uid }) => uid))
  expect([held.isWhole('0:0:bo'), held.get(7)]).toEqual([false, row(7)])

  held.goBack(conversation, 40, [row(8)], true)
  held.goBack(conversation, 31, rows(1, 30), true)
  expect(uids(held)).toEqual(rows(1, 50).map(({ uid }) => uid))
  expect(held.isWhole('0:0:bo')).toBe(true)
})

test('a list shows what was cut of a long message, a chat asks for the whole of it', () => {
  const held = new HeldMessages()
  const cut = { ...row(9), cut: true as const }
  expect(held.goOn(state([cut])).arrived).toEqual([])
  expect([held.last('0:0:bo'), held.get(9), uids(held)]).toEqual([cut, undefined, []])
  held.take([{ uid: 9, v: 10, gone: true }])
  expect([held.last('0:0:bo'), [...held.emptied.values()]]).toEqual([undefined, [conversation]])
})
