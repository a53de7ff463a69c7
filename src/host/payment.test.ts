import { expect, test, vi } from 'vitest'
import { dialogs, isLoading, showLoading, waiting } from './dialogs'
import { tryPayment } from './payment'

function begin() {
  showLoading('处理中')
  return tryPayment({ at: '支付宝', title: '充值', price: '5.00' }, async () => {})
}

test('the user waits until the cashier shows', async () => {
  const payment = begin()
  expect(isLoading()).toBe(true)
  await vi.waitFor(() => expect(dialogs.overlays).toHaveLength(1))
  expect(isLoading()).toBe(false)
  dialogs.overlays[0]!.end()
  await expect(payment).rejects.toThrow('cancel')
})

test('no cashier comes after the user has stopped waiting', async () => {
  const payment = begin()
  waiting()!.stop()
  await expect(payment).rejects.toThrow('cancel')
  expect(dialogs.overlays).toEqual([])
})
