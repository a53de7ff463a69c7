import { expect, test, vi } from 'vitest'
import { groups } from '@/api/groups'
import { cvk, UserInfo } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { conversationActions } from './conversationActions'

test('a new group is named after its people, not by what the user calls them', () => {
  const person = (uid: string, displayName: string, friendAlias = '') =>
    Object.assign(new UserInfo(), { uid, displayName, friendAlias })
  const im = installImDouble({ getUserId: () => 'lin', getUserInfo: () => person('lin', '林晓雨') })
  if (!cvk.isInitialized) cvk.init()
  vi.spyOn(groups, 'createGroup').mockResolvedValue(undefined as never)
  const people = [person('ye', '叶知秋', '难缠的叶老师'), person('su', '苏禾')]
  conversationActions.createConversation(people, () => {})
  expect(JSON.stringify(im.called('createGroup'))).toContain('林晓雨、叶知秋、苏禾')
})
