/*
 * Tests invitations, commissions, VIP standing, the leaderboard and withdrawals through the app's
 * own routes. Each test starts from a fresh town in which chen invited lin and lin invited new, so
 * gifts from new earn lin half and chen a tenth of their cost. Where a route would take too long
 * or cannot reach a state, rows are written straight into the database. Stored amounts are in
 * cents, answers in yuan.
 */
import { beforeEach, expect, test } from 'vitest'
import { commissions } from '.'
import { all, run } from '../base/sql'
import { gifts } from '../gifts'
import { groups } from '../groups'
import { joining } from '../groups/joining'
import { testApp } from '../testApp'
import { wallet } from '../wallet'
import { move } from '../wallet/ledger'
import { settlePayouts } from '../wallet/payouts'
import { monthOf } from './earnings'
import { codeOf, invite } from './invitations'

let town: Awaited<ReturnType<typeof testApp>>
/** 陈 invited 林, who invited the newcomer. */
beforeEach(async () => {
  town = await testApp([...wallet, ...commissions, gifts, groups, joining], 'chen', 'lin', 'new', 'other')
  const { db, im } = town.ctx
  invite(db, 'lin', codeOf(db, 'chen'))
  // The code is sent in lower case on purpose: the tests below rely on its still being recognised.
  invite(db, 'new', codeOf(db, 'lin').toLowerCase())
  move(db, 'new', 'gold', 10_000, '购买金币')
  // 100,000 cents, which is 1000 yuan.
  move(db, 'new', 'balance', 100_000, '充值')
  im.act('lin').createGroup('g', 2, '徒步', '', '', [], '')
})

const ask = async (who: string, path: string, body?: object) => town.ask(who, path, body)
const balance = async (who: string) => (await ask(who, '/withdrawal/balance')).data as number
/**
 * The order matters for the expected lists: inviter, the inviter's inviter, and somebody outside
 * the chain.
 */
const earned = async () => [await balance('lin'), await balance('chen'), await balance('other')]
/**
 * Ten of gift 3 cost 10 yuan, so by default lin earns 5 and chen 1.
 */
const give = (gift: object = {}) => ask('new', '/gift/send', { userId: 'other', giftId: 3, num: 10, ...gift })
/**
 * Follows an order to the cashier, where it is paid under a name that has no account in this town.
 */
const paid = async (order: Promise<{ data: { prepayId: string } }>) =>
  ask('nobody', '/phone/cashier', { order: (await order).data.prepayId })

// Gifts alone earn commission; recharges, gold and group fees leave all three at 0. Half a yuan
// splits into 0.25 and 0.05, so shares go down to single cents.
test.each<[string, () => unknown, number[]]>([
  ['a paid gift', give, [5, 1, 0]],
  ['one to the inviter', () => give({ userId: 'lin' }), [5, 1, 0]],
  ['one that costs half a yuan', () => give({ giftId: 2, num: 1 }), [0.25, 0.05, 0]],
  ['a free gift', () => give({ giftId: 1 }), [0, 0, 0]],
  ['a recharge', () => paid(ask('new', '/wallet/charge', { amount: '100', payType: '2' })), [0, 0, 0]],
  ['gold', () => paid(ask('new', '/wallet/charge/gold', { amount: '100', payType: '2' })), [0, 0, 0]],
  [
    'a group fee',
    async () => {
      await ask('lin', '/group/price', { gid: 'g', price: '9.9', duration: 30 })
      const fee = { gid: 'g', price: '9.9', duration: '30', payType: '5' }
      expect(await ask('new', '/group/pay', fee)).toMatchObject({ code: 200 })
    },
    [0, 0, 0],
  ],
  [
    'a gift whose answer was lost',
    async () => {
      // Three sends with one request id earn 5 and not 15.
      for (const _ of [1, 2, 3]) await give({ requestId: 'again' })
    },
    [5, 1, 0],
  ],
  [
    'a gift when the inviter has closed the account',
    async () => {
      // A closed inviter earns nothing, yet chen one step further up still gets the usual 1.
      run(town.ctx.db, `UPDATE user SET deleted = 1 WHERE id = 'lin'`)
      await give()
    },
    [0, 1, 0],
  ],
  ['a gift that is refused', () => give({ num: 9999 }), [0, 0, 0]],
])('%s earns inviter, their inviter and others so much', async (_, pay, expected) => {
  await pay()
  expect(await earned()).toEqual(expected)
})

