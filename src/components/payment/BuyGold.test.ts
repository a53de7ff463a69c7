import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import { dialogs } from '@/host/dialogs'
import { phone } from '@/host/phone'
import BuyGold from './BuyGold.vue'

const bought = { transactionState: '1', payment: {} }
vi.mock('@/host/appStore', () => ({
  iapChannel: () => ({
    restoreCompletedTransactions: async () => [bought],
    finishTransaction: async () => {},
  }),
}))

test('gold that was paid for and never credited comes when one could use it, and is told of once', async () => {
  phone.platform = 'ios'
  vi.spyOn(appServerApi, 'creditPurchase').mockResolvedValue({ coins: 70 } as never)
  const told = () => dialogs.toast?.text
  const open = async () => {
    dialogs.toast = undefined
    mount(BuyGold, { props: { visible: false } })
    await vi.dynamicImportSettled()
    await flushPromises()
    return told()
  }
  expect([await open(), await open()]).toEqual(['恢复成功', undefined])
})
