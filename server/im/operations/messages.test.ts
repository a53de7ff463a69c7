import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { createImServer } from '..'
import { memoryStore } from '../../../src/base/platformStore'
import { recordIn } from '../../../src/base/recordIn'
import type { PhoneSocket } from '../../../src/host'
import { RECALL_NOTICE } from '../../../src/native/im/protocol'
import { phoneSocket } from '../../../tools/nodePhone'
import { run } from '../../base/sql'
import { testPhones } from '../testPhones'
import { testServer } from '../testServer'

type Phone = ReturnType<Awaited<ReturnType<typeof testPhones>>['phone']>

const to = (target: string) => ({ type: 0, target, line: 0 })
const text = (words: string) => ({ type: 1, searchableContent: words })

let server: ReturnType<typeof testServer>
let phones: Awaited<ReturnType<typeof testPhones>>

beforeEach(async () => {
  server = testServer('an', 'bo', 'cy')
  phones = await testPhones(server.im)
})
afterEach(() => phones.close())

/** A line that a test holds in its hands. */
function line() {
  const heard: string[] = []
  let socket: WebSocket | undefined
  let ends: PhoneSocket
  return {
    isOpen: true,
    /** frames that get lost, and the line with them */
    loses: ((): boolean => false) as (frame: string) => boolean,
    heard,
    hear: (frame: string) => ends.onMessage(frame),
    close() {
      this.isOpen = false
      socket?.terminate()
    },
    openSocket(host: string) {
      socket = new WebSocket(this.isOpen ? `ws://${host}/im` : 'ws://127.0.0.1:1')
      const inner = phoneSocket(socket)
      const own = socket
      ends = { ...inner, onOpen() {}, onMessage() {}, onClose() {} }
      const outer = ends
      inner.onOpen = () => outer.onOpen()
      inner.onClose = () => outer.onClose()
      inner.onMessage = (frame) => {
        if (this.loses(frame)) return own.terminate()
        heard.push(frame)
        outer.onMessage(frame)
      }
      return outer
    },
  }
}

/** A phone with the app on it. The same storage makes it the same phone after a reload. */
function open(userId: string, wire = line(), storage = memoryStore(), more = {}): Phone {
  const phone = phones.phone(userId, { openSocket: (host) => wire.openSocket(host), storage, ...more })
  for (const [type, flag] of [
    [1, 3],
    [3, 3],
    [RECALL_NOTICE, 1],
    [91, 4],
  ]) {
    phone.registerMessageFlag(type!, flag!)
  }
  return phone
}

const connected = (...all: Phone[]) =>
  vi.waitFor(() => expect(all.every((phone) => phone.isConnected())).toBe(true))

const send = (phone: Phone, target: string, content: object) =>
  phone.sendMessage(
    to(target),
    content as never,
    [],
    0,
    () => {},
    () => {},
  )

const unread = (phone: Phone, target: string) => phone.getConversationInfo(to(target)).unreadCount.unread
const words = (list: { content: { searchableContent?: string } }[]) =>
  list.map((it) => it.content.searchableContent)
const heard = (phone: Phone) =>
  phone.told.flatMap(([name, list]) => (name === 'onReceiveMessage' ? words(list) : []))

/** All messages, scrolled back to the first one. */
async function scrolledBack(phone: Phone, target: string) {
  let list = await phone.getMessagesV2(to(target), 0, true, 20, '')
  for (;;) {
    const page = await phone.getMessagesV2(to(target), list[0]?.messageId ?? 0, true, 20, '')
    if (!page.length) return words(list)
    list = [...page, ...list]
  }
}

