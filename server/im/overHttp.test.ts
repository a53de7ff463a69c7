import fastify from 'fastify'
import { expect, onTestFinished, test, vi } from 'vitest'
import { socketOverHttp } from '@/native/im/http/socketOverHttp'
import { installPlatformStore, memoryStore } from '../../src/base/platformStore'
import { recordIn } from '../../src/base/recordIn'
import { EndCode, type MessageRow, NOT_HERE, SettingScope, TOO_LONG } from '../../src/native/im/protocol'
import { nodePhone } from '../../tools/nodePhone'
import { profile } from '../accounts/profile'
import { run } from '../base/sql'
import { testApp } from '../testApp'
import { uploads } from '../uploads'
import { codes } from './codes'
import { imOverHttp } from './overHttp'
import { testPhones } from './testPhones'
import { testServer } from './testServer'

const FIRST_KEY = 2 ** 52
const text = (searchableContent: string) => ({ type: 1, searchableContent })
const chatWith = (target: string) => ({ type: 0, target, line: 0 })
const query = (path: string, fields: object) =>
  `${path}?${new URLSearchParams(
    Object.entries(fields).map(([name, value]) => [
      name,
      typeof value === 'object' ? JSON.stringify(value) : value,
    ]),
  )}`

async function town() {
  const app = await testApp([uploads, profile, imOverHttp], 'an', 'bo', 'eve', 'zoe')
  const befriend = (one: string, other: string) => {
    app.ctx.im.act(one).sendFriendRequest(other, '你好', '')
    app.ctx.im.act(other).handleFriendRequest(one, true)
  }
  befriend('an', 'bo')
  befriend('eve', 'zoe')
  return { ...app, messagesOf: (userId: string): MessageRow[] => app.state(userId).messages }
}

/** Whatever a request says of who acts. */
const asAn = { userId: 'an', sender: 'an', creator: 'an', fromUserId: 'an' }

test('who acts is known by the token, whatever a request says', async () => {
  const { ask, fetch, ctx, state } = await town()
  const { im, db } = ctx
  const newGroup = (owner: string) =>
    im.act(owner).createGroup('', 2, '两个人', '', '只给群友看', ['bo'], '') as unknown as string
  const [group, groupOfBo] = [newGroup('an'), newGroup('bo')]
  const sent = Number(im.send('an', chatWith('bo'), text('只给你看')))
  const received = Number(im.send('bo', chatWith('an'), text('好的')))
  im.act('zoe').sendFriendRequest('an', '你好', '')
  im.act('an').setUserSetting(SettingScope.FavouriteUser, 'bo', '1')
  run(db, "UPDATE user SET phone = '13800000001' WHERE id = 'an'")

  const reads: Record<string, object> = {
    '/conversation/list': {},
    '/message/history': { conversation: chatWith('bo') },
    '/message/search': { keyword: '只给你看' },
    '/user/info': { userId: 'an' },
    '/user/infos': { userIds: ['an'] },
    '/user/fav': {},
    '/group/info': { groupId: group },
    '/group/infos': { groupIds: [group] },
    '/friend/list': {},
    '/friend/check': { targetUserId: 'bo' },
    '/friend/request/unread/count': {},
  }
  for (const [path, fields] of Object.entries(reads)) {
    const own = await ask('eve', query(path, fields))
    expect(own.success, path).toBe(true)
    expect(await ask('eve', query(path, { ...asAn, ...fields })), path).toEqual(own)
    expect(await ask('an', query(path, fields)), path).not.toEqual(own)
  }

  /** What is in the state of whoever did it. */
  const writes: Record<string, [fields: object, trace?: string]> = {
    '/message/send': [{ conversation: chatWith('zoe'), content: text('我是谁') }, '我是谁'],
    '/message/read': [{ conversation: chatWith('bo'), messageId: received }],
    '/message/recall': [{ messageId: sent }],
    '/message/withdraw': [{ conversation: chatWith('bo'), messageId: sent }],
    '/message/delete': [{ messageId: received }],
    '/friend/request': [{ toUserId: 'bo', reason: '认识一下', extra: '' }, '认识一下'],
    '/group/create': [
      { groupId: '', type: 2, name: '新的群', portrait: '', extra: '', members: ['zoe'], memberExtra: '' },
      '新的群',
    ],
    '/group/join': [{ groupId: groupOfBo }, groupOfBo],
    '/group/quit': [{ groupId: group }],
    '/session/end': [{}],
  }
  const seen = (userId: string) => JSON.stringify({ ...state(userId), now: 0, newest: 0 })
  const before = seen('an')
  for (const [path, [fields, trace]] of Object.entries(writes)) {
    await ask('eve', path, { ...asAn, ...fields })
    expect(seen('an'), path).toBe(before)
    if (trace) expect(seen('eve'), path).toContain(trace)
  }
  expect(await ask('an', '/message/delete', { messageId: received })).toMatchObject({ success: true })
  expect(seen('an')).not.toBe(before)

  const file = new FormData()
  file.append('userId', 'an')
  file.append('file', new Blob(['x']), 'a.png')
  const upload = (token: string) =>
    fetch('http://localhost/file/upload', {
      method: 'POST',
      body: file,
      headers: { authorization: `Bearer ${token}` },
    })
  expect(await (await upload('eve')).json()).toMatchObject({
    success: true,
    data: expect.stringContaining('/files/'),
  })
  expect((await upload('nobody')).status).toBe(401)

  const served = new Set(['/user/info'])
  const app = fastify().addHook('onRoute', ({ url }) => void served.add(url))
  imOverHttp.serve(app, ctx)
  await app.ready()
  expect([...Object.keys(reads), ...Object.keys(writes), '/file/upload'].sort()).toEqual([...served].sort())
})

