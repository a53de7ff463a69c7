import { afterEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { type KeyValueStore, memoryStore } from '../../src/base/platformStore'
import type { PhoneSocket } from '../../src/host'
import { type nodePhone, phoneSocket } from '../../tools/nodePhone'
import { updateUser } from '../accounts/users'
import { openChannel } from './operations/channels'
import { switchOff, testPhones } from './testPhones'
import { testServer } from './testServer'

type Phone = ReturnType<Awaited<ReturnType<typeof testPhones>>['phone']>

const chat = (target: string) => ({ type: 0, target, line: 0 })
const text = (words: string) => ({ type: 1, searchableContent: words })

let phones: Awaited<ReturnType<typeof testPhones>>
afterEach(() => phones.close())

function opened(storage = memoryStore(), given: Parameters<typeof nodePhone>[0] = {}) {
  const phone = phones.phone('me', { storage, ...given })
  phone.registerMessageFlag(1, 3)
  return phone
}
const connected = (phone: Phone) => vi.waitFor(() => expect(phone.isConnected()).toBe(true))

const noLine = { openSocket: (): PhoneSocket => ({ send() {}, close() {}, onOpen() {}, onMessage() {}, onClose() {} }) } // prettier-ignore

/** A phone that gets no line, once it has found what it knows: then it says again how things stand. */
async function inTunnel(storage: KeyValueStore, given = {}) {
  const phone = opened(storage, { ...noLine, ...given })
  await vi.waitFor(() => expect(phone.told.filter(([name]) => name === 'onConnectionStatusChange')).toHaveLength(2)) // prettier-ignore
  return phone
}

const said = (phone: Phone) =>
  phone
    .getMessages(chat('an'), [], 0, true, 99, '')
    .map(({ content, status }) => `${content.searchableContent}${status ? '' : '…'}`)

/** The phone of somebody to whom a friend has written, after the app was closed. */
async function usedPhone() {
  const { im } = testServer('me', 'an')
  phones = await testPhones(im)
  for (const words of ['一', '二', '三']) im.send('an', chat('me'), text(words))
  const storage = memoryStore()
  const phone = opened(storage)
  await connected(phone)
  await switchOff(phone, storage)
  return { im, storage }
}

test('without a line the phone knows what it knew, and what is done then is true later', async () => {
  const { im, storage } = await usedPhone()
  const off = await inTunnel(storage)
  expect(said(off)).toEqual(['一', '二', '三'])
  expect(off.getUserInfo('an', false, '')).toMatchObject({ displayName: 'an' })
  expect(off.getConversationInfo(chat('an')).unreadCount.unread).toBe(3)
  const hit = { marchedCount: 1, marchedMessage: { content: text('二') } }
  expect(await off.searchConversation('二', [0], [0])).toMatchObject([hit])
  expect(await off.searchMessageByTypes(chat('an'), '二', [], true, 9, 0, '')).toHaveLength(1)
  expect(await off.searchMessageByTypes(chat('an'), '二', [], true, 9, 9, '')).toEqual([])
  off.clearUnreadStatus(chat('an'))
  off.deleteMessage(off.getMessages(chat('an'), [], 0, true, 1, '')[0]!.messageId)
  void off.sendMessage(chat('an'), text('四'), [], 0, vi.fn(), vi.fn())
  off.close()

  const later = await inTunnel(storage)
  expect(said(later)).toEqual(['一', '二', '四…'])
  later.close()
  const on = opened(storage)
  await connected(on)
  await vi.waitFor(() => expect(said(on)).toEqual(['一', '二', '四']))
  const fresh = opened()
  await connected(fresh)
  expect([said(fresh), fresh.getConversationInfo(chat('an')).unreadCount.unread]).toEqual([said(on), 0])
  expect(im.changes('an', 0)).toContain('四')
})

test('what the user has cleared is not on the phone any more, and the chat is known to be empty', async () => {
  const { im, storage } = await usedPhone()
  const phone = opened(storage)
  await connected(phone)
  phone.clearMessages(chat('an'))
  await vi.waitFor(() => expect(im.changes('me', 0)).not.toContain('三'))
  await switchOff(phone, storage)
  expect(storage.keys().map((key) => storage.get(key)).join()).not.toContain('三') // prettier-ignore
  im.send('an', chat('me'), text('四'))
  const later = opened(storage)
  await connected(later)
  expect(said(later)).toEqual(['四'])
})

test('people whom one has only come across keep their names without a line', async () => {
  const { im } = testServer('me', 'an')
  phones = await testPhones(im)
  im.act('me').setUserSetting('1000', '', '1')
  const storage = memoryStore()
  const name = (phone: Phone) => phone.getUserInfo('an', false, '')?.displayName
  for (let starts = 0; starts < 3; starts++) {
    const phone = opened(storage)
    await connected(phone)
    if (!starts) await phone.getUserInfoEx('an', true)
    await switchOff(phone, storage)
    const off = await inTunnel(storage)
    expect(name(off)).toBe('an')
    off.close()
  }
})

test('what came while the app was off is told to nobody as news, and is there', async () => {
  const { im, storage } = await usedPhone()
  im.send('an', chat('me'), text('四'))
  im.act('an').sendFriendRequest('me', '', '')
  const phone = opened(storage)
  await connected(phone)
  expect(said(phone)).toEqual(['一', '二', '三', '四'])
  expect(phone.getUnreadFriendRequestStatus()).toBe(1)
  im.send('an', chat('me'), text('五'))
  const heard = () =>
    phone.told.flatMap(([name, list]) => (/^on(ReceiveMessage|FriendRequest)/.test(name) ? list : []))
  await vi.waitFor(() => expect(heard()).toMatchObject([{ content: text('五') }]))
})

test.each<[string, (storage: KeyValueStore) => void, object?]>([
  ['has been cut off', (storage) => storage.set('~im', '{"form":')],
  ['was written by another build', (storage) => storage.set('~im', '{"form":"0"}')],
  ['lacks a part', (storage) => storage.set('~im 0', '{"messages":[nu')],
  ['holds rows that are none', (storage) => storage.set('~im 0', '{"messages":[{}]}')],
  ['was kept while the phone had the IM module', () => {}, { overHttp: true }],
])('a copy that %s is as good as none', async (_, spoil, now) => {
  const { storage } = await usedPhone()
  spoil(storage)
  expect((await inTunnel(storage, now)).getConversationInfos([0], [0])).toEqual([])
  const phone = opened(storage, now)
  await connected(phone)
  expect(said(phone)).toEqual(['一', '二', '三'])
})

test('what another build has kept goes when this one keeps its own', async () => {
  const { storage } = await usedPhone()
  storage.set('~im', '{"form":"0"}')
  storage.set('~im 7', '{"messages":[{}]}')
  const phone = opened(storage)
  await connected(phone)
  phone.leave()
  await vi.waitFor(() =>
    expect(storage.keys().filter((key) => key.startsWith('~'))).toEqual(['~im', '~im 0']),
  )
})

test('new data under the same phone takes the place of what was known', async () => {
  const { storage } = await usedPhone()
  phones.close()
  const { im } = testServer('me', 'an')
  phones = await testPhones(im)
  for (const words of ['新一', '新二', '新三', '新四', '新五']) im.send('an', chat('me'), text(words))
  const phone = opened(storage)
  await connected(phone)
  expect(said(phone)).toEqual(['新一', '新二', '新三', '新四', '新五'])
  expect(phone.told).toContainEqual(['onSettingUpdate'])
})

test('whoever finds a phone from which somebody has signed out finds no messages there', async () => {
  const { storage } = await usedPhone()
  const phone = await inTunnel(storage)
  expect(storage.keys().join()).toContain('~')
  phone.disconnect()
  expect(storage.keys().map((key) => storage.get(key))).toEqual([phone.getClientId()])
})

test('what waits for a line lists nothing on a phone that knows nobody yet', async () => {
  const { storage } = await usedPhone()
  const before = await inTunnel(storage)
  void before.sendMessage(chat('an'), text('四'), [], 0, vi.fn(), vi.fn())
  before.disconnect()
  expect((await inTunnel(storage)).getConversationInfos([0], [0])).toEqual([])
  const phone = opened(storage)
  await connected(phone)
  await vi.waitFor(() => expect(said(phone)).toEqual(['一', '二', '三', '四']))
})

test('a message that has just arrived is there after the app was killed, also without a line', async () => {
  const { im, storage } = await usedPhone()
  const phone = opened(storage)
  await connected(phone)
  await phone.sendMessage(chat('an'), text('四'), [], 0, vi.fn(), vi.fn())
  phone.close()
  expect(said(await inTunnel(storage))).toEqual(['一', '二', '三', '四…'])
  const again = opened(storage)
  await connected(again)
  await vi.waitFor(() => expect(said(again)).toEqual(['一', '二', '三', '四']))
  expect(im.changes('an', 0)!.split('四')).toHaveLength(2)
})

test('what another phone has recalled is not told again by the answer that comes late', async () => {
  const { im, storage } = await usedPhone()
  const phone = opened(storage)
  await connected(phone)
  const [uid] = await phone.sendMessage(chat('an'), text('四'), [], 0, vi.fn(), vi.fn())
  phone.close()
  im.act('me').recall(Number(uid))
  const again = opened(storage)
  const sent = () => again.told.find(([name]) => name === 'onSendSuccess')
  await vi.waitFor(() => expect(sent()).toBeDefined())
  expect(JSON.stringify(sent())).not.toContain('"searchableContent":"四"')
})

test('a copy for which there is no room costs the phone nothing but the copy', async () => {
  const { storage } = await usedPhone()
  const full = { ...storage }
  full.set = (key, value) => {
    if (key.startsWith('~')) throw new Error('the quota is exceeded')
    storage.set(key, value)
  }
  const phone = opened(full)
  await connected(phone)
  await phone.sendMessage(chat('an'), text('四'), [], 0, vi.fn(), vi.fn())
  phone.leave()
  await vi.waitFor(() => expect(storage.keys()).toEqual(['im-client:a']))
  phone.close()
  const again = opened(storage)
  await connected(again)
  expect(said(again)).toEqual(['一', '二', '三', '四'])
})

test('without a line nobody has read what is not on the phone', async () => {
  const { im } = testServer('me', 'an')
  phones = await testPhones(im)
  for (let n = 0; n < 2; n++) im.send('an', chat('me'), text(`${n}`))
  for (let n = 0; n < 60; n++) im.act('an').createGroup(`g${n}`, 2, `${n}`, '', '', ['me'], '')
  const storage = memoryStore()
  const phone = opened(storage)
  await connected(phone)
  await switchOff(phone, storage)
  const off = await inTunnel(storage)
  off.clearUnreadStatus(chat('an'))
  const unread = (phone: Phone) => phone.getConversationInfo(chat('an')).unreadCount.unread
  expect([said(off), unread(off)]).toEqual([['1'], 2])
})

test('what stood before deleted messages is asked for until it has come, also by the next start', async () => {
  const { im, storage } = await usedPhone()
  const last = Array.from({ length: 20 }, () => Number(im.send('an', chat('me'), text('四'))))
  for (let n = 0; n < 50; n++) im.act('an').createGroup(`g${n}`, 2, `${n}`, '', '', ['me'], '')
  const deaf = (host: string) => {
    const socket = phoneSocket(new WebSocket(`ws://${host}/im`))
    const { send } = socket
    return Object.assign(socket, { send: (said: string) => said.includes('getMessages') || send(said) })
  }
  const phone = opened(storage, { openSocket: deaf })
  await connected(phone)
  phone.leave()
  for (const uid of last) im.act('me').deleteMessage(chat('an'), uid)
  await vi.waitFor(() => expect(said(phone)).toEqual([]))
  phone.leave()
  phone.close()
  const again = opened(storage)
  await connected(again)
  await vi.waitFor(() => expect(said(again)).toEqual(['一', '二', '三']))
})

test('however much somebody has been sent, what is kept of it stays small', async () => {
  const { im } = testServer('me', 'an')
  phones = await testPhones(im)
  const long = { ...text('长'.repeat(20_000)), extra: 'x'.repeat(100_000) }
  for (let n = 0; n < 100; n++) {
    im.act('an').createGroup(`g${n}`, 2, `${n}`, '', '', ['me'], '')
    for (let again = 0; again < 3; again++) im.send('an', { type: 1, target: `g${n}`, line: 0 }, long)
  }
  const storage = memoryStore()
  const phone = opened(storage)
  await connected(phone)
  for (const { conversation } of phone.getConversationInfos([1], [0])) {
    await phone.getMessagesV2(conversation, 0, true, 20, '')
  }
  await switchOff(phone, storage)
  const kept = storage.keys().map((key) => storage.get(key)).join('') // prettier-ignore
  expect(kept.length).toBeLessThan(500_000)
  const off = await inTunnel(storage)
  expect(off.getConversationInfos([1], [0]).map(({ lastMessage }) => lastMessage?.content.searchableContent?.length)).toEqual(Array(100).fill(1000)) // prettier-ignore
})

test('what has ended while the app was off is over, and nobody keeps an old name for that', async () => {
  const { im, db } = testServer('me', 'an', 'bo')
  phones = await testPhones(im)
  openChannel(db, { id: 'news', name: '', portrait: '', desc: '', owner: 'an' }, ['me'])
  const group = im.act('an').createGroup('', 2, '周末', '', '', ['me', 'bo'], '')
  im.send('bo', { type: 1, target: group, line: 0 }, text('早'))
  const storage = memoryStore()
  const before = opened(storage)
  await connected(before)
  await switchOff(before, storage)
  im.act('me').listenChannel('news', false)
  updateUser(db, 'bo', { displayName: '新名' })
  im.userChanged('bo')
  im.act('me').quitGroup(group)
  const phone = opened(storage)
  await connected(phone)
  expect(phone.getListenedChannels()).toEqual([])
  await vi.waitFor(() => expect(phone.getUserInfo('bo', false, '')).toMatchObject({ displayName: '新名' }))
})