test('a message whose confirmation got lost is there once', async () => {
  const wire = line()
  const an = open('an', wire)
  const bo = open('bo')
  await connected(an, bo)
  wire.loses = (frame) => frame.includes('"done"')
  const sent = send(an, 'bo', text('一次'))
  await vi.waitFor(() => expect(an.isConnected()).toBe(false))
  expect(an.getMessages(to('bo'), [], 0, true, 20, '')).toMatchObject([{ status: 0 }])
  wire.loses = () => false
  await sent
  expect(an.getMessages(to('bo'), [], 0, true, 20, '')).toMatchObject([{ status: 1, messageUid: '1' }])
  expect(await scrolledBack(an, 'bo')).toEqual(['一次'])
  expect(await scrolledBack(bo, 'an')).toEqual(['一次'])
  expect(heard(bo)).toEqual(['一次'])
})

test.each([
  ['nobody', {}, [1, 0, 0]],
  ['the reader', { mentionedType: 1, mentionedTargets: ['bo'] }, [0, 1, 0]],
  ['everybody', { mentionedType: 2 }, [0, 0, 1]],
])('a message that mentions %s is one unread message', async (_, mention, counts) => {
  const bo = open('bo')
  await connected(bo)
  server.im.send('an', to('bo'), { ...text('在吗'), ...mention })
  await vi.waitFor(() => expect(heard(bo)).toEqual(['在吗']))
  expect(Object.values(bo.getConversationInfo(to('an')).unreadCount)).toEqual(counts)
})

test('a text that is deleted while it is on its way does not arrive, or is recalled where it was read', async () => {
  server.im.send('cy', to('bo'), text('早'))
  const wire = line()
  const [an, bo] = [open('an', wire), open('bo')]
  await connected(an, bo)
  const lastOf = (phone: Phone, target: string) => phone.getMessages(to(target), [], 0, true, 20, '').at(-1)
  const list = () => bo.getConversationInfos([0], [0]).map(({ conversation }) => conversation.target)
  const deleteLast = () => an.deleteMessage(lastOf(an, 'bo')!.messageId)

  // The server gets both in one go.
  void send(an, 'bo', text('别看'))
  deleteLast()
  await send(an, 'bo', text('看这里'))
  await vi.waitFor(() => expect(heard(bo)).toEqual(['看这里']))
  expect(await scrolledBack(bo, 'an')).toEqual(['看这里'])
  expect(unread(bo, 'an')).toBe(1)

  // It has arrived, and only its sender doesn't know.
  wire.loses = (frame) => frame.includes('"done"')
  void send(an, 'bo', text('手滑'))
  await vi.waitFor(() => expect(heard(bo)).toEqual(['看这里', '手滑']))
  await vi.waitFor(() => expect(an.isConnected()).toBe(false))
  deleteLast()
  wire.loses = () => false
  await vi.waitFor(() => expect(lastOf(bo, 'an')!.content).toMatchObject({ type: RECALL_NOTICE }))
  expect(bo.told.some(([name]) => name === 'onRecallMessage')).toBe(true)
  expect(await scrolledBack(an, 'bo')).toEqual(['看这里'])
  expect(heard(an)).toEqual([])

  // Who was away doesn't find a trace of it.
  bo.disconnect()
  void send(an, 'bo', text('算了'))
  deleteLast()
  await send(an, 'cy', text('在吗'))
  bo.connect(phones.host, 'bo', 'bo')
  await connected(bo)
  expect(words([lastOf(bo, 'an')!])).toEqual([undefined])
  expect(list().sort()).toEqual(['an', 'cy'])
})

