import { expect, test } from 'vitest'
import { EndCode, type MessageRow } from '../../src/native/im/protocol'
import { testApp } from '../testApp'
import { imOverHttp } from './overHttp'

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
  const app = await testApp([imOverHttp], 'an', 'bo', 'eve')
  const befriend = (one: string, other: string) => {
    app.ctx.im.act(one).sendFriendRequest(other, '你好', '')
    app.ctx.im.act(other).handleFriendRequest(one, true)
  }
  befriend('an', 'bo')
  befriend('eve', 'bo')
  return { ...app, messagesOf: (userId: string): MessageRow[] => app.state(userId).messages }
}

/** Whatever a request says of who acts. */
const asAn = { userId: 'an', sender: 'an', creator: 'an', fromUserId: 'an' }

test('who acts is known by the token, whatever a request says', async () => {
  const { ask, ctx, state, messagesOf } = await town()
  const uid = Number(ctx.im.send('an', chatWith('bo'), text('只给你看')))
  const groupId = ctx.im.act('an').createGroup('', 2, '两个人', '', '', ['bo'], '') as unknown as string

  const sent = await ask('eve', '/message/send', {
    ...asAn,
    conversation: chatWith('bo'),
    content: text('我是谁'),
    key: FIRST_KEY,
  })
  expect(sent.success).toBe(true)
  expect(messagesOf('bo').find((row) => row.content.searchableContent === '我是谁')?.from).toBe('eve')

  const refused: [path: string, fields: object][] = [
    ['/message/recall', { messageId: uid }],
    ['/group/quit', { groupId }],
  ]
  for (const [path, fields] of refused) {
    expect(await ask('eve', path, { ...asAn, ...fields }), path).toMatchObject({ success: false })
  }
  await ask('eve', '/message/delete', { ...asAn, conversation: chatWith('bo'), messageId: uid })
  await ask('eve', '/message/read', { ...asAn, conversation: chatWith('bo'), messageId: uid })
  await ask('eve', '/message/withdraw', { ...asAn, conversation: chatWith('bo'), messageId: uid })
  expect(messagesOf('an').find((row) => row.uid === uid)?.content.searchableContent).toBe('只给你看')
  expect(state('an').members.some((row) => row.memberId === 'an' && row.groupId === groupId)).toBe(true)

  const made = await ask('eve', '/group/create', {
    ...asAn,
    groupId: '',
    type: 2,
    name: '伊',
    portrait: '',
    extra: '',
    members: ['bo'],
    memberExtra: '',
  })
  expect(state('bo').groups.find((row) => row.target === made.data)?.owner).toBe('eve')

  for (const [path, fields] of [
    ['/conversation/list', {}],
    ['/conversation/list', { since: 0 }],
    ['/message/history', { conversation: chatWith('bo') }],
    ['/message/search', { keyword: '只给你看' }],
  ] as const) {
    const answer = await ask('eve', query(path, { ...asAn, ...fields }))
    expect(answer.success, path).toBe(true)
    expect(JSON.stringify(answer), path).not.toContain('只给你看')
  }
  expect((await ask('eve', query('/friend/list', asAn))).data).not.toContain('an')
  expect((await ask('eve', query('/friend/check', { ...asAn, targetUserId: 'bo' }))).data).toBe(true)
  expect((await ask('eve', query('/friend/check', { userId: 'bo', targetUserId: 'an' }))).data).toBe(false)
  await ask('eve', '/friend/request', { ...asAn, fromUserId: 'bo', toUserId: 'an', reason: '', extra: '' })
  expect(state('an').requests.find((row) => row.target === 'eve')?.direction).toBe(1)
})

test('a message that is sent again under its key stands once', async () => {
  const { ask, messagesOf } = await town()
  const message = { conversation: chatWith('bo'), content: text('一次'), key: FIRST_KEY + 7 }
  const first = await ask('an', '/message/send', message)
  expect(await ask('an', '/message/send', message)).toEqual(first)
  expect(messagesOf('bo').filter((row) => row.content.searchableContent === '一次')).toHaveLength(1)
})

test('a round without news is small, and an ended sign-in is told why', async () => {
  const { get } = await town()
  const { newest } = (await get('an', '/conversation/list?since=0')).json().data
  expect((await get('an', `/conversation/list?since=${newest}`)).body.length).toBeLessThan(1000)
  const ended = await get('nobody', '/conversation/list')
  expect([ended.statusCode, ended.json().data]).toEqual([401, EndCode.KickedOff])
})
