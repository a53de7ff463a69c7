import { expect, test, vi } from 'vitest'
import { appServerApi, type GroupDetail } from '@/api'
import { AppError } from '@/base/errors'
import PaymentSelector from '@/components/payment/PaymentSelector.vue'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import GroupDetailPage from './GroupDetailPage.vue'

test('a fee that was raised while the methods were shown stands on the page when the payment is refused', async () => {
  installImDouble({ getUserId: () => 'me', getConnectionStatus: () => 0 })
  const read = vi.spyOn(appServerApi, 'getGroupDetail')
  const now = (price: number) => {
    const group = { gid: 'g', name: '家常菜', creator: 'wang', description: '', price, duration: 30 }
    read.mockResolvedValue({ code: 200, msg: '', data: group as GroupDetail })
  }
  now(9.9)
  const phone = await openInPhone(GroupDetailPage, { groupId: 'g' })
  await phone.tap('立即加入 ¥9.9')
  vi.spyOn(appServerApi, 'joinPayGroup').mockRejectedValue(new AppError(409, '入群费用已更改'))
  now(19.9)
  phone.screen.getComponent(PaymentSelector).vm.$emit('confirm', { method: 'coin' })
  await phone.settled()
  expect(phone.top().text()).toContain('立即加入 ¥19.9')
})
