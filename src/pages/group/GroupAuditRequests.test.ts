import { expect, test, vi } from 'vitest'
import { appServerApi, type JoinRequest } from '@/api'
import { topPage } from '@/host/pages'
import { openInPhone } from '../openInPhone'
import GroupAuditRequests from './GroupAuditRequests.vue'

test('no request moves under the finger: answered ones keep their place, and new ones come last', async () => {
  const request = (id: number, userName: string) => ({ id, userName, groupName: '徒步' }) as JoinRequest
  let waiting = [request(2, '波'), request(1, '安')]
  vi.spyOn(appServerApi, 'getGroupAuditRequestList').mockImplementation(async () => ({
    code: 200,
    msg: '',
    data: waiting,
  }))
  vi.spyOn(appServerApi, 'auditJoinGroupRequest').mockImplementation(
    async ({ id }) => void (waiting = waiting.filter((one) => one.id !== id)),
  )
  const phone = await openInPhone(GroupAuditRequests)
  const rows = () =>
    phone
      .top()
      .findAll('li')
      .map((row) => [row.get('h2').text(), row.get('footer').text()])
  await phone.top().get<HTMLElement>('li:first-child .van-button--primary').element.click()
  await phone.settled()
  expect(rows()).toEqual([
    ['波', '已通过'],
    ['安', '拒绝通过'],
  ])
  // Another manager has answered 安 when one comes back.
  waiting = [request(3, '才')]
  topPage()!.run('renew')
  await phone.settled()
  expect(rows()).toEqual([
    ['波', '已通过'],
    ['安', '已处理'],
    ['才', '拒绝通过'],
  ])
})