test('of somebody unknown there is an empty record', async () => {
  const { ask } = await town()
  expect(await ask('an', '/user/info?userId=nobody')).toEqual({ success: true, data: '', message: '' })
  expect(JSON.parse((await ask('an', '/user/info?userId=bo')).data)).toMatchObject({ uid: 'bo' })
})

/** 'me' on a phone without the IM module, which asks for news when the test's time goes on. */
async function phoneOf({ fetch }: Awaited<ReturnType<typeof testApp>>, storage = memoryStore()) {
  vi.stubGlobal('fetch', fetch)
  vi.stubGlobal('location', new URL('http://localhost'))
  installPlatformStore(storage)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const phone = nodePhone({
    storage,
    overHttp: true,
    openSocket: (_host, userId) => socketOverHttp(userId),
  })
  onTestFinished(() => {
    phone.disconnect()
    vi.useRealTimers()
    vi.unstubAllGlobals()
  })
  phone.connect('', 'me', 'me')
  await vi.waitFor(() => expect(phone.getConnectionStatus()).toBe(1))
  return phone
}

test('a burst over five chats between two rounds arrives whole, in order and once', async () => {
  const friends = ['an', 'bo', 'cy', 'di', 'ed']
  const app = await testApp([imOverHttp], 'me', ...friends)
  app.ctx.im.send('an', chatWith('me'), text('早'))
  const phone = await phoneOf(app)
  // Of the first chat more has come than one answer holds.
  const burst = Array.from({ length: 60 }, (_, i) => [friends[i % 2 ? 0 : (i / 2) % 5]!, `${i}`] as const)
  for (const [from, words] of burst) app.ctx.im.send(from, chatWith('me'), text(words))
  await vi.advanceTimersByTimeAsync(3000)
  const heard = () =>
    phone.told
      .filter(([name]) => name === 'onReceiveMessage')
      .flatMap(([, list]) => list.map((one: MessageRow) => [one.from, one.content.searchableContent]))
  await vi.waitFor(() => expect(heard()).toHaveLength(60))
  expect(heard()).toEqual(burst)
  await vi.advanceTimersByTimeAsync(3000)
  expect(heard()).toHaveLength(60)
})

test('what is refused fails alone, and the phone goes on hearing news', async () => {
  const app = await testApp([imOverHttp], 'me', 'an')
  const phone = await phoneOf(app)
  await expect(phone.searchConversation('很长'.repeat(2000), [0], [0])).rejects.toBe(TOO_LONG)
  await expect(phone.getRemoteMessages(chatWith(''), '0', 20, [])).rejects.toBe(codes.malformed)
  // Somebody has sent a card of nobody.
  await phone.getUserInfoEx('x'.repeat(20_000), true)
  app.ctx.im.send('an', chatWith('me'), text('还在吗'))
  await vi.advanceTimersByTimeAsync(3000)
  await vi.waitFor(() => expect(phone.told.map(([name]) => name)).toContain('onReceiveMessage'))
  expect(phone.told.filter(([name]) => name === 'onConnectionStatusChange').at(-1)).toEqual([
    'onConnectionStatusChange',
    1,
  ])
})

