import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { installImDouble } from '@/native/im/testDouble'
import { cvk, EventType } from '@/cvk'
import GroupRow from './GroupRow.vue'

test('a group has one member more or less once the user has joined or left it elsewhere', async () => {
  let isIn = false
  installImDouble({
    getUserId: () => 'me',
    getConnectionStatus: () => 1,
    getGroupMember: (groupId, memberId) => isIn && { groupId, memberId, type: 0 },
  })
  const words = { name: '桌游', avatar: '', categoryName: '', creator: 'shi', description: '', location: '' }
  const terms = { price: 0, duration: 0, audit: 0 }
  const row = mount(GroupRow, {
    props: { group: { gid: '1', ...words, ...terms, membersCount: 18, joined: false } },
  })
  const seen = [row.text()]
  for (isIn of [true, false]) {
    cvk.eventEmitter.emit(EventType.GroupMembersUpdate, '1', [])
    await flushPromises()
    seen.push(row.text())
  }
  expect(seen.map((text) => /（\d+）|加入$|已加入/g.exec(text)?.[0])).toEqual(['（18）', '（19）', '（18）'])
})
