import { nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { organizationServerApi } from '@/api/organizations'
import { Config } from '@/base/config'
import { ConnectionStatus } from '@/cvk'
import { store } from '@/store'
import { openInPhone } from '../openInPhone'
import OrganizationListView from './OrganizationListView.vue'

it('finds the company once the line is back', async () => {
  Config.ORGANIZATION_SERVER = 'http://directory.test'
  const ask = vi.spyOn(organizationServerApi, 'getRootOrganization').mockRejectedValue(new Error('offline'))
  const phone = await openInPhone(OrganizationListView)
  expect(phone.top().text()).not.toContain('山野手帖')
  expect(ask).toHaveBeenCalledOnce()

  ask.mockResolvedValue([{ id: 'shanye', name: '山野手帖' }])
  store.state.misc.connectionStatus = ConnectionStatus.ConnectionStatusConnected
  await nextTick()
  await phone.settled()
  expect(phone.top().text()).toContain('山野手帖')

  // Next time it shows at once: what stands below it can be tapped by then.
  ask.mockReturnValue(new Promise(() => {}))
  await openInPhone(OrganizationListView)
  expect(phone.top().text()).toContain('山野手帖')
})
