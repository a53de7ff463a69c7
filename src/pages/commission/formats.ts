import { thousands } from '@/base/thousands'

/** 1234.5 as "1,234.50" */
export const formatAmount = (yuan: number | string) => thousands(Number(yuan).toFixed(2))

/** How a rate has changed, in points. */
export function getChangeText(change: number) {
  if (!change) return '无变化'
  return `${change > 0 ? '+' : ''}${change}%`
}

const typeNames: Record<number, string> = { 1: '邀请奖励', 2: '一级返利', 3: '二级分佣', 4: '等级奖励' }
export const getCommissionTypeName = (type: number) => typeNames[type] ?? '其他'

const statusNames: Record<number, string> = { 1: '已到账', 2: '失败' }
export const getStatusName = (status: number) => statusNames[status] ?? '处理中'

/** How a payment stands, for its badge. */
export const getStatusLook = (status: number) =>
  (['pending', 'success', 'failed'] as const)[status] ?? 'pending'
