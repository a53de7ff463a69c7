import { toRef } from 'vue'
import { appServerApi, type Wallet } from '@/api'
import { appEvents } from '@/host'
import { useAnswer } from '../lists/useAnswer'
import { useEvent } from '../useEvent'

/** What somebody has who hasn't opened a wallet yet. */
export const unopened: Wallet = {
  balance: 0,
  gold: 0,
  hasPassword: false,
  openId: '',
  alipayAccount: '',
  realname: '',
}

/** The user's wallet as last read. Until it could be read nobody knows what is in it. */
export function useWallet(isWanted = () => true) {
  const ask = async () => ({ data: (await appServerApi.getWallet()).data ?? unopened })
  const answer = useAnswer(ask, '钱包读取失败', isWanted)
  useEvent(appEvents, 'moneyMoved', () => isWanted() && answer.load())
  return { wallet: toRef(answer, 'data'), problem: toRef(answer, 'problem'), read: answer.load }
}
