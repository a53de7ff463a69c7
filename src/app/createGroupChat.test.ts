import { expect, test, vi } from 'vitest'
import { Conversation, cvk, OFFLINE, UserInfo } from '@/cvk'
import { dialogs, waiting } from '@/host/dialogs'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '@/pages/openInPhone'
import { store } from '@/store'
import { createGroupChat } from './createGroupChat'
import { openChat } from './openChat'

vi.mock('./openChat', () => ({ openChat: vi.fn() }))

const people = ['叶知秋', '苏禾'].map((displayName) =>
  Object.assign(new UserInfo(), { uid: displayName, displayName }),
)

test('who no longer waits for a new group stays where they are', async () => {
  installImDouble({ getUserId: () => 'lin' })
  await openInPhone({ render: () => '在写别的' })
  let answer = () => {}
  vi.spyOn(store, 'createConversation').mockImplementation((_, success) => {
    answer = () => success(new Conversation(1, 'g'))
  })
  vi.spyOn(cvk, 'getGroupMember').mockImplementation((_, id) => (id === '苏禾' ? null : ({} as never)))

  createGroupChat(people)
  waiting()!.stop()
  answer()
  expect(openChat).not.toHaveBeenCalled()
  expect(dialogs.toast?.text).toBe('群聊已创建，在消息列表里')

  createGroupChat(people)
  answer()
  expect(openChat).toHaveBeenCalledWith('g', 1)
  expect(dialogs.toast?.text).toBe('苏禾没能加入群聊')
})

test('only “重试” means the same group: who picks the same people another day gets a new one', async () => {
  vi.mocked(store.createConversation).mockRestore()
  const im = installImDouble({
    getUserId: () => 'lin',
    createGroup: (...call: any[]) => call.at(-1)(OFFLINE),
  })
  if (!cvk.isInitialized) cvk.init()
  vi.mocked(cvk.getGroupMember).mockReturnValue(null)
  const phone = await openInPhone({ render: () => '' })
  createGroupChat(people)
  await phone.settled()
  await phone.tap('重试')
  await phone.tap('取消')
  createGroupChat(people)
  const [first, again, other] = im.called('createGroup').map(([groupId]) => groupId)
  expect(again).toBe(first)
  expect(other).not.toBe(first)
})
