/*
 * Runs the wallet's features together with those that touch them, mostly through requests, and
 * checks answers and holdings. Each test gets a new app with the users lin and chen; money is put
 * in through the ledger, orders are paid at the cashier, and payouts are ended by calling
 * `settlePayouts` with a time in the future. Holdings are compared in yuan and coins, while the
 * ledger and the till count in cents.
 */
import { beforeEach, expect, test } from 'vitest'
import { wallet } from '.'
import { closing } from '../accounts/closing'
import { nearby } from '../accounts/nearby'
import { all } from '../base/sql'
import { updateTables } from '../base/tables'
import { bars } from '../bars'
import { complaints } from '../complaints'
import { decorations } from '../decorations'
import { feedback } from '../feedback'
import { favourites } from '../favourites'
import { follows } from '../follows'
import { repeats } from '../repeats'
import { testApp } from '../testApp'
import { move } from './ledger'
import { settlePayouts } from './payouts'

let town: Awaited<ReturnType<typeof testApp>>
beforeEach(async () => {
  town = await testApp(
    [...wallet, closing, nearby, favourites, follows, complaints, decorations, feedback, ...bars],
    'lin',
    'chen',
  )
  town.ctx.accounts.signOff = () => ({ others: [] })
})

const ask = (path: string, body?: object, who = 'lin') => town.ask(who, path, body)
/**
 * Gives yuan first, then coins: [95, 50] is 95 yuan and 50 coins. It needs an open wallet, since
 * there is no `data` without one.
 */
const held = async (who = 'lin') => {
  const { balance, gold } = (await ask('/wallet', undefined, who)).data
  return [balance, gold]
}
/**
 * Books straight into the ledger, which opens the wallet and writes an entry, so the sums still
 * agree.
 */
const give = (yuan: number, who = 'lin') => move(town.ctx.db, who, 'balance', yuan * 100, '充值')

/** Pays at the trial cashier; "wechat" answers a record, "alipay" a text. */
const numberOf = (order: any) => order.prepayId ?? new URLSearchParams(order).get('out_trade_no')
/**
 * The cashier doesn't ask who is signed in, so a user unknown to the app can pay.
 */
const payOrder = (order: any) => ask('/phone/cashier', { order: numberOf(order) }, 'nobody')

/** Wallets whose holdings aren't the sum of their entries. */
const unbalanced = () =>
  all(
    town.ctx.db,
    `SELECT userId FROM wallet w WHERE balance < 0 OR gold < 0
       OR balance != (SELECT total(amount) FROM entry e WHERE e.userId = w.userId AND holding = 'balance')
       OR gold != (SELECT total(amount) FROM entry e WHERE e.userId = w.userId AND holding = 'gold')`,
  )

test('without a wallet the server says so; a pay password opens one, and only a code changes it', async () => {
  expect(await ask('/wallet')).toEqual({ code: 200, msg: '未开通钱包' })
  for (const pwd of ['12345', '1234567', 'abcdef'])
    expect(await ask('/wallet/pwd', { pwd })).toMatchObject({ code: 400 })
  // The first password needs no code, and the leading zero must survive, so it is kept as text.
  expect(await ask('/wallet/pwd', { pwd: '012345' })).toEqual({ code: 200, msg: 'success' })
  expect((await ask('/wallet')).data).toMatchObject({ balance: 0, gold: 0, hasPassword: true })
  expect(await ask('/wallet/pwd', { pwd: '999999' })).toMatchObject({ code: 400, msg: '请先获取验证码' })
  expect(JSON.stringify(all(town.ctx.db, 'SELECT * FROM wallet'))).not.toContain('012345')

  const first = (pwd: string, requestId = '') => ask('/wallet/pwd', { pwd, requestId }, 'chen')
  // Two requests share an id and one has its own, all before a password is stored. Hashing is
  // awaited, so any of them may be first to store.
  const answers = await Promise.all([first('111111', 'a'), first('111111', 'a'), first('222222', 'b')])
  // Whichever is hashed first wins, and so does its repetition.
  const [one, again, other] = answers.map(({ code }) => code)
  // If "b" got 200, both requests of "a" find a password and lack a code; otherwise both of them
  // succeed.
  expect([one, again].every((code) => code === (other === 200 ? 400 : 200))).toBe(true)
})