test('the list hears what its user does on another phone', async () => {
  const app = await testApp([imOverHttp], 'me', 'an')
  app.ctx.im.send('an', chatWith('me'), text('早'))
  const phone = await phoneOf(app)
  app.ctx.im.act('me').setConversationTop(chatWith('an'), 1)
  phone.told.length = 0
  await vi.advanceTimersByTimeAsync(3000)
  await vi.waitFor(() => expect(phone.told).toContainEqual(['onSettingUpdate']))
  expect(phone.getConversationInfo(chatWith('an')).isTop).toBe(1)
})

test('a message from further up, which another one quotes, can be asked for', async () => {
  const app = await testApp([imOverHttp], 'me', 'an')
  const [first] = Array.from({ length: 60 }, (_, i) => app.ctx.im.send('an', chatWith('me'), text(`${i}`)))
  const phone = await phoneOf(app)
  expect(phone.getMessageByUid(first!)).toBeUndefined()
  expect(await phone.getRemoteMessage(first!)).toMatchObject([{ content: text('0') }])
})

test('a search in one conversation gives its messages, and a group is told of with its members', async () => {
  const { ask, ctx } = await town()
  for (const words of ['找到一', '别的', '找到二']) ctx.im.send('an', chatWith('bo'), text(words))
  const found = await ask(
    'an',
    query('/message/search', { keyword: '找到', conversation: chatWith('bo'), limit: 1 }),
  )
  expect(found.data.map((row: MessageRow) => row.content.searchableContent)).toEqual(['找到二'])
  const groupId = ctx.im.act('an').createGroup('', 2, '大家', '', '', ['bo'], '') as unknown as string
  const members = async (who: string) => (await ask(who, query('/group/info', { groupId }))).data.members
  expect(await members('bo')).toHaveLength(2)
  expect(await members('eve')).toEqual([])
})

test('a phone without the IM module can join a group, and not invite others', async () => {
  const app = await testApp([imOverHttp], 'me', 'an', 'bo')
  const groupId = app.ctx.im.act('an').createGroup('', 2, '大家', '', '', ['bo'], '') as unknown as string
  const phone = await phoneOf(app)
  await phone.addMembers(groupId, ['me'], '')
  expect(phone.getGroupMembers(groupId)).toHaveLength(3)
  await expect(phone.addMembers(groupId, ['bo'], '')).rejects.toBe(NOT_HERE)
})

test('a setting stays on the phone, unless the server is to act on it', async () => {
  const phone = await phoneOf(await testApp([imOverHttp], 'me'))
  await phone.setUserSetting('notes', 'an', '住在隔壁')
  expect(phone.getUserSetting('notes', 'an')).toBe('住在隔壁')
  await expect(phone.setUserSetting(SettingScope.NotInterested, 'an', 'true')).rejects.toBe(NOT_HERE)
})

test('what another phone sets later holds on this one too, and what it set before does not', async () => {
  const app = await testApp([imOverHttp], 'me')
  const there = (key: string, value: string) => app.ctx.im.act('me').setUserSetting('notes', key, value)
  const storage = memoryStore()
  // as phones once kept them
  const old = { scope: 'notes', key: 'old', value: '旧的', v: 2 ** 52 + Date.now() }
  storage.set('im-settings:a:me', JSON.stringify([old]))
  there('an', '早上')
  there('old', '早上')
  let phone = await phoneOf(app, storage)
  const notes = () => ['an', 'old'].map((key) => phone.getUserSetting('notes', key))
  await phone.setUserSetting('notes', 'an', '中午')
  await phone.setUserSetting('notes', 'an', '下午')
  expect(notes()).toEqual(['下午', '旧的'])
  phone.close()
  phone = await phoneOf(app, storage)
  expect(notes()).toEqual(['下午', '旧的'])
  there('an', '晚上')
  there('old', '晚上')
  await vi.advanceTimersByTimeAsync(3000)
  await vi.waitFor(() => expect(notes()).toEqual(['晚上', '晚上']))
  phone.close()
  phone = await phoneOf(app, storage)
  expect(notes()).toEqual(['晚上', '晚上'])
})

