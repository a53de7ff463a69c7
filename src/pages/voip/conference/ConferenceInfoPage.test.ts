import { expect, test, vi } from 'vitest'
import { type ConferenceInfo, conferenceApi } from '@/api'
import { NoAnswer } from '@/base/errors'
import { topPage } from '@/host/pages'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../../openInPhone'
import ConferenceInfoPage from './ConferenceInfoPage.vue'

test('a meeting that is known stays on the page when nobody answers on return', async () => {
  installImDouble({ getUserId: () => 'lin', getUserInfo: (uid) => ({ uid, displayName: uid }) })
  const info = { conferenceId: '7', conferenceTitle: '早会', owner: 'gu', startTime: 0, endTime: 0 }
  const ask = vi.spyOn(conferenceApi, 'queryConferenceInfo').mockResolvedValue(info as ConferenceInfo)
  vi.spyOn(conferenceApi, 'getFavConferences').mockResolvedValue([])
  const phone = await openInPhone(ConferenceInfoPage, { conferenceId: '7' })
  expect(ask).toHaveBeenCalledOnce()
  ask.mockRejectedValue(new NoAnswer())
  topPage()!.run('renew')
  await phone.settled()
  expect(ask).toHaveBeenCalledTimes(2)
  expect(phone.top().text()).toContain('早会')
})
