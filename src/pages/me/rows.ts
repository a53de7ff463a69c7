import type { IconName } from '@/components/iconNames'

/** What the me page leads to, in its order: label, icon and page. Settings come last, apart from the others. */
export const rows: [label: string, icon: IconName, page: string][] = [
  ['钱包', 'wallet', '/pages/wallet/WalletHome'],
]
