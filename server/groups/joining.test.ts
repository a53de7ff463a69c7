import { beforeEach, expect, test } from 'vitest'
import type { JoinRequest } from '../../src/api'
import { toBase64 } from '../../src/cvk/base64'
import { all, run } from '../base/sql'
import { groups } from '../groups'
import { testApp } from '../testApp'
import { wallet } from '../wallet'
import { move } from '../wallet/ledger'
import { endMemberships, joining } from './joining'

const DAY = 24 * 3600_000

let town: Awaited<ReturnType<typeof testApp>>
beforeEach(async () => {
  town = await testApp([groups, joining, ...wallet], 'own', 'man', 'mem', 'out', 'new')
  const { act } = town.ctx.im
  act('own').createGroup('g', 2, '徒步', '', '', ['man', 'mem'], '')
  act('own').setGroupManager('g', true, ['man'])
})

const members = () =>
  town
    .state('own')
    .members.filter(({ groupId }) => groupId === 'g')
    .map(({ memberId }) => memberId)
    .sort()
    .join(' ')
const price = (fee: string, duration = 30, who = 'own') =>
  town.ask(who, '/group/price', { gid: 'g', price: fee, duration })
const audit = (on: boolean, who = 'own') =>
  town.ask(who, '/group/setAudit', { gid: 'g', audit: on ? '1' : '0' })
const request = (who = 'out') => town.ask(who, '/group/request', { gid: 'g', reason: '申请加入群聊' })
const requests = async (who = 'man') => (await town.ask(who, '/group/request/list')).data as JoinRequest[]
const decide = async (status: 1 | 2, who = 'man', id?: number) =>
  town.ask(who, '/group/request/audit', {
    id: `${id ?? (await requests())[0]?.id ?? 0}`,
    status: `${status}`,
  })
const pay = (shown: object = {}, who = 'out') =>
  town.ask(who, '/group/pay', { gid: 'g', price: '9.9', duration: '30', payType: '5', ...shown })
const cashier = (order: { prepayId: string }) =>
  town.ask('nobody', '/phone/cashier', { order: order.prepayId })
const give = (who: string, gold: number) => move(town.ctx.db, who, 'gold', gold, '充值')

/** Puts somebody into the group as their phone does. */
function add(who: string, added: string) {
  try {
    town.ctx.im.act(who).addMembers('g', [added], '')
  } catch {
    return 'refused'
  }
  return members().includes(added) ? 'in' : 'asked'
}

const full = () => run(town.ctx.db, 'UPDATE grp SET maxMemberCount = 3')

test.each([
  ['free', () => {}, { out: 'in', mem: 'in', man: 'in' }],
  ['guarded', () => audit(true), { out: 'refused', mem: 'asked', man: 'in' }],
  ['paid', () => price('9.90'), { out: 'refused', mem: 'refused', man: 'in' }],
  ['full', full, { out: 'refused', mem: 'refused', man: 'refused' }],
  [
    'dismissed',
    () => town.ctx.im.act('own').dismissGroup('g'),
    { out: 'refused', mem: 'refused', man: 'refused' },
  ],
])('into a %s group somebody gets by oneself, by a member and by a manager', async (_, change, expected) => {
  await change()
  const got = Object.fromEntries(
    ['out', 'mem', 'man'].map((who) => {
      const result = add(who, 'out')
      if (result === 'in') town.ctx.im.act('own').kickoffMembers('g', ['out'])
      return [who, result]
    }),
  )
  expect(got).toEqual(expected)
})

