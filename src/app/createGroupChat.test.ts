import { expect, test, vi } from 'vitest'
import { Conversation, cvk, UserInfo } from '@/cvk'
import { dialogs, stopWaiting } from '@/host/dialogs'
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
  stopWaiting()
  answer()
  expect(openChat).not.toHaveBeenCalled()
  expect(dialogs.toast?.text).toBe('群聊已创建，在消息列表里')

  createGroupChat(people)
  answer()
  expect(openChat).toHaveBeenCalledWith('g', 1)
  expect(dialogs.toast?.text).toBe('苏禾没能加入群聊')
})
