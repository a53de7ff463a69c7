import { afterEach, expect, test, vi } from 'vitest'
import { memoryStore } from '../../src/base/platformStore'
import { testPhones } from './testPhones'
import { testServer } from './testServer'

type Phones = Awaited<ReturnType<typeof testPhones>>
type Phone = ReturnType<Phones['phone']>

let phones: Phones

afterEach(() => phones.close())

async function connect(server: ReturnType<typeof testServer>, ...people: string[]) {
  phones = await testPhones(server.im)
  const all = people.map((id) => phones.phone(id))
  await vi.waitFor(() => expect(all.every((phone) => phone.isConnected())).toBe(true))
  return all
}

const names = (phone: Phone) => phone.told.map(([name]) => name)

test('a friend request and its answer reach both phones', async () => {
  const [an, bo] = (await connect(testServer('an', 'bo'), 'an', 'bo')) as [Phone, Phone]
  await an.sendFriendRequest('bo', '你好', '')
  await expect(an.sendFriendRequest('bo', '你好', '')).rejects.toBe(16)
  await vi.waitFor(() => expect(bo.getUnreadFriendRequestStatus()).toBe(1))
  expect(bo.getIncommingFriendRequest()).toMatchObject([{ target: 'an', reason: '你好', status: 0 }])
  expect(bo.getUserInfo('an', false, '')).toMatchObject({ displayName: 'an', friendAlias: '' })

  bo.clearUnreadFriendRequestStatus()
  expect(bo.getUnreadFriendRequestStatus()).toBe(0)
  await bo.handleFriendRequest('an', true)
  expect(bo.isMyFriend('an')).toBe(true)
  await vi.waitFor(() => expect(an.getMyFriendList()).toContain('bo'))
  expect(an.getOutgoingFriendRequest()).toMatchObject([{ target: 'bo', status: 1 }])
  await vi.waitFor(() => expect(names(an)).toContain('onFriendListUpdate'))
  const seen = ['onUserOnlineEvent', [expect.objectContaining({ userId: 'bo', states: [expect.anything()] })]]
  await vi.waitFor(() => expect(an.told).toContainEqual(seen))

  await an.setFriendAlias('bo', '老波')
  expect(an.getUserInfo('bo', false, '')).toMatchObject({ displayName: 'bo', friendAlias: '老波' })
  expect(bo.getUserInfo('bo', false, '')).toMatchObject({ friendAlias: '' })
})

test('all phones of a user hear whom one of them has blocked', async () => {
  const [one, other] = (await connect(testServer('an', 'bo'), 'an', 'an')) as [Phone, Phone]
  await other.getUserInfoEx('bo', true)
  other.told.length = 0
  for (const blocked of [true, false]) {
    await one.setBlackList('bo', blocked)
    await vi.waitFor(() => expect(other.isBlackListed('bo')).toBe(blocked))
    await vi.waitFor(() => expect(names(other)).toContain('onUserInfoUpdate'))
    other.told.length = 0
  }
})

test('what two people write into the record of a group in the same moment, both stays', async () => {
  const [an, bo] = (await connect(testServer('an', 'bo'), 'an', 'bo')) as [Phone, Phone]
  const group: string = await an.createGroup('', 2, '徒步', '', '{"a":1,"b":1,"c":1}', ['bo'], '', [0], '')
  await an.setGroupManager(group, true, ['bo'], [0], '')
  await vi.waitFor(() => expect(bo.getGroupMember(group, 'bo')).toMatchObject({ type: 1 }))
  const write = (phone: Phone, change: object) => {
    const extra = JSON.parse(phone.getGroupInfo(group, false)!.extra)
    return phone.modifyGroupInfo(group, 2, JSON.stringify({ ...extra, ...change }), [0], '')
  }
  await Promise.all([write(an, { a: 2 }), write(bo, { b: 2, c: undefined })])
  await vi.waitFor(() => {
    for (const phone of [an, bo])
      expect(JSON.parse(phone.getGroupInfo(group, false)!.extra)).toEqual({ a: 2, b: 2 })
  })
})

