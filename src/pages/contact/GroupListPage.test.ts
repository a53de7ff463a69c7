import { expect, test, vi } from 'vitest'
import { appServerApi, type FoundGroup } from '@/api'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import GroupListPage from './GroupListPage.vue'

test('groups are found by what they are called now, also after a search for something else', async () => {
  installImDouble({
    getUserId: () => 'lin',
    getGroupMember: (groupId) => groupId === '旧名' && { groupId, type: 0 },
    getGroupInfo: (target) => ({ target, name: '新名', remark: '山友' }),
  })
  vi.spyOn(appServerApi, 'getGroupAuditRequestList').mockResolvedValue({ code: 200, msg: '', data: [] })
  const groups = ['徒步小队', '每月一本书', '旧名'].map(
    (name) => ({ gid: name, name, description: '' }) as FoundGroup,
  )
  vi.spyOn(appServerApi, 'searchGroups').mockImplementation(async ({ keyword = '' }) => {
    const result = groups.filter(({ name }) => name.includes(keyword))
    return { code: 200, msg: '', data: { result, total: result.length } }
  })
  const phone = await openInPhone(GroupListPage)
  const type = async (words: string) => {
    await phone.top().get('input').setValue(words)
    await phone.settled()
    return phone.top().text()
  }
  expect(await type('徒步')).toContain('我加入的群聊 (1)')
  await phone.top().get('input').trigger('keypress', { keyCode: 13 })
  await phone.settled()
  expect(await type('书')).toContain('我加入的群聊 (1)')
  expect(await type('旧名')).toContain('暂无群组')
  await type('山友')
  await phone.top().get('input').trigger('keypress', { keyCode: 13 })
  expect(phone.top().get('.name').text()).toBe('山友')
})