test('what was written without a connection outlasts a reload and arrives once, in order', async () => {
  const bo = open('bo')
  const wire = line()
  wire.isOpen = false
  const storage = memoryStore()
  const upload = vi.fn(async () => 'http://files/photo.jpg')
  const before = open('an', wire, storage)
  void send(before, 'bo', { type: 3, localMediaPath: 'file:///picked/1/photo.jpg' })
  for (const each of ['一', '二', '三']) void send(before, 'bo', text(each))
  before.close()

  const forgetFiles = vi.fn(async (_isNeeded: (path: string) => boolean) => {})
  const an = open('an', wire, storage, { upload, forgetFiles })
  an.initProto()
  const [isNeeded] = forgetFiles.mock.lastCall!
  expect(['photo', 'old'].map((name) => isNeeded(`file:///picked/1/${name}.jpg`))).toEqual([true, false])
  const written = () => an.getMessages(to('bo'), [], 0, true, 20, '')
  expect(written().map(({ status }) => status)).toEqual([0, 0, 0, 0])
  const ids = written().map(({ messageId }) => messageId)
  wire.isOpen = true
  an.comeBack()
  await vi.waitFor(() => expect(heard(bo)).toEqual([undefined, '一', '二', '三']))
  expect(upload).toHaveBeenCalledTimes(1)
  const [photo] = bo.getMessages(to('an'), [], 0, true, 20, '')
  expect(photo!.content).toEqual({ type: 3, remoteMediaUrl: 'http://files/photo.jpg', localMediaPath: '' })
  await vi.waitFor(() => expect(written().map(({ status }) => status)).toEqual([1, 1, 1, 1]))
  expect(written().map(({ messageId }) => messageId)).toEqual(ids)
  an.leave()
  await vi.waitFor(() => expect(storage.keys().join()).not.toContain('outbox'))
})

test('events that come again, in any order, change nothing', async () => {
  const wire = line()
  const bo = open('bo', wire)
  const an = open('an')
  await connected(an, bo)
  for (let n = 0; n < 20; n++) await send(an, 'bo', text(`${n}`))
  const [first] = an.getMessages(to('bo'), [], 0, true, 20, '')
  await an.recall(first!.messageUid)
  await vi.waitFor(() => expect(bo.getMessageByUid(first!.messageUid)!.content.type).toBe(RECALL_NOTICE))
  const known = bo.getMessages(to('an'), [], 0, true, 50, '')
  const told = bo.told.length
  for (const frame of wire.heard.slice(-20).reverse()) wire.hear(frame)
  await new Promise((resolve) => setTimeout(resolve))
  expect(bo.getMessages(to('an'), [], 0, true, 50, '')).toEqual(known)
  expect(bo.told.slice(told)).toEqual([])
  expect(unread(bo, 'an')).toBe(19)
})

test('a phone that was away for 500 messages counts them at once and scrolls back without a hole', async () => {
  const wire = line()
  const bo = open('bo', wire)
  await connected(bo)
  server.im.send('an', to('bo'), text('0'))
  await vi.waitFor(() => expect(unread(bo, 'an')).toBe(1))
  wire.close()
  await vi.waitFor(() => expect(bo.isConnected()).toBe(false))
  for (let n = 1; n <= 500; n++) server.im.send('an', to('bo'), text(`${n}`))
  wire.isOpen = true
  await connected(bo)
  expect(unread(bo, 'an')).toBe(501)
  expect(bo.told.filter(([name]) => name === 'onReceiveMessage')).toHaveLength(2)
  expect(await scrolledBack(bo, 'an')).toEqual(Array.from({ length: 501 }, (_, n) => `${n}`))
  expect(words(await bo.searchMessageByTypes(to('an'), '', [], true, 2, 1, ''))).toEqual(['498', '499'])
})

test('the app hears how many are unread after a clearing that missed the latest messages', async () => {
  const wire = line()
  const counts: number[] = []
  const bo: Phone = phones.phone('bo', { openSocket: wire.openSocket.bind(wire) }, () => {
    counts.push(unread(bo, 'an'))
  })
  bo.registerMessageFlag(1, 3)
  await connected(bo)
  server.im.send('an', to('bo'), text('0'))
  await vi.waitFor(() => expect(counts.at(-1)).toBe(1))
  wire.close()
  await vi.waitFor(() => expect(bo.isConnected()).toBe(false))
  bo.clearMessages(to('an'))
  for (let n = 1; n <= 60; n++) server.im.send('an', to('bo'), text(`${n}`))
  wire.isOpen = true
  bo.comeBack()
  await vi.waitFor(() => expect(counts.at(-1)).toBe(60))
})

