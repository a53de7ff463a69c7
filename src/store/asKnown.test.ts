import { expect, test } from 'vitest'
import { computed } from 'vue'
import { installImDouble } from '@/native/im/testDouble'
import { asKnown, groupAsKnown } from './asKnown'
import { hasLearnt } from './people'

test.each([
  ['a friend', 'ye', { name: '新名', avatar: 'new' }],
  ['the user', 'me', { name: '新名', avatar: 'new' }],
  ['a friend with a remark', 'su', { name: '禾老板', avatar: 'new' }],
  ['a stranger with a remark', 'he', { name: '版画何', avatar: 'told' }],
  ['another stranger', 'mia', { name: '听说的', avatar: 'told' }],
  ['a closed account', '', { name: '听说的', avatar: 'told' }],
])('what a page shows of %s', (_who, userId, shown) => {
  const remarks: Record<string, string> = { su: '禾老板', he: '版画何' }
  installImDouble({
    getUserId: () => 'me',
    isMyFriend: (id) => ['ye', 'su'].includes(id),
    getFriendAlias: (id) => remarks[id] ?? '',
    getUserInfo: (uid) => ({ uid, displayName: '新名', portrait: 'new' }),
  })
  expect(asKnown({ userId, displayName: '听说的', avatar: 'told' })).toEqual(shown)
})

test('a group that the user is in is called as the phone knows it, any other as the server told', () => {
  installImDouble({
    getGroupMember: (groupId) => groupId === 'hike' && { groupId },
    getGroupInfo: (target) => ({ target, name: '徒步', remark: '山友', portrait: 'new' }),
  })
  const told = (gid: string) => groupAsKnown({ gid, name: '听说的', avatar: 'told' })
  expect(told('hike')).toEqual({ target: 'hike', name: '山友', portrait: 'new' })
  expect(told('other')).toEqual({ target: 'other', name: '听说的', portrait: 'told' })
})

test('a remark shows on open pages as soon as the phone has it', () => {
  let remark = ''
  installImDouble({ getFriendAlias: () => remark })
  const seen = computed(() => asKnown({ userId: 'he', displayName: '何青' }).name)
  expect(seen.value).toBe('何青')
  remark = '版画何'
  hasLearnt()
  expect(seen.value).toBe('版画何')
})
