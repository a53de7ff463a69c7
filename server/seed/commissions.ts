import { run } from '../base/sql'
import { earnFromGift } from '../commissions/earnings'
import { codeOf, invite } from '../commissions/invitations'
import type { Context } from '../context'
import { findWallet } from '../wallet/ledger'
import { payOut, settlePayouts } from '../wallet/payouts'
import { timeOf } from './replay'

/** Who brought whom, so many days ago. Some came only today, so that each month begins with somebody. */
const invited = `chen lin 200, lin su 120, lin ye 95, lin n3 64, lin n14 58, lin n19 33, lin n10 0, su n5 40, su n6 21,
  wang n2 60, wang n11 12, wang n17 0, wang n21 0, gu n8 15, gu n18 0, zhou n12 9, chen n4 6, he n16 3`

/** They have turned their backs on the app. */
const lost = ['n14', 'n19']

/** What gifts cost, in gold, over and over. */
const prices = [100, 250, 50, 150, 500, 200, 90, 330, 60, 180, 120]
const givers = ['su', 'ye', 'su', 'n3', 'n5', 'su', 'ye']
const GIFTS = 46

/** What 林晓雨 can withdraw, in cents. */
const LEFT = 32_640

/** Invitations and what they have earned. */
export function commissionsOfScene({ db }: Context) {
  for (const one of invited.split(',')) {
    const [inviter = '', invitee = '', daysAgo] = one.trim().split(' ')
    invite(db, invitee, codeOf(db, inviter), timeOf(Number(daysAgo), '00:03'))
    if (!lost.includes(invitee))
      run(db, 'UPDATE invitation SET seenAt = ? WHERE inviteeId = ?', Date.now(), invitee)
  }

  for (let i = 0; i < GIFTS; i++) {
    const time = timeOf(GIFTS + 2 - i, `${9 + (i % 12)}:${10 + ((i * 7) % 50)}`)
    earnFromGift(db, givers[i % givers.length]!, prices[i % prices.length]!, time)
  }
  const payouts = [
    { daysAgo: 16, account: '晓雨的支付宝', amount: 12_000, fee: 240 },
    { daysAgo: 15, account: '13800000001', amount: 10_000, fee: 200 },
  ]
  const earned = findWallet(db, 'lin')!.commission
  earnFromGift(db, 'su', (LEFT + 10_000 - earned) / 5, timeOf(0, '00:04'))
  for (const { daysAgo, ...payout } of payouts) {
    const time = timeOf(daysAgo, '10:20')
    payOut(db, { userId: 'lin', channel: 1, holding: 'commission', ...payout }, time)
    settlePayouts(db, time + 12_000)
  }

  // Rockets for the opening of the restaurant: with them 王大勇 can become a VIP.
  for (const clock of ['18:08', '18:30', '19:15']) earnFromGift(db, 'n2', 1314 * 26, timeOf(45, clock))
}