// The cases sit at the limits: 1000000 yuan is the most that is allowed and one cent more is
// refused, a third decimal is refused instead of rounded, and "9.9" is 990 cents, not 909.
test.each([
  ['0', 400],
  ['0.00', 400],
  ['-1', 400],
  ['1.005', 400],
  ['1e3', 400],
  [' 1', 400],
  ['1000000.01', 400],
  ['1000000', 200],
  ['0.01', 200],
  ['9.9', 200],
])('an amount of "%s" to recharge is answered with %i', async (amount, code) => {
  expect(await ask('/wallet/charge', { amount, payType: '2' })).toMatchObject({ code })
  // An order alone neither moves money nor opens a wallet.
  expect((await ask('/wallet')).data).toBeUndefined()
})

test('an order is credited once, however late and often the payment app reports it', async () => {
  const { data: order } = await ask('/wallet/charge', { amount: '20', payType: '1' })
  // Asked before the payment, because the cashier answers 409 for a paid order.
  const shown = await town.ask('nobody', `/phone/cashier?order=${numberOf(order)}`)
  expect(shown.data).toEqual({ title: '余额充值', price: '20.00' })
  // The first report delivers and closes the order; the others find `paidAt` set and only repeat
  // the result.
  const answers = await Promise.all([payOrder(order), payOrder(order), payOrder(order)])
  expect(answers.map(({ code }) => code)).toEqual([200, 200, 200])
  expect(await held()).toEqual([20, 0])
  expect(await payOrder({ prepayId: 'guessed' })).toMatchObject({ code: 404 })
  expect((await ask('/wallet/page')).data).toMatchObject({
    total: 1,
    result: [{ description: '充值', amount: '20.00', transactionType: 'in' }],
  })
})

test('the balance pays with the password alone, and a repeated request pays once', async () => {
  give(100)
  const buy = (fields: object) => ask('/wallet/charge/gold', { amount: '5', payType: '0', ...fields })
  expect(await buy({ password: '000000' })).toMatchObject({ msg: '请先设置支付密码' })
  await ask('/wallet/pwd', { pwd: '000001' })
  expect(await buy({ password: '000000' })).toMatchObject({ msg: '支付密码错误，请重试' })
  expect(await buy({ password: '000001', amount: '1.5' })).toMatchObject({ msg: '请输入整数金额' })
  // `coinAmount` is not read by the route: the coins come from the price, 5 yuan making 50.
  const request = { password: '000001', requestId: 'a', coinAmount: 9999 }
  await Promise.all([buy(request), buy(request), buy(request)])
  expect(await held()).toEqual([95, 50])
  // 95 yuan are left, so 96 are refused before any coins are delivered.
  expect(await buy({ password: '000001', requestId: 'b', amount: '96' })).toMatchObject({ msg: '余额不足' })
  expect(await held()).toEqual([95, 50])

  for (let i = 0; i < 5; i++) await buy({ password: '999999' })
  // After five wrong tries even the right password is refused.
  expect(await buy({ password: '000001' })).toMatchObject({ code: 429 })
})

test('who pays again after a lost answer hears that it was paid; a browser that asks twice does not', async () => {
  give(100)
  await ask('/wallet/pwd', { pwd: '111111' })
  await ask('/wallet/bind/alipay', { alipayAccount: 'lin@example.com', realname: '林晓雨' })
  const done = { code: 200, msg: 'success' }
  const ways: [string, object][] = [
    ['/wallet/withdraw', { channel: '1', amount: '7' }],
    ['/wallet/charge/gold', { payType: '0', amount: '7' }],
  ]
  for (const [path, fields] of ways) {
    const pay = (more: object) => ask(path, { ...fields, password: '111111', ...more })
    // Without `again` the repetition gets the plain answer, as if it were the first, and pays
    // nothing.
    for (const _ of [1, 2]) expect(await pay({ requestId: path })).toEqual(done)
    expect(await pay({ requestId: path, again: true })).toEqual({ ...done, wasPaid: true })
    // `again` with an id that was never paid is an ordinary payment.
    expect(await pay({ requestId: `${path}2`, again: true })).toEqual(done)
  }
  // Each way paid twice, once for each request id: 100 - 4 × 7 = 72 yuan, and 2 × 70 coins.
  expect(await held()).toEqual([72, 140])

  const order = { amount: '7', payType: '1', requestId: 'order' }
  const made = await ask('/wallet/charge', order)
  // No money has moved for an order, so the repetition gets the same order back and no `wasPaid`.
  expect(await ask('/wallet/charge', { ...order, again: true })).toEqual(made)
})

