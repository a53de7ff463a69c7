import { expect, test } from 'vitest'
import { updateUser } from '../../accounts/users'
import { isBlocked, isFriend } from '../rights'
import { testServer } from '../testServer'

function words(messages: { from: string; content: { type: number; searchableContent?: string } }[]) {
  return messages.map(({ from, content }) => [from, content.type, content.searchableContent])
}

test('a friend request and its acceptance reach both, with the greeting in their conversation', () => {
  const { im, state } = testServer('an', 'bo')
  im.act('an').sendFriendRequest('bo', '我是小安', '')
  expect(() => im.act('an').sendFriendRequest('bo', '再来一次', '')).toThrow('16')
  expect(state('bo').requests).toMatchObject([
    { direction: 1, target: 'an', reason: '我是小安', status: 0, readStatus: 0 },
  ])
  expect(state('bo').users.map((row) => row.uid)).toContain('an')

  im.act('bo').handleFriendRequest('an', true)
  for (const [me, other, direction] of [
    ['an', 'bo', 0],
    ['bo', 'an', 1],
  ] as const) {
    const rows = state(me)
    expect(rows.friends).toContainEqual(expect.objectContaining({ uid: other, gone: false }))
    expect(rows.requests).toMatchObject([{ direction, target: other, status: 1 }])
    expect(rows.conversations).toMatchObject([{ conversation: { type: 0, target: other }, gone: false }])
    expect(words(rows.messages)).toEqual([
      ['an', 1, '我是小安'],
      ['bo', 92, undefined],
      ['bo', 93, undefined],
    ])
  }
  // He has read her words in the request.
  expect(state('bo').conversations).toMatchObject([{ unreadCount: { unread: 0 } }])
  expect(() => im.act('bo').handleFriendRequest('an', true)).toThrow('refused')
  expect(() => im.act('an').sendFriendRequest('bo', '', '')).toThrow('refused')
})

test('a declined request can be made again; a deleted friendship ends for both', () => {
  const { im, state } = testServer('an', 'bo')
  im.act('an').sendFriendRequest('bo', '', '')
  im.act('bo').handleFriendRequest('an', false)
  expect(state('an').requests).toMatchObject([{ status: 3 }])
  im.act('an').sendFriendRequest('bo', '', '')
  im.act('bo').handleFriendRequest('an', true)

  im.act('an').setFriendAlias('bo', '老波')
  im.act('an').deleteFriend('bo')
  im.act('bo').deleteFriend('an')
  expect(state('an').friends).toContainEqual(
    expect.objectContaining({ uid: 'bo', gone: true, alias: '老波' }),
  )
  expect(state('bo').friends).toContainEqual(expect.objectContaining({ uid: 'an', gone: true }))
})

test('two who ask each other are friends', () => {
  const { im, state } = testServer('an', 'bo')
  im.act('an').sendFriendRequest('bo', '', '')
  im.act('bo').sendFriendRequest('an', '', '')
  expect(state('an').requests.map((row) => row.status)).toEqual([1, 1])
  expect(state('an').friends).toContainEqual(expect.objectContaining({ uid: 'bo', gone: false }))
})

test('whoever is on the blacklist can ask nothing, nor accept what was asked before', () => {
  const { im } = testServer('an', 'bo')
  im.act('bo').setBlackList('an', true)
  expect(() => im.act('an').sendFriendRequest('bo', '', '')).toThrow('refused')
  im.act('bo').setBlackList('an', false)
  im.act('an').sendFriendRequest('bo', '', '')
  im.act('an').setBlackList('bo', true)
  expect(() => im.act('bo').handleFriendRequest('an', true)).toThrow('refused')
})

test('whoever asks somebody whom they have blocked, or says yes to them, lets them back', () => {
  const { db, im } = testServer('an', 'bo')
  const [an, bo] = [im.act('an'), im.act('bo')]
  an.sendFriendRequest('bo', '', '')
  an.setBlackList('bo', true)
  an.sendFriendRequest('bo', '', '')
  expect(() => an.sendFriendRequest('bo', '', '')).toThrow('16')
  bo.setBlackList('an', true)
  bo.handleFriendRequest('an', true)
  expect([isFriend(db, 'an', 'bo'), isBlocked(db, 'an', 'bo'), isBlocked(db, 'bo', 'an')]).toEqual([
    true,
    false,
    false,
  ])
})

test('the file helper is a friend whom nobody can ask or delete', () => {
  const { im, state } = testServer('an')
  const helper = 'cvk_file_transfer'
  expect(state('an').friends).toMatchObject([{ uid: helper, gone: false }])
  expect(state('an').users.map((row) => row.uid)).toContain(helper)
  const an = im.act('an')
  const tries = [
    () => an.sendFriendRequest(helper, 'x', ''),
    () => an.deleteFriend(helper),
    () => an.setFriendAlias(helper, 'x'),
  ]
  for (const attempt of tries) expect(attempt).toThrow('refused')
})

test('people are found by whole phone number, public number and name, and their numbers stay secret', () => {
  const { db, im, state } = testServer('an', 'bo', 'bob')
  updateUser(db, 'bo', { phone: '13911112222', veyraId: '70001' })
  const search = (keyword: string, page = 0) => im.act('an').searchUser(keyword, 0, page)
  expect(search('13911112222')).toEqual(['bo'])
  for (const number of ['+86 139 1111 2222', '0086-139-1111-2222', '139\u2011１１１１\u20112222\u202c']) {
    expect(search(number)).toEqual(['bo'])
  }
  expect(search('1391111')).toEqual([])
  for (const number of ['70001', '7000 1', '７０００１']) expect(search(number)).toEqual(['bo'])
  expect(search('BO')).toEqual(['bo', 'bob'])
  expect(search('bo', 1)).toEqual([])
  expect(search(' ')).toEqual([])

  im.act('an').sendFriendRequest('bo', '', '')
  expect(state('an').users.find((row) => row.uid === 'bo')!.mobile).toBe('')
  expect(state('bo').users.find((row) => row.uid === 'bo')!.mobile).toBe('13911112222')
})

test('what came after the phone had last heard of requests is still to be looked at', () => {
  const { im, state } = testServer('an', 'bo', 'ci')
  im.act('an').sendFriendRequest('bo', '', '')
  const seen = state('bo').requests[0]!.v
  im.act('ci').sendFriendRequest('bo', '', '')
  const unread = () =>
    state('bo')
      .requests.filter((row) => !row.readStatus)
      .map((row) => row.target)
  im.act('bo').clearUnreadFriendRequestStatus(seen)
  expect(unread()).toEqual(['ci'])
  im.act('bo').clearUnreadFriendRequestStatus(0)
  expect(unread()).toEqual([])
})