test('what two phones of one user put into a list in the same moment, both is there', async () => {
  const [one, other] = (await connect(testServer('an'), 'an', 'an')) as [Phone, Phone]
  const write = (phone: Phone, ...names: string[]) =>
    phone.setUserSetting('friendGroup', 'groups', JSON.stringify(names))
  const both = () => [one, other].map((phone) => phone.getUserSetting('friendGroup', 'groups'))
  await write(one, '同学', '同事')
  await vi.waitFor(() => expect(new Set(both()).size).toBe(1))
  await Promise.all([write(one, '同学', '同事', '球友'), write(other, '同事', '邻居')])
  await vi.waitFor(() => expect(both()).toEqual(Array(2).fill('["同事","球友","邻居"]')))
})

test('what two phones of one user note about a friend in the same moment, both stays', async () => {
  const [one, other] = (await connect(testServer('an'), 'an', 'an')) as [Phone, Phone]
  const noted = ['veyraIslandFriendRemark', 'bo'] as const
  await Promise.all([one.setUserSetting(...noted, '属兔'), other.setUserSetting(...noted, '怕冷')])
  const lines = (phone: Phone) =>
    phone
      .getUserSetting(...noted)
      .split('\n')
      .sort()
  await vi.waitFor(() => expect([lines(one), lines(other)]).toEqual(Array(2).fill(['属兔', '怕冷'])))
})

test('what two phones of one user keep about a group in the same moment, both stays', async () => {
  const [one, other] = (await connect(testServer('an'), 'an', 'an')) as [Phone, Phone]
  const group: string = await one.createGroup('', 2, '徒步', '', '', [], '', [0], '')
  const kept = (phone: Phone) => phone.getGroupMember(group, 'an')?.extra
  await vi.waitFor(() => expect(kept(other)).toBe(''))
  const write = (phone: Phone, change: object) =>
    phone.modifyGroupMemberExtra(group, 'an', JSON.stringify(change), [0], '')
  await Promise.all([write(one, { groupNickname: '小安' }), write(other, { groupRemark: '周末' })])
  const both = { groupNickname: '小安', groupRemark: '周末' }
  await vi.waitFor(() => {
    for (const phone of [one, other]) expect(JSON.parse(kept(phone)!)).toEqual(both)
  })
})

test("each member's copy of a group is right, also after a lost connection", async () => {
  const all = await connect(testServer('an', 'bo', 'cy', 'di'), 'an', 'bo', 'cy', 'di')
  const [an, bo, cy, di] = all as [Phone, Phone, Phone, Phone]
  const group: string = await an.createGroup('', 2, '徒步', '', '', ['bo', 'cy'], '', [0], '')
  const members = (phone: Phone) => phone.getGroupMembers(group).map((row) => row.memberId)
  await vi.waitFor(() => expect(members(cy)).toEqual(['an', 'bo', 'cy']))

  await bo.addMembers(group, ['di'], '', [0], '')
  await vi.waitFor(() => expect(members(di)).toEqual(['an', 'bo', 'cy', 'di']))
  expect(di.getUserInfos(['an', 'bo', 'cy'], group)).toHaveLength(3)

  cy.cut()
  await vi.waitFor(() => expect(cy.isConnected()).toBe(false))
  await an.kickoffMembers(group, ['bo'], [0], '')
  bo.cut()
  await an.modifyGroupInfo(group, 0, '登山', [0], '')
  await vi.waitFor(() => expect(cy.isConnected()).toBe(true))
  for (const phone of [an, cy, di]) {
    await vi.waitFor(() =>
      expect(phone.getGroupInfo(group, false)).toMatchObject({ name: '登山', memberCount: 3 }),
    )
    expect(members(phone)).toEqual(['an', 'cy', 'di'])
  }
  expect(members(bo)).toEqual([])
  expect(bo.getGroupMember(group, 'an')).toBeUndefined()
  expect(cy.told).toContainEqual([
    'onGroupMembersUpdate',
    group,
    [expect.objectContaining({ memberId: 'bo', type: 4 })],
  ])
  expect(cy.searchGroups('登')).toMatchObject([{ groupInfo: { target: group }, marchedType: 0 }])
  expect(cy.searchGroups('di')).toMatchObject([{ marchedType: 1, marchedMemberNames: ['di'] }])
  expect(cy.searchGroups('cy')).toEqual([])

  await di.quitGroup(group, [0], '')
  await vi.waitFor(() => expect(bo.isConnected()).toBe(true))
  for (const id of ['bo', 'di']) await an.addMembers(group, [id], '', [0], '')
  await cy.quitGroup(group, [0], '')
  for (const phone of [an, bo, di]) {
    await vi.waitFor(() => expect(members(phone).sort()).toEqual(['an', 'bo', 'di']))
  }
})