test('who takes another way to pay after a lost answer pays once', async () => {
  give(100)
  await ask('/wallet/pwd', { pwd: '111111' })
  const pay = (requestId: string, payType: string) =>
    ask('/wallet/charge/gold', { amount: '7', payType, password: '111111', requestId, again: true })
  expect((await pay('a', '0')).data).toBeUndefined()
  // The balance has already paid for request "a", so no Alipay order is made for it.
  expect(await pay('a', '1')).toEqual({ code: 200, msg: 'success', wasPaid: true })

  // Here nothing is paid at first: an order for one payment app doesn't stand for another way to
  // pay, so each change of `payType` is carried out afresh.
  expect(await pay('b', '1')).toMatchObject({ data: expect.stringContaining('out_trade_no') })
  expect(await pay('b', '2')).toMatchObject({ data: { mchId: 'tessaly' } })
  expect(await pay('b', '0')).toEqual({ code: 200, msg: 'success' })
  // Only the two payments from the balance count: 100 - 2 × 7 yuan and 2 × 70 coins.
  expect(await held()).toEqual([86, 140])
})

test('who tries again when the payout has failed gets a new one', async () => {
  give(100)
  await ask('/wallet/pwd', { pwd: '111111' })
  const bind = (alipayAccount: string) => ask('/wallet/bind/alipay', { alipayAccount, realname: '林晓雨' })
  const withdraw = () =>
    ask('/wallet/withdraw', { channel: '1', amount: '50', password: '111111', requestId: 'a', again: true })
  // "lin" is neither a mobile number nor a mail address, so this payout will fail when it is
  // settled.
  await bind('lin')
  await withdraw()
  settlePayouts(town.ctx.db, Date.now() + 60_000)
  expect(await held()).toEqual([100, 0])
  await bind('lin@example.com')
  // The request id is the same, but its payout has failed, so it no longer stands and a new one is
  // made.
  expect(await withdraw()).toEqual({ code: 200, msg: 'success' })
  // The new payout is still on its way, which is enough for it to stand.
  expect(await withdraw()).toMatchObject({ wasPaid: true })
  expect(await held()).toEqual([50, 0])

  // So an older server kept it, which was stopped before its answer arrived.
  town.ctx.db.exec(`UPDATE repeat SET answer = 'null'; UPDATE step SET done = 1 WHERE owner = 'repeats'`)
  // The stored answer no longer holds the id of a payout, and the request must still count as paid
  // after the tables are updated.
  updateTables(town.ctx.db, [repeats])
  expect(await withdraw()).toMatchObject({ wasPaid: true })
})

