import { afterEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { memoryStore } from '../../src/base/platformStore'
import { NEWEST_MESSAGES, RECALL_NOTICE } from '../../src/native/im/protocol'
import { type nodePhone, phoneSocket } from '../../tools/nodePhone'
import { switchOff, testPhones } from './testPhones'
import { testServer } from './testServer'

type Phone = ReturnType<Awaited<ReturnType<typeof testPhones>>['phone']>

const chat = (target: string) => ({ type: 0, target, line: 0 })
const club = (target: string) => ({ type: 1, target, line: 0 })
const text = (words: string) => ({ type: 1, searchableContent: words })

let phones: Awaited<ReturnType<typeof testPhones>>
afterEach(() => phones.close())

async function opened(userId: string, ...given: Parameters<typeof nodePhone>) {
  const phone = phones.phone(userId, ...given)
  for (const [type, flag] of [[1, 3], [RECALL_NOTICE, 1], [104, 1], [107, 1]]) phone.registerMessageFlag(type!, flag!) // prettier-ignore
  await connected(phone)
  return phone
}
const connected = (phone: Phone) => vi.waitFor(() => expect(phone.isConnected()).toBe(true))

async function away(phone: Phone, work: () => void) {
  phone.cut()
  await vi.waitFor(() => expect(phone.isConnected()).toBe(false))
  work()
  phone.comeBack()
  await connected(phone)
  return phone
}

/** All that the app can ask of a phone, except how far back it holds messages. */
async function knowledge(phone: Phone, people: string[], groups: string[]) {
  const inOrder = <T>(list: T[]) => list.map((one) => JSON.stringify(one)).sort()
  const chats = phone.getConversationInfos([0, 1, 2, 3], [0])
  return {
    people: people.map((id) => phone.getUserInfo(id, false, '')),
    friends: inOrder(phone.getMyFriendList()),
    blocked: people.filter((id) => phone.isBlackListed(id)),
    requests: inOrder([...phone.getIncommingFriendRequest(), ...phone.getOutgoingFriendRequest()]),
    settings: inOrder(phone.getUserSettings(1000)),
    groups: groups.map((id) => phone.getGroupInfo(id, false)),
    members: groups.map((id) => inOrder(phone.getGroupMembers(id))),
    channels: inOrder(phone.getListenedChannels()),
    chats: inOrder(chats),
    messages: await Promise.all(
      chats.map(async ({ conversation }) => [
        conversation.target,
        await phone.getMessagesV2(conversation, 0, true, 50, ''),
      ]),
    ).then(inOrder),
  }
}

/** The app was closed meanwhile, and goes on from what its phone has kept. */
async function off(phone: Phone, work: () => void) {
  await switchOff(phone, storage)
  work()
  return opened('me', { storage })
}
let storage = memoryStore()

test.each([
  ['comes back', away],
  ['is switched on', off],
])('a phone that %s after any change knows what a new one knows', async (_, during) => {
  const people = ['me', 'an', 'bo', 'cy', 'di', 'el', 'fu']
  const { im, db } = testServer(...people)
  phones = await testPhones(im)
  const as = im.act
  const groups = ['old', 'left', 'lost', 'again', 'new', 'gone']
  const befriend = (one: string, other: string) => {
    as(one).sendFriendRequest(other, '你好', '')
    as(other).handleFriendRequest(one, true)
  }
  const say = (from: string, to: object, words: string) => Number(im.send(from, to as never, text(words)))
  db.exec(`INSERT INTO channel (channelId, name, portrait, "desc", owner, status, extra, updateDt, v)
    VALUES ('news', '新闻', '', '', 'an', 0, '', 0, 0), ('jokes', '笑话', '', '', 'an', 0, '', 0, 0)`)
  as('me').listenChannel('jokes', true)
  befriend('me', 'an')
  befriend('me', 'bo')
  as('cy').sendFriendRequest('me', '', '')
  for (const id of ['old', 'left', 'lost', 'again', 'gone'])
    as('an').createGroup(id, 2, id, '', '', ['me', 'bo', 'cy'], '')
  as('an').kickoffMembers('again', ['me'])
  as('an').addMembers('old', ['fu'], '')
  say('fu', club('old'), '大家好')
  const [recalled, deleted] = [say('an', chat('me'), '说错了'), say('an', chat('me'), '不看')]
  for (let n = 0; n < 5; n++) say('bo', chat('me'), `早 ${n}`)
  storage = memoryStore()
  let back = await opened('me', { storage })

  const changes: (() => void)[] = [
    () => as('an').modifyMyInfo(0, '小安'),
    () => as('el').modifyMyInfo(0, '不认识'),
    () => as('me').handleFriendRequest('cy', true),
    () => as('di').sendFriendRequest('me', '我是小迪', ''),
    () => as('me').setFriendAlias('bo', '老波'),
    () => as('me').deleteFriend('an'),
    () => as('me').setBlackList('an', true),
    () => as('me').setUserSetting('1000', 'k', 'v'),
    () => as('me').listenChannel('news', true),
    () => as('me').listenChannel('jokes', false),
    () => as('an').createGroup('new', 2, '新群', '', '{}', ['bo', 'cy', 'di'], ''),
    () => as('bo').addMembers('new', ['me'], ''),
    () => as('me').quitGroup('left'),
    () => as('an').kickoffMembers('lost', ['bo', 'me']),
    () => as('an').kickoffMembers('again', ['bo']),
    () => as('cy').addMembers('again', ['me', 'el'], ''),
    () => as('an').dismissGroup('gone'),
    () => as('an').modifyGroupInfo('old', 0, '老朋友'),
    () => as('an').transferGroup('old', 'bo'),
    () => as('fu').quitGroup('old'),
    () => as('fu').modifyMyInfo(0, '走了的人'),
    () => as('cy').quitGroup('old'),
    () => as('an').addMembers('old', ['cy'], ''),
    () => as('an').recall(recalled),
    () => as('me').deleteMessage(chat('an'), deleted),
    () => as('me').clearMessages(chat('cy'), 9999),
    () => as('me').setConversationTop(chat('bo'), 1),
    () => as('me').setConversationDraft(chat('bo'), '没写完'),
    () => as('me').readConversation(chat('bo'), 9999),
    () => as('me').removeConversation(chat('an'), 9999, false),
    () => void say('bo', chat('me'), '在吗'),
    () => void say('me', chat('bo'), '在'),
    () => void say('bo', club('old'), '长'.repeat(5000)),
    () => { for (let n = 0; n < 2 * NEWEST_MESSAGES; n++) say('cy', club('old'), `${n}`) }, // prettier-ignore
  ]
  const differing = async () => {
    const fresh = await opened('me')
    // People who have nothing to do with the user any more are asked for when they are looked up.
    await vi.waitFor(async () => {
      const [known, expected] = await Promise.all(
        [back, fresh].map((phone) => knowledge(phone, people, groups)),
      )
      expect(known).toEqual(expected)
    })
    fresh.disconnect()
  }
  for (const change of changes) back = await during(back, change)
  await differing()
  back = await during(back, () => changes.forEach((change) => { try { change() } catch {} })) // prettier-ignore
  await differing()
})

test('nobody is locked out by somebody who fills groups with the longest messages', async () => {
  const { im, state } = testServer('me', 'an')
  phones = await testPhones(im)
  const long = { type: 1, searchableContent: '长'.repeat(20_000), extra: 'x'.repeat(200_000) }
  for (let n = 0; n < 30; n++) {
    im.act('an').createGroup(`g${n}`, 2, `${n}`, '', '', ['me'], '')
    for (let again = 0; again < 2; again++) im.act('an').sendMessage(club(`g${n}`), long, [])
  }
  expect(JSON.stringify(state('me')).length).toBeLessThan(300_000)
  const me = await opened('me')
  const { lastMessage } = me.getConversationInfo(club('g7'))
  expect(lastMessage!.content.searchableContent).toBe('长'.repeat(1000))
  const read = await me.getMessagesV2(club('g7'), 0, true, 20, '')
  expect(read.slice(-2).map(({ content }) => content)).toEqual([long, long])
})

/** A phone that notes how long the frames of its state are, after each of which `then` is called. */
function listening(frames: number[], then = () => {}) {
  const openSocket = (host: string) => {
    const socket = (line.socket = new WebSocket(`ws://${host}/im`))
    socket.on('message', (data: Buffer) => {
      if (!String(data).startsWith('{"t":"news"')) frames.push(String(data).length)
      then()
    })
    return phoneSocket(socket)
  }
  const line = { openSocket, socket: undefined as unknown as WebSocket }
  return line
}

test('however much somebody has, it comes in small parts, and what happens meanwhile is told as well', async () => {
  const { im } = testServer('me', 'an', 'bo')
  phones = await testPhones(im)
  const as = im.act
  const groups = Array.from({ length: 60 }, (_, n) => `g${n}`)
  for (const id of groups) {
    as('an').createGroup(id, 2, id, '', 'x'.repeat(49_000), ['me', 'bo'], '')
    im.send('bo', club(id), text(`早 ${id}`))
  }
  for (const line of [0, 1, 2]) as('me').setConversationDraft({ ...chat('an'), line }, '长'.repeat(20_000))
  const [recalled, deleted] = [1, 2].map((n) => Number(im.send('bo', club('g59'), text(`${n}`))))

  const changes = [
    () => im.send('bo', club('g3'), text('在吗')),
    () => as('bo').recall(recalled!),
    () => as('me').deleteMessage(club('g59'), deleted!),
    () => as('an').kickoffMembers('g58', ['me']),
    () => as('bo').quitGroup('g2'),
    () => as('an').modifyGroupInfo('g1', 0, '新名字'),
    () => as('an').createGroup('new', 2, '新群', '', '', ['me', 'bo'], ''),
    () => im.send('an', chat('me'), text('你好')),
    () => as('me').setConversationTop(club('g57'), 1),
  ]
  const frames: number[] = []
  const phone = await opened(
    'me',
    listening(frames, () => changes.shift()?.()),
  )
  expect(frames.length).toBeGreaterThan(30)
  expect(Math.max(...frames)).toBeLessThan(110_000)
  expect(changes).toEqual([])

  const fresh = await opened('me')
  const all = [...groups, 'new']
  await vi.waitFor(async () =>
    expect(await knowledge(phone, ['an', 'bo'], all)).toEqual(await knowledge(fresh, ['an', 'bo'], all)),
  )
})

test('what is written and deleted while somebody comes back hides nothing that was written before', async () => {
  const { im } = testServer('me', 'an')
  phones = await testPhones(im)
  const groups = Array.from({ length: 40 }, (_, n) => `g${n}`)
  for (const id of groups) im.act('an').createGroup(id, 2, id, '', '', ['me'], '')
  let meanwhile = () => {}
  const line = listening([], () => meanwhile())
  const phone = { ...(await opened('me', line)), cut: () => line.socket.terminate() }
  await away(phone, () => {
    for (const id of groups) im.send('an', club(id), { ...text('长'), extra: 'x'.repeat(49_000) })
    meanwhile = () => {
      meanwhile = () => {}
      im.send('an', chat('me'), text('还在吗'))
      im.act('me').deleteMessage(club('g1'), Number(im.send('an', club('g1'), text('发错了'))))
    }
  })
  const last = () => phone.getConversationInfo(chat('an')).lastMessage?.content.searchableContent
  await vi.waitFor(() => expect(last()).toBe('还在吗'))
})

test('in a chat of long ago one reads back, marks as unread and deletes as in any other', async () => {
  const { im } = testServer('me', 'an')
  phones = await testPhones(im)
  const old = chat('an')
  for (const [from, to, words] of [['an', 'me', '一'], ['an', 'me', '二'], ['me', 'an', '三']]) im.send(from!, chat(to!), text(words!)) // prettier-ignore
  im.act('me').readConversation(old, 9999)
  for (let n = 0; n < 60; n++) im.act('an').createGroup(`g${n}`, 2, `${n}`, '', '', ['me'], '')

  const me = await opened('me')
  const shown = () => me.getConversationInfo(old).lastMessage?.content.searchableContent
  const read = async () =>
    (await me.getMessagesV2(old, 0, true, 20, '')).map(({ content }) => content.searchableContent)
  expect([me.getMessages(old, [], 0, true, 20, '').length, shown()]).toEqual([1, '三'])
  expect(me.setLastReceivedMessageUnRead(old, '0')).toBe(true)
  expect(me.getConversationInfo(old).unreadCount.unread).toBe(1)

  me.deleteMessage(me.getConversationInfo(old).lastMessage!.messageId)
  await vi.waitFor(() => expect(shown()).toBe('二'))
  expect(me.told.at(-1)).toEqual(['onSettingUpdate'])
  expect(await read()).toEqual(['一', '二'])
  expect(me.getConversationInfo(old).unreadCount.unread).toBe(1)
})
