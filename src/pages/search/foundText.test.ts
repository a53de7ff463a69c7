import { expect, it } from 'vitest'
import {
  CompositeMessageContent,
  Conversation,
  LocationMessageContent,
  Message,
  type MessageContent,
  TextMessageContent,
} from '@/cvk'
import { foundText } from './foundText'

const message = (content: MessageContent) => new Message(new Conversation(1, 'hike'), content)
const place = new LocationMessageContent('老地方铜锅涮肉', '39.9', '116.4', '')
const record = Object.assign(new CompositeMessageContent(), {
  title: '群的聊天记录',
  messages: [new TextMessageContent('几点'), new TextMessageContent('去吃 BBQ'), place].map(message),
})

it.each([
  ['a text', new TextMessageContent('好嘞'), '好', '好嘞'],
  ['a place by its name', place, '涮肉', '位置：老地方铜锅涮肉'],
  ['a record by its title', record, '聊天', '[聊天记录]群的聊天记录'],
  ['a record by a line in it', record, ' bbq', '[聊天记录]群的聊天记录：去吃 BBQ'],
  ['a record by a place in it', record, '涮肉', '[聊天记录]群的聊天记录：位置：老地方铜锅涮肉'],
  ['a record whose lines came shortened', record, '烤鱼', '[聊天记录]群的聊天记录'],
])('shows %s', (_, content, word, text) => expect(foundText(message(content), word)).toBe(text))
