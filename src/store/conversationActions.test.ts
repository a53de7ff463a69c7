import { expect, test, vi } from 'vitest'
import { groups } from '@/api/groups'
import { cvk, UserInfo } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { conversationActions } from './conversationActions'

test('a group whose answer was lost is found by the next try, and no second one is made', () => {
  const OFFLINE = 1
  const REFUSED = 7
  const made = new Set<string>()
  installImDouble({
    getUserId: () => 'lin',
    getGroupMember: (groupId: string) => (made.has(groupId) ? { memberId: 'lin' } : undefined),
    createGroup(groupId: string, ...rest: any[]) {
      const failed = rest.at(-1)
      if (made.has(groupId)) return failed(REFUSED)
      made.add(groupId)
      // Until the line is back, the phone doesn't know of it.
      vi.spyOn(cvk, 'getGroupMember').mockReturnValueOnce(null)
      failed(OFFLINE)
    },
  })
  if (!cvk.isInitialized) cvk.init()
  vi.spyOn(groups, 'createGroup').mockResolvedValue(undefined as never)
  const people = ['ye', 'su'].map((uid) => Object.assign(new UserInfo(), { uid }))
  const opened: string[] = []
  const create = () =>
    conversationActions.createConversation(people, ({ target }) => opened.push(target), undefined, 'g')
  create()
  expect(opened).toEqual([])
  create()
  expect(opened).toEqual(['g'])
  expect([...made]).toEqual(['g'])
})

test('the app server hears of the end of a group only when there was one', async () => {
  const REFUSED = 7
  let isRefused = true
  installImDouble({
    dismissGroup: (...given: any[]) => (isRefused ? given.at(-1)(REFUSED) : given.at(-2)()),
  })
  if (!cvk.isInitialized) cvk.init()
  const heard = vi.spyOn(groups, 'disbandGroup').mockReturnValue()
  await expect(conversationActions.dismissGroup('g')).rejects.toThrow()
  expect(heard).not.toHaveBeenCalled()
  isRefused = false
  await conversationActions.dismissGroup('g')
  expect(heard).toHaveBeenCalledWith({ gid: 'g' })
})
