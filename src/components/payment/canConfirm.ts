import type { Wallet } from '@/api'
import { confirm, openPage } from '@/host'

/** Whether the user can confirm with a pay password. Who has none yet is led to set one. */
export async function canConfirm({ hasPassword }: Wallet): Promise<boolean> {
  if (hasPassword) return true
  const agrees = await confirm({
    title: '设置支付密码',
    content: '使用余额需要支付密码，你还没有设置。',
    confirmText: '去设置',
  })
  if (agrees) void openPage('/pages/wallet/WalletOpening')
  return false
}
