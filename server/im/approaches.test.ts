import { expect, test, vi } from 'vitest'
import { befriend } from './operations/friends'
import { testServer } from './testServer'

const to = (target: string, line = 0) => ({ type: 0, target, line })
const text = { type: 1, searchableContent: '在吗' }

/** Has somebody's phone ask many times, and answers how often that was done. */
function asking({ im }: ReturnType<typeof testServer>, userId: string) {
  let key = 2 ** 52
  return async (times: number, op: string, ...args: unknown[]) => {
    const asked = Array.from({ length: times }, () => im.answer(userId, { t: 'do', key: ++key, op, args }))
    return (await Promise.all(asked)).filter(({ code }) => !code).length
  }
}

test('a phone floods no strangers; friends, the own notes and what the server does go on', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const server = testServer('me', 'friend', 'stranger')
  const ask = asking(server, 'me')
  server.im.act('me').sendFriendRequest('friend', '', '')
  server.im.act('friend').handleFriendRequest('me', true)

  const group = ['', 2, '群', '', '', ['stranger'], '']
  expect(await ask(100, 'createGroup', ...group)).toBe(40)
  expect(await ask(10, 'sendMessage', to('stranger'), text, [])).toBe(0)
  expect(await ask(10, 'sendMessage', to('friend'), text, [])).toBe(10)
  expect(await ask(10, 'sendMessage', to('cvk_file_transfer'), text, [])).toBe(10)
  server.im.act('me').sendMessage(to('stranger'), text, [])

  vi.advanceTimersByTime(60_000)
  expect(await ask(2100, 'sendMessage', to('stranger'), text, [])).toBe(2000)
  vi.useRealTimers()
})

test('whatever all members of a group hear counts, unless they are friends', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const server = testServer('me', 'friend', 'stranger')
  const ask = asking(server, 'me')
  befriend(server.db, 'me', 'friend')
  const group = (id: string, member: string) =>
    server.im.act('me').createGroup(id, 2, '群', '', '', [member], '')
  group('friends', 'friend')
  group('strangers', 'stranger')
  server.im.act('stranger').createGroup('open', 2, '群', '', '', [], '')

  let n = 0
  const change = (groupId: string, field: number) => () => ask(1, 'modifyGroupInfo', groupId, field, `${n++}`)
  const manage = () => ask(1, 'setGroupManager', 'strangers', n++ % 2 === 0, ['stranger'])
  const mute = () => ask(1, 'modifyGroupInfo', 'strangers', 3, `${++n % 2}`)
  const comeAndGo = () => (n++ % 2 ? ask(1, 'quitGroup', 'open') : ask(1, 'addMembers', 'open', ['me'], ''))
  const cases: [done: () => Promise<number>, times: number][] = [
    [change('strangers', 0), 40],
    [change('strangers', 2), 40],
    [manage, 40],
    [mute, 40],
    [comeAndGo, 40],
    [change('friends', 0), 100],
  ]
  for (const [done, times] of cases) {
    vi.advanceTimersByTime(60_000)
    n = 0
    let worked = 0
    while (worked < 100 && (await done())) worked++
    expect(worked, `${done}`).toBe(times)
  }
  vi.useRealTimers()
})

test('there are three lines of conversations, and lists of ids end somewhere', async () => {
  const ask = asking(testServer('me'), 'me')
  const lines = [-1, 0, 1, 2, 3].map((line) => ask(1, 'setConversationDraft', to('an', line), '早'))
  expect(await Promise.all(lines)).toEqual([0, 1, 1, 1, 0])
  const many = (length: number) =>
    ask(
      1,
      'getUserInfos',
      Array.from({ length }, (_, n) => `u${n}`),
    )
  expect([await many(10_000), await many(10_001)]).toEqual([1, 0])
})
