import { afterEach, expect, test, vi } from 'vitest'
import { memoryStore } from '../../../src/base/platformStore'
import { NEWEST_IN_ROOM } from '../../../src/native/im/protocol'
import { testPhones } from '../testPhones'
import { testServer } from '../testServer'

const room = { type: 2, target: 'chatroom1', line: 0 }
const text = (searchableContent: string) => ({ type: 1, searchableContent })

let phones: Awaited<ReturnType<typeof testPhones>>
afterEach(() => phones.close())

async function start(...people: string[]) {
  const server = testServer(...people)
  phones = await testPhones(server.im)
  return server.im
}

type Phone = ReturnType<typeof phones.phone>
const shown = (phone: Phone) =>
  phone.getMessages(room, [], 0, true, 100, '').map((message: any) => message.content.searchableContent)
const write = (phone: Phone, words: string, to: string[] = []) =>
  phone.sendMessage(
    room,
    text(words),
    to,
    0,
    () => {},
    () => {},
  )

test('the public rooms are there before anybody comes, each with its number', async () => {
  const im = await start('an')
  const infos = [1, 2, 3].map((n) => im.act('an').getChatroomInfo(`chatroom${n}`))
  expect(infos).toMatchObject([1, 2, 3].map((n) => ({ title: `Corvane聊天室${n}`, memberCount: 0 })))
  expect(() => im.act('an').joinChatroom('x'.repeat(65))).toThrow()
})

test('who comes in sees what was said last to everybody, also after a while elsewhere', async () => {
  const im = await start('an', 'bo', 'cy')
  const [an, bo] = [phones.phone('an'), phones.phone('bo')]
  await vi.waitFor(() => expect([an.isConnected(), bo.isConnected()]).toEqual([true, true]))
  await Promise.all([an.joinChatroom('chatroom1'), bo.joinChatroom('chatroom1')])
  await write(an, '早')
  await write(an, '只给你', ['bo'])
  const [taken] = await write(an, '说错了')
  await an.deleteRemoteMessage(taken)
  await vi.waitFor(() => expect(shown(bo)).toEqual(['早', '只给你']))

  await bo.quitChatroom('chatroom1')
  await write(an, '人呢')
  await bo.joinChatroom('chatroom1')
  expect(shown(bo)).toEqual(['早', '只给你', '人呢'])
  const cy = phones.phone('cy')
  await vi.waitFor(() => expect(cy.isConnected()).toBe(true))
  await cy.joinChatroom('chatroom1')
  expect(shown(cy)).toEqual(['早', '人呢'])
  expect(cy.getConversationInfo(room).unreadCount.unread).toBe(0)

  await bo.quitChatroom('chatroom1')
  const many = Array.from({ length: NEWEST_IN_ROOM + 5 }, (_, i) => `${i}`)
  for (const words of many) im.send('an', room, text(words))
  await bo.joinChatroom('chatroom1')
  expect(shown(bo)).toEqual(many.slice(5))
  expect(await bo.getMessagesV2(room, 0, true, 100, '')).toHaveLength(NEWEST_IN_ROOM)
})

test('a room opened without a connection is joined before what was written there arrives', async () => {
  const im = await start('an', 'bo')
  const an = phones.phone('an')
  const joined = an.joinChatroom('chatroom1')
  const sent = write(an, '离线写的')
  expect(an.isConnected()).toBe(false)
  await Promise.all([joined, sent])
  expect(im.act('bo').getChatroomInfo('chatroom1')).toMatchObject({ memberCount: 1 })
})

test('what was written in a room before a new start of the app arrives, and nobody stays there', async () => {
  const im = await start('an', 'bo')
  im.act('bo').joinChatroom('chatroom1')
  const storage = memoryStore()
  const before = phones.phone('an', { storage })
  void before.joinChatroom('chatroom1')
  void write(before, '离线写的')
  before.close()

  phones.phone('an', { storage })
  const bo = phones.phone('bo')
  await vi.waitFor(() => expect(bo.isConnected()).toBe(true))
  await bo.joinChatroom('chatroom1')
  await vi.waitFor(() => expect(shown(bo)).toEqual(['离线写的']))
  await vi.waitFor(() => expect(im.act('bo').getChatroomInfo('chatroom1')).toMatchObject({ memberCount: 1 }))
})

test('somebody is in a room as long as one of their phones is, and counts once', async () => {
  const im = await start('an', 'bo')
  const [an, bo] = [phones.phone('an'), phones.phone('bo')]
  const second = phones.phone('bo 1')
  await vi.waitFor(() => expect([an, bo, second].every((phone) => phone.isConnected())).toBe(true))
  for (const phone of [an, bo, second]) await phone.joinChatroom('chatroom1')
  const count = () => Reflect.get(im.act('an').getChatroomInfo('chatroom1'), 'memberCount')
  expect(count()).toBe(2)

  await second.quitChatroom('chatroom1')
  await write(an, '还在吗')
  await vi.waitFor(() => expect(shown(bo)).toEqual(['还在吗']))
  expect(count()).toBe(2)
  bo.disconnect(true)
  await vi.waitFor(() => expect(count()).toBe(1))
})