test('who runs a group finds its requests and decides each once', async () => {
  expect(await request()).toMatchObject({ code: 409 })
  expect((await audit(true, 'mem')).code).toBe(403)
  await audit(true, 'man')
  const state = async () => (await town.ask('out', '/group/detail?groupId=g')).data
  expect(await state()).toMatchObject({ asked: false, refused: false })
  await request()
  await request()
  expect(await state()).toMatchObject({ asked: true, refused: false })
  expect(add('mem', 'AssistBot')).toBe('refused')
  add('mem', 'new')
  expect(await requests('own')).toMatchObject([
    { userId: 'new', reason: 'mem邀请加入' },
    { userId: 'out', userName: 'out', groupId: 'g', groupName: '徒步', reason: '申请加入群聊' },
  ])
  expect(await requests('mem')).toEqual([])
  const [first, second] = await requests()
  expect((await decide(1, 'mem', first!.id)).code).toBe(403)
  expect((await decide(1, 'out', first!.id)).code).toBe(403)
  const answers = await Promise.all([decide(1, 'man', first!.id), decide(1, 'own', first!.id)])
  expect(answers.map(({ code }) => code).sort()).toEqual([200, 404])
  expect((await decide(2, 'own', second!.id)).code).toBe(200)
  expect((await decide(1, 'man', second!.id)).code).toBe(404)
  expect(await state()).toMatchObject({ asked: false, refused: true })
  expect(members()).toBe('man mem new own')
  expect(await requests()).toEqual([])
  await request()
  expect(await state()).toMatchObject({ asked: true, refused: false })
  // The page of somebody who runs the group still shows the other one's end.
  expect((await requests()).map(({ id }) => id > second!.id)).toEqual([true])
})

test('a request ends when somebody gets in another way, or the group ends; a full group keeps it', async () => {
  await audit(true)
  await request()
  add('man', 'out')
  expect(await requests()).toEqual([])
  await request('new')
  run(town.ctx.db, 'UPDATE grp SET maxMemberCount = 4')
  expect(await decide(1)).toMatchObject({ code: 409, msg: '群成员已满' })
  expect(await requests()).toHaveLength(1)
  town.ctx.im.act('own').dismissGroup('g')
  expect(await requests()).toEqual([])
})

test('a fee turns approval off, and a paid group refuses it', async () => {
  const detail = async () => (await town.ask('out', '/group/detail?groupId=g')).data
  await audit(true)
  expect(await detail()).toMatchObject({ audit: 1, price: 0 })
  await request()
  const [asked] = await requests()
  await price('9.90')
  expect(await decide(1, 'man', asked!.id)).toMatchObject({ code: 404 })
  expect(members()).toBe('man mem own')
  expect(await detail()).toMatchObject({ audit: 0, price: 9.9, duration: 30 })
  expect(await audit(true)).toMatchObject({ code: 409, msg: '付费群不支持邀请确认功能' })
  expect((await audit(false)).code).toBe(200)
  await price('0')
  expect(add('out', 'out')).toBe('in')
})

test('who was removed comes back only when somebody lets them in', async () => {
  const { act } = town.ctx.im
  const detail = async () => (await town.ask('out', '/group/detail?groupId=g')).data
  const removed = () => act('own').kickoffMembers('g', ['out'])
  add('out', 'out')
  removed()
  expect(add('out', 'out')).toBe('refused')
  expect(await detail()).toMatchObject({ audit: 1, asked: false })
  await request()
  expect(add('out', 'out')).toBe('refused')
  expect((await decide(1)).code).toBe(200)
  removed()
  expect(add('mem', 'out')).toBe('in')
  act('out').quitGroup('g')
  expect(add('out', 'out')).toBe('in')

  act('out').quitGroup('g')
  await price('9.90')
  const ordered = await pay({ payType: '2' })
  add('own', 'out')
  removed()
  give('out', 300)
  expect(await pay()).toMatchObject({ code: 403, msg: '你已被移出该群，请联系群主' })
  expect(await detail()).toMatchObject({ closed: true })
  await cashier(ordered.data)
  expect(members()).toBe('man mem own')
  expect((await town.ask('out', '/wallet')).data).toMatchObject({ gold: 300, balance: 9.9 })
})

test('a membership is bought on the terms that were shown, once; the owner has the money', async () => {
  await price('9.90')
  give('out', 300)
  await price('19.90')
  expect(await pay()).toMatchObject({ code: 409, msg: '入群费用或有效期已更改，请确认后再支付' })
  await price('9.90', 7)
  expect((await pay()).code).toBe(409)
  await price('9.90')
  expect((await pay({ price: '0' })).code).toBe(400)
  const answers = await Promise.all([pay(), pay()])
  expect(answers.map(({ code }) => code).sort()).toEqual([200, 409])
  expect(members()).toBe('man mem out own')
  const [own, out] = await Promise.all(
    ['own', 'out'].map(async (who) => (await town.ask(who, '/wallet')).data),
  )
  expect([own.balance, out.gold]).toEqual([9.9, 201])
})

