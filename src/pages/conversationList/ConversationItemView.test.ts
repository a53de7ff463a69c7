import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import {
  Conversation,
  ConversationInfo,
  Message,
  type MessageContent,
  NotificationMessageContent,
  TextMessageContent,
} from '@/cvk'
import { type ListedConversation, store } from '@/store'
import ConversationItemView from './ConversationItemView.vue'

const GROUP = 1
const text = (words: string) => new TextMessageContent(words)
const notice = Object.assign(new NotificationMessageContent(104), { digest: () => '您创建了群组' })

interface Row {
  type?: number
  content?: MessageContent
  direction?: number
  unread?: [unread: number, mentions: number, toAll: number]
  draft?: string
  isSilent?: boolean
  isOpen?: boolean
}

function listed({ type = 0, content, direction = 1, unread = [0, 0, 0], ...fields }: Row) {
  const conversation = Object.assign(new Conversation(type, 'su'), { _target: { _displayName: '苏禾' } })
  const lastMessage =
    content &&
    Object.assign(new Message(conversation, content), { direction, _from: { _displayName: '顾南' } })
  const [plain, unreadMention, unreadMentionAll] = unread
  const info: unknown = Object.assign(new ConversationInfo(), fields, {
    conversation,
    lastMessage,
    unreadCount: { unread: plain, unreadMention, unreadMentionAll },
    _unread: plain + unreadMention + unreadMentionAll,
  })
  return info as ListedConversation
}

function show({ isOpen = false, ...fields }: Row) {
  const info = listed(fields)
  store.state.conversation.currentConversationInfo = isOpen ? info : null
  const row = mount(ConversationItemView, { props: { info } })
  return [
    row.find('.badge').exists() ? row.get('.badge').text() : '',
    row.get('.text').text().replace(/\s+/g, ' '),
  ]
}

const quoting = JSON.stringify({ content: '', quoteInfo: null })

it.each<[string, Row, badge: string, line: string]>([
  ['a received message', { content: text('好') }, '', '好'],
  ['one in a group, with its sender', { type: GROUP, content: text('好') }, '', '顾南: 好'],
  ["one's own in a group", { type: GROUP, content: text('好'), direction: 0 }, '', '好'],
  ['a notice', { type: GROUP, content: notice }, '', '您创建了群组'],
  ['more unread than fit', { content: text('好'), unread: [100, 0, 0] }, '99', '好'],
  [
    'mentions, which count and go before the draft',
    { type: GROUP, content: text('好'), unread: [0, 1, 1], draft: '写到' },
    '2',
    '[有人@我]顾南: 好',
  ],
  ['a draft', { content: text('好'), draft: '写到<br>一半&nbsp;<img src="x">' }, '', '[草稿]写到一半 [图片]'],
  ['the draft of the open chat', { content: text('好'), draft: '写到', isOpen: true }, '', '好'],
  ['a draft of blanks', { content: text('好'), draft: '  ' }, '', '好'],
  ['a draft without text or quote', { content: text('好'), draft: quoting }, '', '好'],
  ['a chat without messages', {}, '', ''],
])('%s', (_, row, badge, line) => {
  expect(show(row)).toEqual([badge, line])
})

it('is drawn once, whatever happens in the chat that is open', async () => {
  const updated = vi.fn()
  mount(ConversationItemView, {
    props: { info: listed({ content: text('好') }) },
    global: { mixins: [{ updated }] },
  })
  for (const words of ['早', '在吗']) {
    store.state.conversation.currentConversationInfo = listed({ content: text(words) })
    await nextTick()
  }
  expect(updated).not.toHaveBeenCalled()
})
