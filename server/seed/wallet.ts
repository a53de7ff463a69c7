import type { Context } from '../context'
import { giveGuardianBadge } from '../decorations'
import { give } from '../gifts'
import { move } from '../wallet/ledger'
import { payOut, settlePayouts } from '../wallet/payouts'
import { addCard } from '../wallet/withdrawals'
import { timeOf } from './replay'

/** 林晓雨's money over the last weeks: days ago, the time, yuan and what for. */
const movements: [number, string, number, string][] = [
  [24, '10:12', 200, '充值'],
  [23, '18:40', -20, '购买金币'],
  [21, '09:05', 50, '充值'],
  [20, '20:31', -10, '购买金币'],
  [18, '12:20', 88, '充值'],
  [17, '19:55', -30, '购买金币'],
  [15, '08:47', 100, '充值'],
  [14, '21:10', -10, '购买金币'],
  [12, '13:33', 66.6, '充值'],
  [11, '17:02', -20, '购买金币'],
  [10, '22:15', -10, '购买金币'],
  [9, '11:45', 30, '充值'],
  [8, '19:20', -20, '购买金币'],
  [7, '09:58', 20, '充值'],
  [6, '20:08', -10, '购买金币'],
  [5, '12:12', 50, '充值'],
  [4, '18:26', -10, '购买金币'],
  [3, '10:01', 100, '充值'],
  [2, '21:37', -20, '购买金币'],
]

/** 林晓雨 has used her wallet for a while; two gifts have been given. Nobody has a pay password yet. */
export function wallet(ctx: Context) {
  const { db } = ctx
  for (const [daysAgo, clock, yuan, what] of movements) {
    const time = timeOf(daysAgo, clock)
    move(db, 'lin', 'balance', Math.round(yuan * 100), what, time)
    if (yuan < 0) move(db, 'lin', 'gold', -yuan * 10, what, time)
  }
  const payouts = [
    { daysAgo: 13, clock: '15:20', channel: 3, account: '6225880138004321', amount: 10_000 },
    { daysAgo: 5, clock: '16:04', channel: 1, account: '晓雨的支付宝', amount: 5000 },
    { daysAgo: 4, clock: '09:30', channel: 1, account: '13800000001', amount: 5000 },
  ] as const
  for (const { daysAgo, clock, ...payout } of payouts) {
    const time = timeOf(daysAgo, clock)
    payOut(db, { userId: 'lin', ...payout }, time)
    settlePayouts(db, time + 12_000)
  }
  addCard(db, 'lin', { cardNo: '6225880138004321', bankName: '招商银行', realName: '林晓雨' })
  addCard(db, 'lin', { cardNo: '6212260200098765432', bankName: '工商银行', realName: '林晓雨' })
  giveGuardianBadge(db, 'lin', 3)

  move(db, 'chen', 'gold', 100, '购买金币', timeOf(4, '20:30'))
  const toLin = give(ctx, 'chen', { userId: 'lin', groupId: '', giftId: 4, num: 1 }, timeOf(4, '20:36'))
  ctx.im.act('lin').readConversation({ type: 0, target: 'chen', line: 0 }, Number(toLin))
  const toGu = give(ctx, 'lin', { userId: 'gu', groupId: 'hike', giftId: 3, num: 3 }, timeOf(1, '19:40'))
  for (const reader of ['gu', 'chen', 'zhou', 'su']) {
    ctx.im.act(reader).readConversation({ type: 1, target: 'hike', line: 0 }, Number(toGu))
  }
}
