import { expect, it } from 'vitest'
import { h } from 'vue'
import { Conversation, ConversationType } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '@/pages/openInPhone'
import { type ListedConversation, type Person, store } from '@/store'
import ConversationPickList from './ConversationPickList.vue'

it('offers no group that has ended', async () => {
  installImDouble({
    getUserId: () => 'me',
    getGroupMember: (groupId, memberId) => (groupId === '饭桌' ? { groupId, memberId, type: 0 } : undefined),
  })
  const { contact, conversation } = store.state
  contact.selfUserInfo = {} as Person
  conversation.conversationInfoList = ['看展', '饭桌'].map((name) => {
    const chat = Object.assign(new Conversation(ConversationType.Group, name), {
      _target: { _displayName: name },
    })
    return { conversation: chat } as ListedConversation
  })
  const phone = await openInPhone(() => h(ConversationPickList, { create: '' }))
  expect(phone.top().text()).toMatch(/^(?!.*看展).*饭桌/s)
})