test('a list to which two phones add has both, also without the IM module', async () => {
  const app = await testApp([imOverHttp], 'me')
  const there = (names: string[]) => app.ctx.im.act('me').setUserSetting('groups', '', JSON.stringify(names))
  there(['家人'])
  const phone = await phoneOf(app)
  const names = () => JSON.parse(phone.getUserSetting('groups', ''))
  await phone.setUserSetting('groups', '', '["家人","同学"]')
  await phone.setUserSetting('groups', '', '["家人","同学","邻居"]')
  there(['家人', '同事'])
  await vi.advanceTimersByTimeAsync(3000)
  await vi.waitFor(() => expect(names()).toEqual(['家人', '同事', '同学', '邻居']))
  there(['同事'])
  await vi.advanceTimersByTimeAsync(3000)
  await vi.waitFor(() => expect(names()).toEqual(['同事', '同学', '邻居']))
})

test('what two phones note about a friend is all there, also without the IM module', async () => {
  const app = await testApp([imOverHttp], 'me')
  const noted = ['veyraIslandFriendRemark', 'an'] as const
  const phone = await phoneOf(app)
  await phone.setUserSetting(...noted, '属兔')
  for (const there of ['住在城东', '住在城西']) {
    app.ctx.im.act('me').setUserSetting(...noted, there)
    await vi.advanceTimersByTimeAsync(3000)
    await vi.waitFor(() => expect(phone.getUserSetting(...noted)).toBe(`${there}\n属兔`))
  }
})

test('what was set without the IM module reaches the server once the phone has it, and ends with the account', async () => {
  const { im, state } = testServer('me')
  const phones = await testPhones(im)
  const storage = memoryStore()
  const place = 'im-settings:a:me'
  const keep = (v: number) => {
    const notes = ['an', 'bo'].map((key) => ({ scope: 'notes', key, value: '在这里', v }))
    const list = { scope: 'notes', key: 'both', value: '["在这里"]', before: '', v }
    storage.set(place, JSON.stringify([...notes, list]))
  }
  im.act('me').setUserSetting('notes', 'an', '以前')
  keep(state('me').settings[0]!.v + 0.5)
  im.act('me').setUserSetting('notes', 'bo', '后来')
  im.act('me').setUserSetting('notes', 'both', '["后来"]')
  const phone = phones.phone('me', { storage })
  await vi.waitFor(() => expect(storage.get(place)).toBeNull())
  const notes = state('me').settings.map(({ key, value }) => [key, value])
  expect(Object.fromEntries(notes)).toEqual({ an: '在这里', bo: '后来', both: '["后来","在这里"]' })

  keep(0)
  phone.disconnect(true, true)
  expect(storage.get(place)).toBeNull()
  phones.close()
})

test('a chat that is pinned and muted here follows what another phone does with it later', async () => {
  const app = await testApp([imOverHttp], 'me', 'an')
  const storage = memoryStore()
  const { setConversationTop, setConversationSlient, setConversationDraft } = app.ctx.im.act('me')
  setConversationTop(chatWith('an'), 0)
  let phone = await phoneOf(app, storage)
  const shown = () => {
    const { isTop, isSilent, draft } = phone.getConversationInfo(chatWith('an'))
    return [isTop, isSilent, recordIn(draft).content ?? draft]
  }
  void phone.setConversationTop(chatWith('an'), 1)
  void phone.setConversationSlient(chatWith('an'), true)
  phone.setConversationDraft(chatWith('an'), '只在这里')
  app.ctx.im.send('an', chatWith('me'), text('早'))
  await vi.advanceTimersByTimeAsync(3000)
  await vi.waitFor(() => expect(phone.told.map(([name]) => name)).toContain('onReceiveMessage'))
  expect(shown()).toEqual([1, true, '只在这里'])
  // Only the module can take a chat off the list.
  phone.removeConversation(chatWith('an'), false)
  expect(shown()).toEqual([1, true, ''])
  await vi.waitFor(() => expect(shown()).toEqual([1, true, '只在这里']))

  setConversationTop(chatWith('an'), 1)
  setConversationTop(chatWith('an'), 0)
  setConversationDraft(chatWith('an'), '在别处')
  await vi.advanceTimersByTimeAsync(3000)
  await vi.waitFor(() => expect(shown()).toEqual([0, true, '在别处\n只在这里']))
  phone.close()
  setConversationSlient(chatWith('an'), false)
  phone = await phoneOf(app, storage)
  await vi.waitFor(() => expect(shown()).toEqual([0, false, '在别处\n只在这里']))
  phone.setConversationDraft(chatWith('an'), '', '只在这里')
  expect(shown()).toEqual([0, false, '在别处'])
  await vi.advanceTimersByTimeAsync(3000)
  setConversationDraft(chatWith('an'), '又在别处')
  await vi.advanceTimersByTimeAsync(3000)
  await vi.waitFor(() => expect(shown()).toEqual([0, false, '又在别处']))
})

