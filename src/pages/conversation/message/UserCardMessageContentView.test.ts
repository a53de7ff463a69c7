import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { Conversation, Message, UserCardMessageContent } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import type { ListedMessage } from '@/store'
import UserCardMessageContentView from './UserCardMessageContentView.vue'

installImDouble()

it.each([
  ['a person', 0, '苏禾个人名片'],
  ['a group, which no page opens from here', 1, '不支持该消息类型，请在手机上查看'],
  ['a bar', 2, '苏禾吧名片'],
])('shows the card of %s', (_, cardType, words) => {
  const card = new UserCardMessageContent(cardType, 'su', '苏禾', 'su.png', 'lin')
  const message = new Message(new Conversation(0, 'lin'), card) as ListedMessage
  expect(mount(UserCardMessageContentView, { props: { message } }).text()).toBe(words)
})