test('a chat that is emptied up to a time keeps what has come since', async () => {
  const bo = open('bo')
  await connected(bo)
  const said = () => words(bo.getMessages(to('an'), [], 0, true, 20, ''))
  server.im.send('an', to('bo'), text('旧'))
  await vi.waitFor(() => expect(said()).toEqual(['旧']))
  const time = bo.getConversationInfo(to('an')).lastMessage!.timestamp
  await vi.waitFor(() => expect(Date.now()).toBeGreaterThan(time))
  server.im.send('an', to('bo'), text('新'))
  await vi.waitFor(() => expect(said()).toEqual(['旧', '新']))
  bo.clearMessagesByTime(to('an'), time)
  expect(said()).toEqual(['新'])
  await vi.waitFor(() => expect(unread(bo, 'an')).toBe(1))
})

test('a window that is closed during a burst of messages loses and doubles none', async () => {
  const storage = memoryStore()
  const wire = line()
  const before = open('an', wire, storage)
  await connected(before)
  const burst = Array.from({ length: 100 }, (_, n) => `${n}`)
  for (const each of burst) void send(before, 'bo', text(each))
  wire.close()
  before.close()
  const an = open('an', line(), storage)
  const bo = open('bo')
  await vi.waitFor(() => expect(unread(bo, 'an')).toBe(100))
  // The sender's phone hears of it a moment later.
  const last = async () => (await an.getMessagesV2(to('bo'), 0, true, 1, '')).at(-1)
  await vi.waitFor(async () => expect(await last()).toMatchObject({ status: 1 }))
  expect(await scrolledBack(an, 'bo')).toEqual(burst)
  expect(await scrolledBack(bo, 'an')).toEqual(burst)
})

test('two phones of one person stay the same', async () => {
  const android = open('an', line(), memoryStore(), { platform: 2 })
  const ios = open('an', line(), memoryStore(), { platform: 1 })
  const bo = open('bo')
  await connected(android, ios, bo)
  await send(android, 'bo', text('你好'))
  await send(bo, 'an', text('你也好'))
  await vi.waitFor(() => expect(heard(ios)).toEqual(['你好', '你也好']))
  await send(android, 'cvk_file_transfer', text('给自己'))
  await vi.waitFor(() => expect(heard(ios)).toContain('给自己'))
  expect(heard(android)).toEqual(['你也好'])
  expect([unread(android, 'bo'), unread(ios, 'bo')]).toEqual([1, 1])

  ios.clearUnreadStatus(to('bo'))
  android.setConversationDraft(to('bo'), '没写完')
  expect(unread(ios, 'bo')).toBe(0)
  await vi.waitFor(() => expect(unread(android, 'bo')).toBe(0))
  await vi.waitFor(() => expect(ios.getConversationInfo(to('bo')).draft).toBe('没写完'))
  for (const phone of [android, ios]) expect(phone.told.map(([name]) => name)).toContain('onSettingUpdate')
  await vi.waitFor(() => expect(bo.getConversationRead(to('an'))).toMatchObject([{ key: 'an' }]))
})