test('who invited whom is settled with the account; unknown codes say nothing', async () => {
  const { db } = town.ctx
  // Neither an unknown nor an empty code may leave an invitation behind or throw.
  invite(db, 'other', 'ABCDEFGH')
  invite(db, 'other', '')
  expect(all(db, `SELECT inviterId FROM invitation WHERE inviteeId = 'other'`)).toEqual([])
  const page = await town.get('nobody', `/register?ref=${codeOf(db, 'lin')}`)
  expect(page.body).toContain('lin邀请你加入')
  // U+202E turns the direction of the text after it. The page must wrap the name in the isolating
  // marks U+2068 and U+2069, so that the sentence around it still reads the right way.
  run(db, `UPDATE user SET displayName = 'x' || char(0x202e) WHERE id = 'lin'`)
  const turned = await town.get('nobody', `/register?ref=${codeOf(db, 'lin')}`)
  expect(turned.body).toContain('\u2068x\u202e\u2069邀请你加入')
  // A code that belongs to nobody gives 404, and its text must not come back as markup.
  for (const ref of ['', 'NOBODY', '"><script>alert(1)</script>']) {
    const unknown = await town.get('nobody', `/register?ref=${encodeURIComponent(ref)}`)
    expect([unknown.statusCode, unknown.body.includes('<script')]).toEqual([404, false])
  }
})

// Commission, rewards and gold must never create money, even among accounts that invited each
// other and are all VIP. All 9 pairs of payer and receiver are tried, paying oneself included,
// with three ways to pay for each.
test('three accounts of one person never hold more together, whatever they pay each other', async () => {
  const { db, im } = town.ctx
  // Everything the wallets hold, in cents; one gold counts as 10.
  const worth = () =>
    all<{ cents: number }>(db, 'SELECT sum(balance + commission + gold * 10) AS cents FROM wallet')[0]!.cents
  for (const who of ['chen', 'lin', 'new']) {
    await ask(who, '/wallet/pwd', { pwd: '123456' })
    // As VIPs they also draw the invitee reward, the most generous case.
    run(db, 'INSERT INTO vip VALUES (?, 0)', who)
    move(db, who, 'balance', 10_000, '充值')
    im.act(who).createGroup(`of ${who}`, 2, '群', '', '', [], '')
    await ask(who, '/group/price', { gid: `of ${who}`, price: '5', duration: 30 })
  }
  let before = worth()
  for (const from of ['new', 'lin', 'chen']) {
    const pay = { payType: '0', password: '123456' }
    for (const to of ['new', 'lin', 'chen']) {
      const fee = { gid: `of ${to}`, price: '5', duration: '30', ...pay }
      const ways = [
        () => ask(from, '/wallet/charge/gold', { amount: '20', ...pay }),
        () => ask(from, '/gift/send', { userId: to, giftId: 3, num: 10 }),
        () => ask(from, '/group/pay', fee),
      ]
      for (const way of ways) {
        await way()
        expect(worth()).toBeLessThanOrEqual(before)
        // The bar drops with each payment, so a later one cannot win back unnoticed what an
        // earlier one cost.
        before = worth()
      }
    }
  }
})

test('a VIP has a yuan for an invitee whose gifts have cost ten', async () => {
  const { db } = town.ctx
  // Naming somebody else in the request does not help: lin is the one asking and does not qualify.
  expect(await ask('lin', '/commission/upgrade/vip', { userId: 'chen' })).toMatchObject({ code: 403 })
  run(db, `INSERT INTO vip VALUES ('lin', 0)`)
  await give({ giftId: 3, num: 9 })
  // Nine yuan of gifts give half, 4.5, and no reward yet.
  expect(await balance('lin')).toBe(4.5)
  await give({ giftId: 3, num: 1 })
  await give({ giftId: 3, num: 10 })
  // The tenth yuan adds 0.5 and the reward of 1, making 6; ten more yuan add 5, making 11. For
  // chen it is 0.9 + 0.1 + 1 = 2.
  expect(await earned()).toEqual([11, 2, 0])
  const rewards = (await ask('lin', '/commission/record/list?commissionType=1')).data
  // One reward in all, although the gifts have now cost 20.
  expect(rewards).toMatchObject({ total: 1, records: [{ username: 'new', commissionAmount: '1.00' }] })
})