test('what a feature can no longer deliver goes to the balance of whoever paid', async () => {
  let isOpen = true
  let price = 990
  const sell = town.ctx.till.sells<{ place: number }>({
    name: 'ticket',
    payTypes: [0, 2, 5],
    deliver(buyer, { place }, paid) {
      if (!isOpen) throw new Error('sold out')
      move(town.ctx.db, 'chen', 'balance', paid, `${buyer}的${place}号票`)
    },
  })
  const buy = async (payType: number) => {
    const bill = () => ({ title: '门票', price, terms: { place: 7 } })
    // The till reads only `me` and the input of a request here, so a bare object will do.
    const answer = await sell({ me: 'lin', body: { payType, requestId: '' } } as never, bill)
    return 'data' in answer && answer.data
  }
  // Type 1 is not among the ticket's ways to pay.
  await expect(buy(1)).rejects.toThrow('不支持这种支付方式')

  // Exactly one ticket's worth: 990 cents cost 99 coins.
  move(town.ctx.db, 'lin', 'gold', 99, '购买金币')
  await buy(5)
  expect([await held(), await held('chen')]).toEqual([
    [0, 0],
    [9.9, 0],
  ])
  await expect(buy(5)).rejects.toThrow('金币不足，请先充值')

  const [first, second] = [await buy(2), await buy(2)]
  // Both orders were made at 990 cents and keep that price, whatever the bill would say now.
  price = 5000
  expect((await payOrder(first)).data).toEqual({ isDelivered: true })
  isOpen = false
  // Delivery throws, so the price goes to the buyer's balance and the order is closed as refunded.
  // The second report reads that mark and gives nothing back again.
  for (const _ of [1, 2]) expect((await payOrder(second)).data).toEqual({ isDelivered: false })
  // Lin has the refund of 9.9; chen has 9.9 from the coins and 9.9 from the first order.
  expect([await held(), await held('chen')]).toEqual([
    [9.9, 0],
    [19.8, 0],
  ])
})

test('a payout arrives, or its money comes back once with the reason', async () => {
  give(50)
  await ask('/wallet/pwd', { pwd: '123456' })
  const withdraw = (fields: object) =>
    ask('/wallet/withdraw', { channel: '1', amount: '5', password: '123456', ...fields })
  expect(await withdraw({})).toMatchObject({ msg: '请先在右上角进行账号设置' })
  // Binding accepts this account; it is found to be wrong only when the payout is settled.
  await ask('/wallet/bind/alipay', { alipayAccount: 'not an account', realname: '林晓雨' })
  for (const amount of ['0.09', '200.01']) {
    expect(await withdraw({ amount })).toMatchObject({ msg: '提现金额需要在0.1和200之间' })
  }
  expect(await withdraw({ password: '111111' })).toMatchObject({ msg: '支付密码错误，请重试' })
  await withdraw({})
  // `payOut` strips the blank at the end, without which the address wouldn't be recognised and the
  // payout would fail.
  await ask('/wallet/bind/alipay', { alipayAccount: 'lin@example.com ', realname: '林晓雨' })
  await withdraw({ amount: '0.1' })
  await ask('/user/bankcard/add', { cardNo: '6225881234567890', bankName: '招商银行', realName: '林晓雨' })
  const [card] = (await ask('/user/bankcard/list')).data
  const toCard = { payType: '3', amount: '44.9', password: '123456', bankCardId: card.id }
  // The card belongs to lin, so chen can't withdraw to it.
  expect(await ask('/wallet/charge', toCard, 'chen')).toMatchObject({ msg: '请选择银行卡' })
  await ask('/wallet/charge', toCard)
  // The money leaves at once: 5 + 0.1 + 44.9 is all of the 50. The card's fee of 27 cents is part
  // of its amount and not taken on top.
  expect(await held()).toEqual([0, 0])
  expect(all(town.ctx.db, 'SELECT fee FROM payout ORDER BY id')).toEqual([
    { fee: 0 },
    { fee: 0 },
    { fee: 27 },
  ])

  // None of the payouts has been on its way for ten seconds yet, so nothing changes.
  settlePayouts(town.ctx.db)
  expect(await held()).toEqual([0, 0])
  // The second round finds no payout in state 0, so the failed one is given back once.
  for (const _ of [1, 2]) settlePayouts(town.ctx.db, Date.now() + 11_000)
  expect(await held()).toEqual([5, 0])
  const { result, hasMore } = (await ask('/withdraw/list')).data
  expect(hasMore).toBe(false)
  expect(result.map((row: any) => [row.channel, row.amount, row.state, !!row.remark])).toEqual([
    [3, '44.90', 1, false],
    [1, '0.10', 1, false],
    [1, '5.00', -1, true],
  ])
})