test('what a client may not do is refused, and costs nobody anything', async () => {
  const bo = open('bo')
  await connected(bo)
  server.im.send('cy', to('an'), text('秘密'))
  const stranger = new WebSocket(`ws://${phones.host}`)
  stranger.once('open', () => stranger.send('{"t":"hello"}'))
  await new Promise((resolve) => stranger.once('close', resolve))

  const socket = new WebSocket(`ws://${phones.host}`)
  const answers: { key?: number; code: number }[] = []
  socket.on('message', (data) => answers.push(...(JSON.parse(String(data)).done ?? [])))
  await new Promise((resolve) => socket.once('open', resolve))
  socket.send(JSON.stringify({ t: 'hello', token: 'an', platform: 2, clientId: 'x', seen: 0 }))
  let key = 2 ** 52
  const ask = (op: string, ...args: unknown[]) =>
    socket.send(JSON.stringify({ t: 'do', key: ++key, op, args }))

  socket.send('{"t":')
  socket.send('null')
  ask('noSuchThing')
  ask('constructor')
  ask('sendMessage')
  ask('sendMessage', to('bo'), null, [])
  ask('sendMessage', to('nobody'), text('x'), [])
  ask('sendMessage', { type: 1, target: 'foreign', line: 0 }, text('x'), [])
  ask('sendMessage', to('bo'), text('x'.repeat(2_000_000)), [])
  ask('sendMessage', to('bo'), { type: 1, searchableContent: {} }, [])
  ask('sendMessage', to('bo'), { type: 90, content: 'forged tip' }, [])
  ask('sendMessage', to('bo'), { type: RECALL_NOTICE, content: 'cy', binaryContent: 'MQ==' }, [])
  ask('getMessages', to('bo'), { count: 'many' })
  // deeper than the database reads
  const deep = JSON.parse(`${'['.repeat(2000)}${']'.repeat(2000)}`)
  ask('sendMessage', to('bo'), { ...text('x'), extra: deep }, [])
  const refused = 14
  ask('sendMessage', to('bo'), { ...text('真的'), from: 'cy', deep }, [])
  await vi.waitFor(() => expect(answers).toHaveLength(refused + 1))
  expect(answers.filter(({ code }) => !code)).toHaveLength(1)
  await vi.waitFor(() =>
    expect(bo.getMessages(to('an'), [], 0, true, 20, '')).toMatchObject([{ from: 'an' }]),
  )
  expect(unread(bo, 'an')).toBe(1)
  expect(bo.getConversationInfos([0, 1, 2, 3], [0])).toHaveLength(1)
  socket.close()
  await connected(open('bo'))
})

test('nobody outside a group learns who reads it, or tells it of own reading', async () => {
  const group = {
    type: 1,
    target: server.im.act('an').createGroup('', 2, '读书', '', '', ['bo'], ''),
    line: 0,
  }
  const [an, bo, cy] = [open('an'), open('bo'), open('cy')]
  await connected(an, bo, cy)
  for (const phone of [bo, cy]) {
    server.im.send('an', group, text('早'))
    phone.setConversationDraft(group, '早')
    phone.clearUnreadStatus(group)
    phone.getConversationRead(group)
  }
  await vi.waitFor(() => expect(an.getConversationRead(group)).toMatchObject([{ key: 'bo' }]))
  const reads = server.im.act('cy').getConversationRead
  expect(reads(group)).toEqual([])
  server.im.act('cy').readConversation(group, 9999)
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(an.getConversationRead(group)).toHaveLength(1)
})

test('a conversation that was put away comes back with what was said last', async () => {
  server.im.send('bo', to('an'), text('早'))
  server.im.act('an').removeConversation(to('bo'), 9999, false)
  const wire = line()
  const an = open('an', wire)
  await connected(an)
  expect(an.getConversationInfos([0], [0])).toEqual([])
  an.setConversationTimestamp(to('bo'), '1')
  const listed = () => an.getConversationInfos([0], [0]).map((info) => info.lastMessage!.content)
  expect(listed()).toEqual([text('早')])

  wire.close()
  await vi.waitFor(() => expect(an.isConnected()).toBe(false))
  an.removeConversation(to('bo'), false)
  server.im.send('bo', to('an'), text('还在吗'))
  wire.isOpen = true
  an.comeBack()
  await connected(an)
  await vi.waitFor(() => expect(an.told.at(-1)).toEqual(['onSettingUpdate']))
  expect(listed()).toEqual([text('还在吗')])
})

