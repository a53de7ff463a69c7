import { ref, shallowRef } from 'vue'
import { appServerApi } from '@/api'
import type { Wallet } from '@/api'
import { errorText } from '@/base/errors'
import { onConnected, untilReturn } from '../onConnected'

const unopened: Wallet = {
  balance: 0,
  gold: 0,
  hasPassword: false,
  openId: '',
  alipayAccount: '',
  realname: '',
}

/** The user's wallet as last read. Until it could be read nobody knows what is in it. */
export function useWallet() {
  const wallet = shallowRef<Wallet>()
  /** why it can't be read */
  const problem = ref('')
  let newest = 0

  /** Whether there is a wallet at all; undefined when nobody knows. */
  async function read(): Promise<boolean | undefined> {
    const mine = ++newest
    const isLost = untilReturn()
    try {
      const { data } = await appServerApi.getWallet()
      if (mine === newest) {
        wallet.value = data ?? unopened
        problem.value = ''
      }
      return !!data
    } catch (error) {
      if (mine === newest && isLost()) return read()
      if (mine === newest) problem.value = errorText(error, '钱包读取失败')
      return undefined
    }
  }

  onConnected(() => problem.value && read())

  return { wallet, problem, read }
}
