import { computed, ref } from 'vue'
import { appServerApi, type BankCard, type Paid } from '@/api'
import { because } from '@/base/because'
import { AppError } from '@/base/errors'
import { useSubmit } from '@/components/forms/useSubmit'
import { canConfirm } from '@/components/payment/canConfirm'
import { useWallet } from '@/components/payment/useWallet'
import { toast, useOnTop } from '@/host'
import { authorizeWeixin } from '@/host/weixin'
import { followWithdrawal } from '@/services/payment'

export const ways = [
  { id: 'alipay', name: '提现到支付宝', icon: '/static/image/icon/alipay.png' },
  { id: 'wechat', name: '提现到微信', icon: '/static/image/icon/wechat.png' },
  { id: 'bank', name: '提现到银行卡', icon: '/static/bank-logos/default.png' },
] as const

/** Where money from the balance can go, and sending it there. */
export function useWithdrawal() {
  const { wallet, problem, read } = useWallet()
  const withdrawMethod = ref<(typeof ways)[number]['id']>('alipay')
  const selectedCard = ref<BankCard>()

  /** Whole cents; what is less than one can't be paid out. */
  const balance = computed(() => Math.floor(Number(((wallet.value?.balance ?? 0) * 100).toFixed(4))) / 100)

  /** What keeps an amount from going there; the user has to see to it. */
  function obstacle(amount: number) {
    if (!amount) return '请输入有效金额'
    if (withdrawMethod.value === 'bank') return selectedCard.value ? '' : '请选择银行卡'
    if (amount < 0.1 || amount > 200) return '提现金额需要在0.1和200之间'
    const { alipayAccount, realname } = wallet.value!
    const isBound = withdrawMethod.value === 'wechat' || (alipayAccount && realname)
    return isBound ? '' : '请先在右上角进行账号设置'
  }

  /** Whether only the pay password is missing. */
  async function prepare(amount: number): Promise<boolean> {
    const isHere = useOnTop()
    if (!wallet.value) await read()
    if (!isHere()) return false
    const why = wallet.value ? obstacle(amount) : problem.value
    toast(why)
    if (why) return false
    if (withdrawMethod.value === 'wechat' && !wallet.value!.openId && !(await bindWeixin())) return false
    return canConfirm(wallet.value!)
  }

  const { submit: bindWeixin } = useSubmit(
    async () => {
      const code = await authorizeWeixin()
      if (!code) throw new AppError(0, '')
      const openId = await appServerApi.getWxOpenId(code)
      await appServerApi.bindWx({ openId }).catch(because('微信账户绑定失败'))
      await read()
    },
    { failed: '微信授权失败' },
  )

  function ask(amount: string, password: string) {
    if (withdrawMethod.value === 'bank') {
      const bankCardId = selectedCard.value!.id
      return appServerApi.walletCharge({ amount, payType: 3, password, bankCardId }) as Promise<Paid>
    }
    const channel = withdrawMethod.value === 'alipay' ? '1' : '2'
    return appServerApi.withDraw({ channel, amount, password })
  }

  /** Undefined when nobody knows whether the money has left. */
  const send = (amount: string, password: string) =>
    followWithdrawal(ask(amount, password), '提现明细').catch(because('提现申请失败'))

  return { wallet, problem, read, balance, withdrawMethod, selectedCard, prepare, send }
}