test('a chat with a draft is listed, also when the server has it off the list', async () => {
  const app = await testApp([imOverHttp], 'me', 'an', 'bo')
  app.ctx.im.send('an', chatWith('me'), text('早'))
  app.ctx.im.act('me').removeConversation(chatWith('an'), 2 ** 40, false)
  const phone = await phoneOf(app)
  const listed = () =>
    phone
      .getConversationInfos([0], [0])
      .map(({ conversation }: { conversation: { target: string } }) => conversation.target)
      .sort()
  expect(listed()).toEqual([])
  for (const friend of ['an', 'bo']) phone.setConversationDraft(chatWith(friend), '写到一半')
  expect(listed()).toEqual(['an', 'bo'])
  for (const friend of ['an', 'bo']) phone.setConversationDraft(chatWith(friend), '')
  expect(listed()).toEqual([])
})

test('whoever asks for news without a connection is online until they sign out', async () => {
  const { ask, ctx } = await town()
  const online = () =>
    ctx.im
      .act('bo')
      .watchOnlineState(0, ['an'])[0]!
      .states.map(({ state }) => state)
  expect(online()).toEqual([])
  await ask('an', '/conversation/list?since=0')
  expect(online()).toEqual([0])
  await ask('an', '/session/end', {})
  expect(online()).toEqual([1])
})

test('a message that is sent again under its key stands once', async () => {
  const { ask, messagesOf } = await town()
  const message = { conversation: chatWith('bo'), content: text('一次'), key: FIRST_KEY + 7 }
  const first = await ask('an', '/message/send', message)
  expect(await ask('an', '/message/send', message)).toEqual(first)
  expect(messagesOf('bo').filter((row) => row.content.searchableContent === '一次')).toHaveLength(1)
})

test('a round without news is small, a long answer is packed, and an ended sign-in is told why', async () => {
  const { get, fetch, ctx } = await town()
  ctx.im.send('bo', chatWith('an'), text('很长的一句话'.repeat(2000)))
  const packed = await fetch('http://localhost/conversation/list?since=0', {
    headers: { authorization: 'Bearer an', 'accept-encoding': 'gzip' },
  })
  const all = (await get('an', '/conversation/list?since=0')).body
  expect((await packed.text()).length).toBeLessThan(all.length / 3)
  const { newest } = (await get('an', '/conversation/list?since=0')).json().data
  expect((await get('an', `/conversation/list?since=${newest}`)).body.length).toBeLessThan(1000)
  const ended = await get('nobody', '/conversation/list')
  expect([ended.statusCode, ended.json().data]).toEqual([401, EndCode.KickedOff])
})

test('the draft that other phones have ends when this very text is sent, and not with a picture', async () => {
  const { ask, ctx, state } = await town()
  const draft = () =>
    state('an').conversations.find(({ conversation }) => conversation.target === 'bo')!.draft
  const send = (content: object) => ask('an', '/message/send', { conversation: chatWith('bo'), content })
  for (const written of ['到了吗', JSON.stringify({ content: '到了吗', mentions: null, quoteInfo: null })]) {
    ctx.im.act('an').setConversationDraft(chatWith('bo'), written)
    await send(text('别的'))
    await send({ type: 3, searchableContent: '到了吗' })
    expect(draft()).toBe(written)
    await send(text('到了吗'))
    expect(draft()).toBe('')
  }
})
