import { appServerApi } from '@/api'
import { Config } from '@/base/config'
import { AppError } from '@/base/errors'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { iapChannel, type StorePurchase } from '@/host/appStore'
import { sayPaid } from './payment'

/** What an iPhone's store sells: gold by its price in yuan. */
export const amountOptions = [
  { amount: 1, coins: 7, tag: '推荐' },
  { amount: 6, coins: 42 },
  { amount: 10, coins: 70 },
  { amount: 98, coins: 686 },
  { amount: 298, coins: 2086 },
  { amount: 518, coins: 3626 },
]

/** Paid for, but the app server hasn't given the gold yet. A later restore asks it again. */
export class Uncredited extends AppError {}

function channel() {
  const found = iapChannel()
  if (!found) throw new AppError(0, '未找到 Apple Pay 支付通道')
  return found
}

/** Buys gold in the store and gives the number of coins that the app server has credited. */
export async function buyInStore(amount: number): Promise<number> {
  const store = channel()
  const productid = Config.IAP_PRODUCT_IDS[amount]!
  const username = session.current!.userId
  const buying = store.requestPayment({ productid, username }).catch((error) => {
    logAt('warn', __AT__, '充值失败:', String(error))
    throw new AppError(0, String(error).includes('cancel') ? '支付已取消' : '充值失败，请稍后再试')
  })
  const bought = await session.within(buying)
  try {
    return await settle(bought)
  } catch (error) {
    restoring = undefined
    throw new Uncredited(0, error instanceof AppError ? error.message : '')
  }
}

/** The gold is the server's to give; a purchase that it hasn't credited stays unfinished, so that it isn't lost. */
async function settle(bought: StorePurchase): Promise<number> {
  const { coins } = await appServerApi.creditPurchase(bought.transactionReceipt)
  await finish(bought)
  return coins
}

/** One that stays unfinished is credited no second time. */
const finish = (bought: StorePurchase) =>
  channel()
    .finishTransaction(bought)
    .catch((error) => logAt('warn', __AT__, '关闭订单失败:', String(error)))

let restoring: Promise<void> | undefined
session.attach({ end: () => void (restoring = undefined) })

/** Settles what was bought and never finished, once in a session, and says when coins came of it. */
export function restorePurchases(): Promise<void> {
  return (restoring ??= iapChannel() ? restore() : Promise.resolve())
}

async function restore() {
  let coins = 0
  try {
    for (const bought of await channel().restoreCompletedTransactions()) coins += await handle(bought)
  } catch (error) {
    tryAgainLater('检查未完成订单失败:', error)
  }
  if (coins) sayPaid({}, '恢复成功')
}

/** The coins that the user gets; others may have bought on this phone too. */
async function handle(bought: StorePurchase) {
  if (bought.transactionState === '2') await finish(bought)
  if (bought.transactionState !== '1') return 0
  try {
    const credited = await settle(bought)
    return bought.payment.username === session.current?.userId ? credited : 0
  } catch (error) {
    tryAgainLater('处理未完成订单失败:', error)
    return 0
  }
}

function tryAgainLater(what: string, error: unknown) {
  logAt('error', __AT__, what, String(error))
  restoring = undefined
}
