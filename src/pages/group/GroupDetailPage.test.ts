import { expect, test, vi } from 'vitest'
import { appServerApi, type GroupDetail } from '@/api'
import { AppError, NoAnswer } from '@/base/errors'
import PaymentSelector from '@/components/payment/PaymentSelector.vue'
import { ConnectionStatus } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { store } from '@/store'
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

test('a group that was opened without a network shows once the line is back', async () => {
  installImDouble({ getUserId: () => 'me', getConnectionStatus: () => 0 })
  const read = vi.spyOn(appServerApi, 'getGroupDetail').mockRejectedValue(new NoAnswer())
  const phone = await openInPhone(GroupDetailPage, { groupId: 'g' })
  expect(phone.top().text()).toContain('获取群组信息失败，请稍后重试')
  const data = { gid: 'g', name: '家常菜', creator: 'wang', description: '' } as GroupDetail
  read.mockResolvedValue({ code: 200, msg: '', data })
  store.state.misc.connectionStatus = ConnectionStatus.ConnectionStatusConnected
  await phone.settled()
  expect(phone.top().text()).toContain('家常菜')
})

test('a group that is gone offers no further try', async () => {
  vi.spyOn(appServerApi, 'getGroupDetail').mockRejectedValue(new AppError(404, '该群不存在或已解散'))
  const phone = await openInPhone(GroupDetailPage, { groupId: 'g' })
  expect(phone.top().text()).toMatch(/该群不存在或已解散$/)
})