test('strangers are asked for in one go, and told of once', async () => {
  const [an] = (await connect(testServer('an', 'bo', 'cy'), 'an')) as [Phone]
  expect(an.getUserInfo('bo', false, '')).toBeUndefined()
  expect(an.getUserInfos(['cy', 'nobody'], '')).toEqual([])
  await vi.waitFor(() => expect(an.getUserInfo('bo', false, '')).toMatchObject({ displayName: 'bo' }))
  const updates = () => an.told.filter(([name]) => name === 'onUserInfoUpdate')
  expect(updates()).toEqual([
    ['onUserInfoUpdate', [expect.objectContaining({ uid: 'bo' }), expect.objectContaining({ uid: 'cy' })]],
  ])
  an.getUserInfo('bo', true, '')
  expect(await an.getUserInfoEx('bo', true)).toMatchObject({ uid: 'bo' })
  expect(updates()).toHaveLength(1)
})

/** The state of somebody's phone that another one was told last. */
const seen = (phone: Phone, id: string) =>
  phone.told
    .filter(([name]) => name === 'onUserOnlineEvent')
    .flatMap(([, rows]) => rows)
    .filter((row) => row.userId === id)
    .at(-1)?.states[0]?.state

test('friends see each other come and go, others when they watch', async () => {
  const server = testServer('an', 'bo', 'cy')
  server.im.act('an').sendFriendRequest('bo', '', '')
  server.im.act('bo').handleFriendRequest('an', true)
  const [an, bo, cy] = (await connect(server, 'an', 'bo', 'cy')) as [Phone, Phone, Phone]
  await vi.waitFor(() => expect([seen(an, 'bo'), seen(bo, 'an')]).toEqual([0, 0]))
  expect(seen(cy, 'an')).toBeUndefined()
  const pad = phones.phone('cy', { platform: 1 })
  await vi.waitFor(() => expect(pad.isConnected()).toBe(true))
  for (const phone of [cy, pad]) {
    const states = await phone.watchOnlineState(0, ['an'], 1000)
    expect(states).toMatchObject([{ userId: 'an', states: [{ state: 0 }] }])
  }
  await pad.unwatchOnlineState(0, ['an'])
  an.disconnect()
  await vi.waitFor(() => expect([seen(bo, 'an'), seen(cy, 'an')]).toEqual([1, 1]))
  expect(seen(pad, 'an')).toBeUndefined()
})

