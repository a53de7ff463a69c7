import { expect, it, vi } from 'vitest'
import { ConnectionStatus, Conversation, ConversationType } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { store } from '@/store'
import { search } from '@/store/search'
import { openInPhone } from '../openInPhone'
import SearchConversationMessagePage from './SearchConversationMessagePage.vue'

it('says that only the phone was searched, until there is a line', async () => {
  const { misc, search: asked } = store.state
  const conversation = { type: ConversationType.Single, target: 'gu', line: 0 }
  installImDouble({ getConversationInfo: () => ({ conversation }) })
  vi.spyOn(search, 'searchMessage').mockResolvedValue([])
  misc.connectionStatus = ConnectionStatus.ConnectionStatusUnconnected
  asked.query = '乌龟'
  asked.conversation = new Conversation(ConversationType.Single, 'gu')
  const phone = await openInPhone(SearchConversationMessagePage)
  expect(phone.top().text()).toContain('只搜索了这部手机上的聊天记录')

  misc.connectionStatus = ConnectionStatus.ConnectionStatusConnected
  await phone.settled()
  expect(phone.top().text()).toContain('没有搜索结果')
})
