import type { WithdrawalConfig } from '@/api/commission'
import { withdrawalFee } from '@/base/withdrawalFee'

/** What keeps a withdrawal from being sent, for the user; "" when nothing does. */
export function obstacleTo(amountText: string, account: string, balance: number, config: WithdrawalConfig) {
  const amount = Number(amountText)
  if (!/^\d+(\.\d{1,2})?$/.test(amountText.trim()) || !amount) return '请输入有效金额'
  if (config.minAmount && amount < config.minAmount) return `最低提现金额¥${config.minAmount}`
  if (config.maxAmount && amount > config.maxAmount) return `最高提现金额¥${config.maxAmount}`
  if (amount > balance) return '超过可提现余额'
  if (withdrawalFee(amount, config) >= amount) return '金额不足以支付手续费'
  return account.trim() ? '' : '请输入账户信息'
}