test('a store purchase is credited to its buyer once, whoever hands the receipt in', async () => {
  const bought = await ask('/phone/store/buy', { id: 'x', productId: 'gold70', username: 'lin' })
  expect(await ask('/phone/store/buy', { id: 'x', productId: 'gold70', username: 'lin' })).toEqual(bought)
  // The amount and coins of a dearer product are sent along and must have no effect.
  const charge = { 'receipt-data': bought.data.transactionReceipt, amount: 518, coins: 3626 }
  // Chen hands the receipt in first, yet the coins go to lin, who is named in the purchase.
  const answers = [await ask('/iap/gold/charge', charge, 'chen'), await ask('/iap/gold/charge', charge)]
  expect(answers.map(({ data }) => data)).toEqual([{ coins: 70 }, { coins: 70 }])
  expect(await held()).toEqual([0, 70])
  expect(await ask('/iap/gold/charge', { 'receipt-data': 'made up' })).toMatchObject({ code: 400 })

  // Credited but not finished, the purchase is still listed.
  expect((await ask('/phone/store/purchases')).data).toHaveLength(1)
  await ask('/phone/store/finish', { id: 'x' })
  expect((await ask('/phone/store/purchases')).data).toEqual([])
})

test('an account with money stays open; a closed one keeps no card, no password and no order', async () => {
  give(20)
  await ask('/wallet/pwd', { pwd: '123456' })
  await ask('/wallet/bind/alipay', { alipayAccount: 'lin@example.com', realname: '林晓雨' })
  await ask('/user/bankcard/add', { cardNo: '6225881234567890', bankName: '招商银行', realName: '林晓雨' })
  // This order stays unpaid, to see that closing the account removes it.
  const { data: order } = await ask('/wallet/charge', { amount: '20', payType: '2' })
  const close = () => ask('/user/info/cancel')
  expect(await close()).toEqual({ code: 409, msg: '钱包里还有 20.00 元，请提现后再注销' })
  // The balance is 0 from here on, so the next refusal comes from the payout alone.
  await ask('/wallet/withdraw', { channel: '1', amount: '20', password: '123456' })
  expect(await close()).toEqual({ code: 409, msg: '有一笔提现正在处理，请到账后再注销' })
  settlePayouts(town.ctx.db, Date.now() + 11_000)
  expect(await close()).toEqual({ code: 200, msg: 'success' })
  expect(await payOrder(order)).toMatchObject({ code: 404 })
  expect((await ask('/user/bankcard/list')).data).toEqual([])
  // The wallet's row remains after closing; only what money could be paid with or to is emptied.
  expect((await ask('/wallet')).data).toMatchObject({ balance: 0, hasPassword: false, alipayAccount: '' })
})

test('after many movements at the same time every wallet is the sum of its entries', async () => {
  const people = ['lin', 'chen']
  for (const who of people) {
    give(30, who)
    await ask('/wallet/pwd', { pwd: '123456' }, who)
    // No such account is known to Alipay's pattern, so every payout fails and its return is booked
    // as well.
    await ask('/wallet/bind/alipay', { alipayAccount: 'nobody', realname: who }, who)
  }
  const orders = await Promise.all(
    people.map((who) => ask('/wallet/charge', { amount: '7.77', payType: '2' }, who)),
  )
  // Twelve steps with nine ids: steps 9 and 10 repeat the requests of 0 and 1. Three purchases of
  // 8 and three withdrawals of 6.5 come to 43.5 yuan, more than 30 + 7.77, so some are refused,
  // and those must leave no entry.
  const steps = people.flatMap((who) =>
    Array.from({ length: 12 }, (_, i) => {
      const how = { password: '123456', requestId: String(i % 9) }
      if (i % 3 === 0) return () => ask('/wallet/charge/gold', { amount: '8', payType: '0', ...how }, who)
      if (i % 3 === 1) return () => ask('/wallet/withdraw', { channel: '1', amount: '6.5', ...how }, who)
      // Each person reports both orders twice, so each order is reported four times.
      return () => payOrder(orders[i % 2]!.data)
    }),
  )
  await Promise.all(steps.map((step) => step()))
  settlePayouts(town.ctx.db, Date.now() + 11_000)
  expect(unbalanced()).toEqual([])
  const credited = all(town.ctx.db, "SELECT 1 FROM entry WHERE amount = 777 AND holding = 'balance'")
  // One credit of 7.77 for each of the two orders, despite eight reports.
  expect(credited).toHaveLength(2)
})