test('a phone whose clock is ahead puts no conversation above those that come after it', () => {
  server.im.act('an').setConversationTimestamp(to('bo'), Date.now() + 1e10)
  server.im.send('cy', to('an'), text('早'), Date.now() + 1)
  const [latest] = server.state('an').conversations.sort((a, b) => b.timestamp - a.timestamp)
  expect(latest!.conversation.target).toBe('cy')
})

test('a server that goes on with older data gives no number twice', () => {
  const { db, im } = server
  const seen = [1, 2, 3].map((n) => Number(im.send('an', to('bo'), text(`${n}`))))
  db.exec('DELETE FROM message WHERE uid > 1; DELETE FROM copy WHERE uid > 1; UPDATE counter SET value = 1')
  const restored = createImServer(db, { byImToken: () => undefined, imTokenEnd: () => -5, signOut() {} })
  expect(Number(restored.send('an', to('bo'), text('4')))).toBeGreaterThan(Math.max(...seen))
  restored.close()
})

test('only those who hold a copy read a message; what a recalled one said, only its sender', async () => {
  const [an, bo, cy] = [open('an'), open('bo'), open('cy')]
  await connected(an, bo, cy)
  const [uid] = await send(an, 'bo', text('只说给你听'))
  expect(await cy.getRemoteMessage(uid)).toEqual([])
  await expect(cy.recall(uid)).rejects.toBe(17)
  await expect(bo.recall(uid)).rejects.toBe(5)
  await expect(bo.deleteRemoteMessage(uid)).rejects.toBe(5)

  await an.sendMessage(
    to('bo'),
    text('偷偷说'),
    ['cy'],
    0,
    () => {},
    () => {},
  )
  expect(cy.getConversationInfos([0], [0])).toEqual([])

  await an.recall(uid)
  const said = async (phone: Phone) => JSON.parse((await phone.getRemoteMessage(uid))[0]!.content.extra!).sc
  expect(await said(an)).toBe('只说给你听')
  expect(await said(bo)).toBeUndefined()
  expect(await bo.searchMessage(to('an'), '只说', '')).toEqual([])
  expect(unread(bo, 'an')).toBe(0)
  await vi.waitFor(() => expect(bo.told).toContainEqual(['onRecallMessage', 'an', Number(uid)]))
})

test('one takes back the own words for a minute, and whoever runs a group takes back all', () => {
  const group = {
    type: 1,
    target: server.im.act('an').createGroup('', 2, '读书', '', '', ['bo'], ''),
    line: 0,
  }
  const now = Date.now()
  const written = (ago: number) => Number(server.im.send('bo', group, text('早'), now - ago))
  server.im.act('bo').recall(written(59_000))
  expect(() => server.im.act('bo').recall(written(80_000))).toThrow('5')
  expect(() => server.im.act('bo').deleteRemoteMessage(written(80_000))).toThrow('5')
  server.im.act('an').recall(written(80_000))
})

test('a refused message stays until the user deletes it, also over a reload', async () => {
  const storage = memoryStore()
  const before = open('an', line(), storage)
  await connected(before)
  server.im.act('bo').setBlackList('an', true)
  await expect(send(before, 'bo', text('在吗'))).rejects.toBe(7)
  before.close()

  const an = open('an', line(), storage)
  await connected(an)
  const [failed] = an.getMessages(to('bo'), [], 0, true, 20, '')
  expect(failed).toMatchObject({ status: 2, content: text('在吗') })
  server.im.act('bo').setBlackList('an', false)
  expect(an.deleteMessage(failed!.messageId)).toBe(true)
  await send(an, 'bo', failed!.content)
  expect(await scrolledBack(an, 'bo')).toEqual(['在吗'])
  expect(an.getMessages(to('bo'), [], 0, true, 20, '')).toMatchObject([{ status: 1 }])
})