test('a hundred invitees or five thousand yuan in one month make a VIP, whatever the request says', async () => {
  const { db } = town.ctx
  const check = async () => (await ask('lin', '/commission/upgrade/check')).data
  // lin has one invitee, so 99 of the hundred are lacking.
  expect(await check()).toMatchObject({ canUpgrade: false, inviteCountNeeded: 99, commissionNeeded: 5000 })
  // Writes commission directly, with time 0: it is the `month` column that decides where an amount
  // counts.
  const earn = (amount: number, month = monthOf(Date.now())) =>
    run(
      db,
      `INSERT INTO commission (userId, type, amount, fromId, viaId, month, time)
       VALUES ('lin', 2, ?, 'new', 'new', ?, 0)`,
      amount,
      month,
    )
  // 4999.99 yuan in another month do not bring this month any closer.
  earn(499_999, '2020-03')
  expect(await check()).toMatchObject({ canUpgrade: false, commissionNeeded: 5000 })
  earn(499_999)
  expect(await check()).toMatchObject({ canUpgrade: false, commissionNeeded: 0.01 })
  // One more cent makes 500,000, exactly the 5000 yuan.
  earn(1)
  expect(await check()).toMatchObject({ canUpgrade: true })
  // Moves this month's rows to 2020-04 and leaves 2020-03 alone. The full sum now lies in a past
  // month, which still qualifies.
  run(db, "UPDATE commission SET month = '2020-04' WHERE month > '2020-03'")
  expect(await check()).toMatchObject({ canUpgrade: true })
  expect(await ask('lin', '/commission/upgrade/vip', {})).toMatchObject({ code: 200 })
  expect((await ask('lin', '/invite/overview/info')).data).toMatchObject({
    levelType: 2,
    levelName: 'VIP会员',
    levelRewardDesc: '成为VIP后，好友送礼满10元时，奖励1元',
  })
  expect((await ask('chen', '/invite/overview/info')).data.levelType).toBe(1)
})

test('closed accounts make no VIP and no rank; who is VIP stays it', async () => {
  const { db } = town.ctx
  // With new, these 99 make a hundred invitees.
  for (let i = 0; i < 99; i++) {
    run(db, `INSERT INTO user (id, veyraId, displayName, updateDt) VALUES (?1, ?1, ?1, 0)`, `p${i}`)
    run(db, 'INSERT INTO invitation VALUES (?, ?, ?, 0)', `p${i}`, 'lin', Date.now())
  }
  const standing = async () => [
    (await ask('lin', '/commission/upgrade/check')).data.canUpgrade,
    (await ask('lin', '/leaderboard/my/rank')).data.rank,
  ]
  run(db, `UPDATE user SET deleted = 1 WHERE id LIKE 'p%'`)
  // With them closed lin has one invitee left, as many as chen, who ranks ahead.
  expect(await standing()).toEqual([false, 2])
  run(db, `UPDATE user SET deleted = 0`)
  expect(await standing()).toEqual([true, 1])
  await ask('lin', '/commission/upgrade/vip', {})
  // The standing was granted while the accounts were open, and closing them does not take it back.
  run(db, `UPDATE user SET deleted = 1 WHERE id LIKE 'p%'`)
  expect((await ask('lin', '/invite/overview/info')).data.levelType).toBe(2)
})

test('invitees wait, are active and get lost; the rate counts those who have paid', async () => {
  const { db } = town.ctx
  invite(db, 'other', codeOf(db, 'lin'))
  const states = async () =>
    Object.fromEntries(
      (await ask('lin', '/invite/relation/my/invitees')).data.records.map((one: any) => [one.id, one.status]),
    )
  // Nobody has paid for a gift yet, so both are waiting.
  expect(await states()).toEqual({ new: '待激活', other: '待激活' })
  await give()
  expect(await states()).toEqual({ new: '活跃', other: '待激活' })
  // One of two invitees has paid, hence a rate of 50.
  expect((await ask('lin', '/invite/overview/info')).data).toMatchObject({
    inviteCount: 2,
    monthlyNewInviteCount: 2,
    conversionRate: 50,
    totalCommission: 5,
    monthlyCommission: 5,
  })
  // Unseen for 31 days, both count as lost, whether they had paid or not.
  run(db, 'UPDATE invitation SET seenAt = ?', Date.now() - 31 * 24 * 3600_000)
  expect(await states()).toEqual({ new: '已流失', other: '已流失' })
  // Asking for the wallet is enough to be seen again; new is active once more because of the
  // earlier gift.
  await ask('new', '/wallet')
  expect(await states()).toEqual({ new: '活跃', other: '已流失' })
})

