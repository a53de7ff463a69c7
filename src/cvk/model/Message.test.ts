/*
 * Checks how `Message` takes over objects from the native client and from web clients: which it
 * drops, which it keeps with an unknown content, and how it tells the user's own from others'.
 * Many cases go through `read`, which lays the given fields over a valid group text from `lin`.
 * Before each test the console is silenced, since failed decoding is logged, and `lookUps.myId`
 * answers `me`. The last test concerns `Conversation.equal` alone.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { toBase64 } from '../base64'
import { lookUps } from '../lookUps'
import {
  type MessageContent,
  MessageContentType,
  NotificationMessageContent,
  TextMessageContent,
  UnknownMessageContent,
} from '../messages'
import { Conversation } from './Conversation'
import { ConversationType } from './ConversationType'
import { Message } from './Message'
import { MessageStatus } from './MessageStatus'

const conversation = { type: 1, target: 'g1', line: 0 }
const text = { type: 1, searchableContent: '你好' }
const read = (fields: object) =>
  Message.fromProtoMessage({ conversation, content: text, from: 'lin', ...fields })

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  lookUps.myId = () => 'me'
})

it('takes a message over from the IM client', () => {
  // Each pair of fields tests a preference: `conversationType` 1 wins over `type` 0, the timestamp
  // 0 gives way to `serverTime`, and the empty `from` to `sender`. Ids and times given as strings
  // must come out converted.
  const message = read({
    conversation: { conversationType: 1, type: 0, target: 'g1', line: 0 },
    messageId: '12',
    messageUid: '9007199254740993',
    timestamp: 0,
    serverTime: '1700000000000',
    from: '',
    sender: 'lin',
    status: MessageStatus.Unread,
    direction: 1,
  })!
  expect(message.conversation).toEqual(new Conversation(ConversationType.Group, 'g1'))
  // Compared as text, since a number would already have lost the last digit.
  expect(message.messageUid.toString()).toBe('9007199254740993')
  expect(message).toMatchObject({
    messageId: 12,
    timestamp: 1700000000000,
    from: 'lin',
    status: 5,
    direction: 1,
  })
  expect(message.messageContent).toBeInstanceOf(TextMessageContent)
  expect(message.messageContent.digest(message)).toBe('你好')
})

// The last row gives the id as a string, so it must be made a number before it is compared with
// -1.
it.each([
  ['nothing', null],
  ['no conversation', { content: text }],
  ['no target', { conversation: { type: 0, target: '' }, content: text }],
  ['a message that the client does not hold', { conversation, content: text, messageId: '-1' }],
])('takes %s for no message', (_, given) => {
  expect(Message.fromProtoMessage(given as never)).toBeNull()
})

// When decoding fails, the kind's persist flag decides: a kind that is kept in the history becomes
// an unknown content, any other gives no message at all.
it.each([
  ['a kind that nobody registered', { type: 999 }, UnknownMessageContent],
  ['a kept voice message without its length', { type: MessageContentType.Voice }, UnknownMessageContent],
  ['a picture with broken measures', { type: MessageContentType.Image, content: '{' }, UnknownMessageContent],
  ['a passing signal without its bytes', { type: MessageContentType.VOIP_CONTENT_TYPE_SIGNAL }, null],
  ['an unkept notice without its bytes', { type: MessageContentType.QuitGroup_Notification }, null],
])('shows or drops %s', (_, content, expected) => {
  const message = read({ content })
  if (!expected) return expect(message).toBeNull()
  expect(message!.messageContent).toBeInstanceOf(expected)
  expect(message!.messageContent.digest(message!)).toBe('未知类型消息')
  // The unknown content gives back the payload as it came, so nothing of it is lost.
  expect(message!.messageContent.encode()).toEqual(content)
})

// The quotes fail at different steps: the first isn't base64, the second has no closing brace and
// leaves an empty string to parse, and the third parses but holds no `quote`.
it.each([['not base64 at all!'], [toBase64('{"quote":')], [toBase64('{}')]])(
  'keeps a text whose quote cannot be read',
  (binaryContent) => {
    const content = read({ content: { ...text, binaryContent } })!.messageContent as TextMessageContent
    expect([content.content, content.quoteInfo]).toEqual(['你好', undefined])
  },
)

it('knows which notices the user caused, a recall by who recalled', () => {
  const fromSelf = (content: MessageContent | undefined) => (content as NotificationMessageContent).fromSelf
  const tip = { type: 90, content: '…' }
  expect(fromSelf(read({ content: tip, from: 'me' })?.messageContent)).toBe(true)
  expect(fromSelf(read({ content: tip })?.messageContent)).toBe(false)
  // The payload's `content` names who recalled. That decides here, not the sender passed beside
  // it: `me` within a message from `lin` counts as the user's own.
  const recall = { type: 80, content: 'me', binaryContent: toBase64('5') }
  expect(fromSelf(Message.messageContentFromMessagePayload(recall, 'lin'))).toBe(true)
  expect(fromSelf(Message.messageContentFromMessagePayload({ ...recall, content: 'lin' }, 'me'))).toBe(false)
})

// The columns are sender, target, conversation type and mention, then the expected target,
// direction and status. In a single chat a message from `lin` to `me` is filed under `lin`, so
// both directions share one conversation; a group keeps its own id. A mention of type 1 counts
// only when the list includes `me`.
it.each([
  ['me', 'lin', 0, {}, ['lin', 0, MessageStatus.Sent]],
  ['lin', 'me', 0, {}, ['lin', 1, MessageStatus.Unread]],
  ['lin', 'g1', 1, {}, ['g1', 1, MessageStatus.Unread]],
  ['lin', 'g1', 1, { mentionedType: 2 }, ['g1', 1, MessageStatus.AllMentioned]],
  ['lin', 'g1', 1, { mentionedType: 1, mentionedTarget: ['me'] }, ['g1', 1, MessageStatus.Mentioned]],
  ['lin', 'g1', 1, { mentionedType: 1, mentionedTarget: ['a'] }, ['g1', 1, MessageStatus.Unread]],
])("takes over a web client's message from %s to %s", (fromUser, target, type, mention, expected) => {
  // The field `fromUser` marks the object as a web client's. Its `data` bytes must become
  // `binaryContent` before decoding, which the quote's uid 7 shows.
  const message = Message.fromProtoMessage({
    conversation: { type, target, line: 0 },
    fromUser,
    messageId: '9007199254740993',
    serverTimestamp: 5,
    content: { ...text, ...mention, data: [...new TextEncoder().encode('{"quote":{"u":7}}')] },
  })!
  expect([message.conversation.target, message.direction, message.status]).toEqual(expected)
  expect((message.messageContent as TextMessageContent).quoteInfo?.messageUid.toString()).toBe('7')
})

it('tells conversations apart by type, target and line', () => {
  const one = new Conversation(ConversationType.Single, 'lin')
  // The line defaults to 0, so leaving it out equals giving 0.
  expect(one.equal(new Conversation(ConversationType.Single, 'lin', 0))).toBe(true)
  expect(one.equal(new Conversation(ConversationType.Single, 'lin', 1))).toBe(false)
  expect(one.equal(null)).toBe(false)
})