test('a phone that keeps what it can no longer read or send still connects and sends', async () => {
  const storage = memoryStore()
  for (const [i, spoilt] of ['{"key":', 'null'].entries()) storage.set(`im-outbox:a:an:${i}`, spoilt)
  const wire = line()
  const [an, bo] = [open('an', wire, storage), open('bo')]
  await connected(an, bo)
  an.setConversationDraft(to('bo'), '长'.repeat(2_000_000))
  await expect(an.setUserSetting('1000', '', '长'.repeat(2_000_000))).rejects.toBe(7)
  await Promise.all([send(an, 'bo', text('一')), send(bo, 'an', text('二'))])
  expect(wire.heard.filter((frame) => frame.includes('"state"'))).toHaveLength(1)
})

test('without a connection the user goes on reading, writing drafts and tidying up', async () => {
  const wire = line()
  const an = open('an', wire)
  const bo = open('bo')
  for (const each of ['一', '二', '三']) server.im.send('bo', to('an'), text(each))
  server.im.send('cy', to('an'), text('四'))
  await connected(an, bo)
  wire.close()
  await vi.waitFor(() => expect(an.isConnected()).toBe(false))

  const [first] = an.getMessages(to('bo'), [], 0, true, 20, '')
  an.deleteMessage(first!.messageId)
  an.clearUnreadStatus(to('bo'))
  an.setConversationDraft(to('bo'), '草稿')
  an.removeConversation(to('cy'), true)
  await expect(send(an, 'bo', { type: 91, content: '0' })).rejects.toBe(1)
  await expect(an.setFavGroup('team', true)).rejects.toBe(1)
  await an.setConversationTop(to('bo'), 1)
  await an.setConversationSlient(to('bo'), true)
  server.im.send('bo', to('an'), text('五'))
  // on its way when its conversation is put away
  void send(an, 'cvk_file_transfer', text('六'))
  an.removeConversation(to('cvk_file_transfer'), false)

  const expected = {
    isTop: 1,
    isSilent: true,
    draft: '草稿',
    lastMessage: { content: text('五') },
    unreadCount: { unread: 1 },
  }
  wire.isOpen = true
  an.comeBack()
  await connected(an)
  for (let again = 0; again < 2; again++) {
    expect(an.getConversationInfos([0], [0])).toMatchObject([expected])
    expect(words(await an.getMessagesV2(to('bo'), 0, true, 20, ''))).toEqual(['二', '三', '五'])
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
  expect(await scrolledBack(an, 'cy')).toEqual([])
  expect(heard(bo)).toEqual(['五'])
})

test('what waited for a line leaves alone what another phone has set since, and loses no text', async () => {
  // One does it a second after the other, however long a busy machine takes to hear of it.
  let later = 0
  const now = vi.spyOn(Date, 'now')
  now.mockImplementation(() => Math.floor(performance.timeOrigin + performance.now()) + later)
  onTestFinished(() => now.mockRestore())
  const wire = line()
  const android = open('an', wire)
  const ios = open('an', line(), memoryStore(), { platform: 1 })
  await connected(android, ios)
  const row = (phone: Phone, target: string) => {
    const { draft, isTop, isSilent } = phone.getConversationInfo(to(target))
    return [recordIn(draft).content ?? draft, isTop, isSilent]
  }
  const away = async (work: () => unknown) => {
    wire.close()
    await vi.waitFor(() => expect(android.isConnected()).toBe(false))
    await work()
    wire.isOpen = true
    android.comeBack()
    await connected(android)
  }
  const set = (phone: Phone, target: string, draft: string, top: number) => {
    phone.setConversationDraft(to(target), draft)
    void phone.setConversationTop(to(target), top)
    void phone.setConversationSlient(to(target), !!top)
  }
  await away(async () => {
    set(android, 'bo', '旧的', 1)
    set(android, 'cy', '只在这里', 1)
    later += 1000
    set(ios, 'bo', '新的', 0)
    set(ios, 'cy', '好的', 0)
    ios.setConversationDraft(to('cy'), '')
    await vi.waitFor(() => expect(server.state('an').conversations).toHaveLength(2))
  })
  for (const phone of [android, ios]) {
    await vi.waitFor(() => expect(row(phone, 'bo')).toEqual(['新的\n旧的', 0, false]))
    await vi.waitFor(() => expect(row(phone, 'cy')).toEqual(['只在这里', 0, false]))
  }
  // What was set later has waited too, and counts.
  await away(async () => {
    set(ios, 'bo', '更新的', 0)
    await vi.waitFor(() => expect(JSON.stringify(server.state('an'))).toContain('更新的'))
    later += 1000
    set(android, 'bo', '最新的', 1)
  })
  for (const phone of [android, ios]) {
    await vi.waitFor(() => expect(row(phone, 'bo')).toEqual(['更新的\n最新的', 1, true]))
  }
})

test('what was set while the clock was ahead can be changed once it is right', async () => {
  const an = open('an')
  await connected(an)
  void an.setConversationSlient(to('bo'), true)
  await vi.waitFor(() => expect(server.state('an').conversations).toMatchObject([{ isSilent: true }]))
  run(server.db, `UPDATE lastSet SET time = ?, phone = 'another'`, Date.now() + 600_000)
  void an.setConversationSlient(to('bo'), false)
  await vi.waitFor(() => expect(server.state('an').conversations).toMatchObject([{ isSilent: false }]))
})

test('a sign-in that another phone replaced ends and is not tried again', async () => {
  const an = open('an')
  await connected(an)
  server.im.endSession('an', -7)
  await vi.waitFor(() => expect(an.getConnectionStatus()).toBe(-7))
  an.comeBack()
  expect(an.getConnectionStatus()).toBe(-7)
  an.connect(phones.host, 'an', 'an')
  await connected(an)
  an.disconnect()
  expect(an.getConnectionStatus()).toBe(-1)
  expect(an.getUserId()).toBe('')
})

test('files are found by conversation, sender and name', async () => {
  const [an, bo] = [open('an'), open('bo')]
  await connected(an, bo)
  const file = (name: string) => ({
    type: 5,
    searchableContent: name,
    content: '12',
    remoteMediaUrl: `http://f/${name}`,
  })
  for (const name of ['a.pdf', 'b.pdf']) server.im.send('an', to('bo'), file(name))
  server.im.send('bo', to('an'), file('c.txt'))
  server.im.send('cy', to('an'), file('d.txt'))
  const names = (list: { name: string }[]) => list.map(({ name }) => name)
  expect(names(await an.getConversationFiles(to('bo'), '', '0', 20))).toEqual(['c.txt', 'b.pdf', 'a.pdf'])
  expect(names(await an.getMyFiles('0', 1))).toEqual(['b.pdf'])
  expect(names(await an.searchFiles('TXT', null, '', '0', 20))).toEqual(['d.txt', 'c.txt'])
  expect(await bo.getMyFiles('0', 20)).toMatchObject([
    { userId: 'bo', name: 'c.txt', url: 'http://f/c.txt', size: 12 },
  ])
})

test('who is blocked speaks to all in a group, but not to her alone', () => {
  const { im, state } = server
  im.act('cy').createGroup('g', 2, '徒步', '', '', ['an', 'bo'], '')
  im.act('an').setBlackList('bo', true)
  const group = { type: 1, target: 'g', line: 0 }
  im.act('bo').sendMessage(group, text('大家好'), [])
  im.act('bo').sendMessage(group, text('只给你'), ['an', 'cy'])
  const heard = (who: string) =>
    state(who).messages.flatMap((row) => ('content' in row && row.content.searchableContent) || [])
  expect([heard('an'), heard('cy')]).toEqual([['大家好'], ['大家好', '只给你']])
  expect(state('cy').messages.at(-1)).toMatchObject({ content: { to: ['an', 'cy'] } })
})
