import { expect, it, vi } from 'vitest'
import { account, type OwnProfile } from '@/api/account'
import { goBack } from '@/host'
import { openInPhone } from '../openInPhone'
import AccountSecurity from './AccountSecurity.vue'

it('shows a phone number that has changed since the page was seen last', async () => {
  const answer = vi.spyOn(account, 'getUserInfo')
  answer.mockResolvedValue({ mobile: '13800000001' } as OwnProfile)
  const phone = await openInPhone(AccountSecurity)
  expect(phone.top().text()).toContain('138****0001')

  await phone.tap('修改密码')
  answer.mockResolvedValue({ mobile: '13900000002' } as OwnProfile)
  goBack()
  await phone.settled()
  expect(phone.top().text()).toContain('139****0002')
})