test('who pays twice at the cashier, or for a group that is gone, has the money back', async () => {
  await price('9.90')
  const orders = await Promise.all([
    pay({ payType: '2' }),
    pay({ payType: '2' }),
    pay({ payType: '2' }, 'new'),
  ])
  expect(members()).toBe('man mem own')
  await cashier(orders[0]!.data)
  await cashier(orders[1]!.data)
  expect(members()).toBe('man mem out own')
  town.ctx.im.act('own').dismissGroup('g')
  await cashier(orders[2]!.data)
  const held = await Promise.all(
    ['own', 'out', 'new'].map(async (who) => (await town.ask(who, '/wallet')).data.balance),
  )
  expect(held).toEqual([9.9, 9.9, 9.9])
  expect(
    all(
      town.ctx.db,
      `SELECT userId FROM wallet w
       WHERE balance != (SELECT total(amount) FROM entry e WHERE e.userId = w.userId AND holding = 'balance')`,
    ),
  ).toEqual([])
})

test('an order from before opens no group that takes nobody for a fee any more', async () => {
  await price('9.90')
  const order = await pay({ payType: '2' })
  await price('0')
  await audit(true)
  expect((await cashier(order.data)).data).toEqual({ isDelivered: false })
  expect(members()).toBe('man mem own')
  expect((await town.ask('out', '/wallet')).data.balance).toBe(9.9)
})

test('a membership that has run out ends, also if the server was down that day, and can be bought again', async () => {
  await price('9.90')
  for (const who of ['out', 'new']) {
    give(who, 300)
    await pay({}, who)
  }
  town.ctx.im.act('own').setGroupManager('g', true, ['new'])
  const extra = '{"groupNickname":"慢慢走"}'
  town.ctx.im.act('out').modifyGroupMemberExtra('g', 'out', extra)
  endMemberships(town.ctx, Date.now() + 29 * DAY)
  expect(members()).toBe('man mem new out own')
  endMemberships(town.ctx, Date.now() + 90 * DAY)
  expect(members()).toBe('man mem new own')
  const notice = toBase64('{"g":"g","o":"own","ms":["out"],"e":1}')
  for (const who of ['out', 'mem'])
    expect(town.state(who).messages.at(-1)).toMatchObject({ content: { binaryContent: notice } })
  const own = () => town.state('out').members.find(({ memberId }) => memberId === 'out')
  expect((await pay()).code).toBe(200)
  expect(own()).toMatchObject({ extra })

  endMemberships(town.ctx, Date.now() + 90 * DAY)
  add('man', 'out')
  expect(own()).toMatchObject({ extra })
  endMemberships(town.ctx, Date.now() + 90 * DAY)
  expect(members()).toBe('man mem new out own')
})

test('who pays again after a lost answer pays once, but anew when they have left meanwhile', async () => {
  await price('9.90')
  give('out', 300)
  const tryAgain = () => pay({ requestId: 'a', again: true })
  for (const wasPaid of [undefined, true]) expect((await tryAgain()).wasPaid).toBe(wasPaid)
  town.ctx.im.act('out').quitGroup('g')
  expect((await tryAgain()).wasPaid).toBeUndefined()
  expect(members()).toBe('man mem out own')
  expect((await town.ask('out', '/wallet')).data.gold).toBe(102)
})

test('a decision that a browser sends twice is the same one', async () => {
  await audit(true)
  await request()
  const [{ id } = { id: 0 }] = await requests()
  const answer = { id, status: 1, requestId: 'a' }
  for (const _ of [1, 2])
    expect(await town.ask('man', '/group/request/audit', answer)).toMatchObject({ code: 200 })
})

test('where joining has become free, nobody has to leave', async () => {
  await price('9.90')
  give('out', 300)
  await pay()
  await price('0')
  endMemberships(town.ctx, Date.now() + 90 * DAY)
  await price('9.90')
  endMemberships(town.ctx, Date.now() + 900 * DAY)
  expect(members()).toBe('man mem out own')
})