test('the leaderboard ranks the invitations of this month', async () => {
  const { db } = town.ctx
  const rank = async (who: string) => (await ask(who, '/leaderboard/my/rank')).data
  // Rank 0 means not on the board. With just chen and lin on it, a single invitation would reach
  // the first ten.
  expect(await rank('other')).toEqual({ rank: 0, distanceToTop10: 1 })
  // Twelve people with two invitations each overfill the ten places. Their times rise with `i`, so
  // among equals p0 comes first.
  for (let i = 0; i < 12; i++) {
    run(db, `INSERT INTO user (id, veyraId, displayName, updateDt) VALUES (?1, ?1, ?1, 0)`, `p${i}`)
    for (let j = 0; j < 2; j++)
      run(db, 'INSERT INTO invitation VALUES (?, ?, ?, 0)', `${i}of${j}`, `p${i}`, Date.now() + i)
  }
  run(db, `INSERT INTO invitation VALUES ('old', 'other', 5, 0)`)
  const { data } = await ask('lin', '/leaderboard/promotion?limit=10')
  expect(data).toHaveLength(10)
  expect(data[0]).toMatchObject({ rank: 1, userId: 'p0', inviteCount: 2, isCurrentUser: false })
  // The invitation from 1970 does not count for this month. The tenth place holds 2, so other
  // needs 3 to pass it, and lin with 1 needs 2 more.
  expect(await rank('other')).toEqual({ rank: 0, distanceToTop10: 3 })
  expect(await rank('lin')).toMatchObject({ distanceToTop10: 2 })
  for (const id of ['x', 'y', 'z'])
    run(db, `INSERT INTO invitation VALUES (?, 'other', ?, 0)`, id, Date.now())
  expect(await rank('other')).toEqual({ rank: 1, distanceToTop10: 0 })
})

/**
 * A request that is valid by default, so each case below changes just what it is about.
 */
const withdraw = (fields: object = {}) =>
  ask('lin', '/withdrawal/apply', {
    amount: 100.5,
    withdrawalMethod: 1,
    accountInfo: '13800000001',
    password: '123456',
    ...fields,
  })

test('commission is withdrawn with password, account and limits, once for each request, and returns when it fails', async () => {
  const { db } = town.ctx
  move(db, 'lin', 'commission', 50_000, '佣金')
  await ask('lin', '/wallet/pwd', { pwd: '123456' })
  // Limits are tested just outside, at 99.99 and 5000.01. 501 lies within them but above the 500
  // yuan held, and 100.005 has a fraction of a cent.
  const refused = [
    { password: '654321' },
    { password: '' },
    { accountInfo: ' ' },
    { withdrawalMethod: 4 },
    { amount: 99.99 },
    { amount: 5000.01 },
    { amount: 501 },
    { amount: -100 },
    { amount: 100.005 },
  ]
  // The fields stand on both sides so that a failure names the case that got through.
  for (const fields of refused) expect([fields, (await withdraw(fields)).code]).not.toEqual([fields, 200])
  const printed = { withdrawalMethod: 3, accountInfo: '6225 8812 3456 7890' }
  // The same request id twice takes the money once: 500 - 100.5 = 399.5. The spaces in the card
  // number are accepted.
  for (const _ of [1, 2]) expect(await withdraw({ ...printed, requestId: 'a' })).toMatchObject({ code: 200 })
  expect(await balance('lin')).toBe(399.5)
  // This account cannot be paid. The amount leaves the commission at first and is back once the
  // payout has failed, so the balance is 399.5 again.
  await withdraw({ accountInfo: '晓雨' })
  // Settles as if a minute had passed, instead of waiting.
  settlePayouts(db, Date.now() + 60_000)
  expect(await balance('lin')).toBe(399.5)
  const { data } = await ask('lin', '/withdrawal/records')
  // Newest first. The fee of 2.01 is two percent of 100.5 and comes out of the amount, since the
  // balance fell by 100.5 alone.
  expect(data.records).toMatchObject([
    { status: 2, statusName: '提现失败', amount: 100.5 },
    { status: 1, statusName: '已到账', amount: 100.5, fee: 2.01 },
  ])
  // The wallet has its own.
  expect((await ask('lin', '/withdraw/list')).data.total).toBe(0)
  // Commission is kept apart from the wallet's balance, which these withdrawals leave at 0.
  expect((await ask('lin', '/wallet')).data.balance).toBe(0)
})