test('who is blocked sees neither whether she is there nor when she reads, until he is let back', async () => {
  const server = testServer('an', 'bo')
  server.im.act('an').sendFriendRequest('bo', '', '')
  server.im.act('bo').handleFriendRequest('an', true)
  const text = { type: 1, searchableContent: '在吗' }
  const uid = Number(server.im.send('bo', { type: 0, target: 'an', line: 0 }, text))
  const [an, bo] = (await connect(server, 'an', 'bo')) as [Phone, Phone]
  await vi.waitFor(() => expect(seen(bo, 'an')).toBe(0))
  await an.setBlackList('bo', true)
  await vi.waitFor(() => expect(seen(bo, 'an')).toBeUndefined())

  server.im.act('an').readConversation({ type: 0, target: 'bo', line: 0 }, uid)
  const pad = phones.phone('an', { platform: 1 })
  await vi.waitFor(() => expect(pad.isConnected()).toBe(true))
  expect(await bo.watchOnlineState(0, ['an'], 1000)).toMatchObject([{ userId: 'an', states: [] }])
  const later = phones.phone('bo', { platform: 1 })
  await vi.waitFor(() => expect(later.isConnected()).toBe(true))
  await later.watchOnlineState(0, [], 1000)
  expect([seen(bo, 'an'), seen(later, 'an')]).toEqual([undefined, undefined])
  expect(server.im.act('bo').getConversationRead({ type: 0, target: 'an', line: 0 })).toEqual([])
  expect(names(bo)).not.toContain('onMessageRead')

  await an.setBlackList('bo', false)
  await vi.waitFor(() => expect(seen(bo, 'an')).toBe(0))
})

test('a new name reaches whoever knows the person', async () => {
  const server = testServer('an', 'bo', 'cy')
  server.im.act('an').createGroup('g', 2, '徒步', '', '', ['bo'], '')
  const [an, bo, cy] = (await connect(server, 'an', 'bo', 'cy')) as [Phone, Phone, Phone]
  await an.modifyMyInfo(0, '小安')
  expect(an.getUserInfo('an', false, '')).toMatchObject({ displayName: '小安' })
  await vi.waitFor(() => expect(bo.getUserInfo('an', false, '')).toMatchObject({ displayName: '小安' }))
  expect(names(cy)).not.toContain('onUserInfoUpdate')
})

test('a chatroom holds who joined it, over a lost connection but not a new start of the app', async () => {
  const server = testServer('an', 'bo')
  server.im.act('an').sendFriendRequest('bo', '', '')
  const [an, bo] = (await connect(server, 'an', 'bo')) as [Phone, Phone]
  await expect(an.getChatroomInfo('room', 0)).rejects.toBe(17)
  const visitors = async () => (await an.getChatroomInfo('room', 0)).memberCount
  await an.joinChatroom('room')
  await bo.joinChatroom('room')
  bo.cut()
  await vi.waitFor(() => expect(bo.isConnected()).toBe(false))
  await vi.waitFor(() => expect(bo.isConnected()).toBe(true))
  expect(await visitors()).toBe(2)

  bo.disconnect()
  const storage = memoryStore()
  for (let starts = 0; starts < 2; starts++) {
    // Else the room may be open in a window that is still there.
    await vi.waitFor(() => expect([...server.im.windowsOf('bo')]).toEqual([]))
    const again = phones.phone('bo', { storage })
    await vi.waitFor(() => expect(again.isConnected()).toBe(true))
    expect(await visitors()).toBe(1)
    await again.joinChatroom('room')
    again.leave()
    again.close()
  }
})

test('what a member keeps about a group is for that member alone, but for the title', async () => {
  const server = testServer('an', 'bo')
  const [an, bo] = (await connect(server, 'an', 'bo')) as [Phone, Phone]
  const group: string = await an.createGroup('', 2, '徒步', '', '', ['bo'], '', [0], '')
  const kept = JSON.stringify({ groupRemark: '话太多', title: '领队' })
  await an.modifyGroupMemberExtra(group, 'an', kept, [0], '')
  const seen = (phone: Phone) => phone.getGroupMember(group, 'an')?.extra
  expect(seen(an)).toBe(kept)
  await vi.waitFor(() => expect(seen(bo)).toBe('{"title":"领队"}'))
  const extras = (who: string) => server.state(who).members.map(({ extra }) => extra)
  expect(extras('bo')).toEqual(['{"title":"领队"}', ''])
  expect(extras('an')).toEqual([kept, ''])
})
