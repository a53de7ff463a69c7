/*
 * Checks how plain records of the IM module turn into the model's objects, and what those objects
 * then say of themselves. The inputs are written by hand in the module's own spelling, such as
 * isTop, marchedCount or clientStates, and go through the static readers that the model offers.
 * The expectations look at renamed fields, defaults for what was left out, equality, and the
 * Chinese texts that users see.
 */
import { expect, it } from 'vitest'
import {
  ConnectionStatus,
  ConversationInfo,
  ConversationSearchResult,
  GroupSearchResult,
  TextMessageContent,
  UserOnlineState,
} from '@/cvk'

const read = ConversationInfo.protoConversationToConversationInfo
const lastMessage = {
  conversation: { type: 1, target: 'g', line: 0 },
  messageId: 3,
  messageUid: 3,
  content: new TextMessageContent('早').encode(),
}
const unreadCount = { unread: 1, unreadMention: 0, unreadMentionAll: 0 }

it('reads a conversation whether its key is nested or flat', () => {
  // The same key once in an object of its own and once flat, where the type is called
  // conversationType. Both have to give equal conversations, or one chat would count as two.
  const nested = read({ conversation: { type: 1, target: 'g', line: 0 }, isTop: 1, lastMessage })
  const flat = read({ conversationType: 1, target: 'g', line: 0 })
  expect(nested.conversation.equal(flat.conversation)).toBe(true)
  expect(nested).toMatchObject({ top: 1, timestamp: 0, lastMessage: { messageId: 3 } })
  // The field is renamed to top, not copied beside it, so code that still asks for isTop finds
  // nothing.
  expect(nested).not.toHaveProperty('isTop')
  expect(flat.lastMessage).toBeNull()
})

it.each([
  [{}, true],
  [{ draft: '明天' }, false],
  [{ timestamp: 6 }, false],
  [{ unreadCount: { ...unreadCount, unread: 2 } }, false],
  [{ lastMessage: undefined }, false],
  [{ lastMessage: { ...lastMessage, messageId: 4 } }, false],
  [{ line: 1 }, false],
])('compares conversations by what their row shows: %o', (change, equal) => {
  // A flat record with every compared field filled in, so that a row of the table needs to name
  // only what it changes.
  const given = {
    conversationType: 1,
    target: 'g',
    line: 0,
    timestamp: 5,
    draft: '',
    unreadCount,
    lastMessage,
  }
  // The change is spread last and wins, also when it is undefined: that row takes the last message
  // away. The first row changes nothing, yet compares two separately read objects, so equality
  // can't rest on identity.
  expect(ConversationInfo.equals(read(given), read({ ...given, ...change }))).toBe(equal)
})

it('names the matching message of a search only when there is one', () => {
  // The inner type 0 stands beside conversationType 1 to show which of them counts: the result
  // below has type 1.
  const found = (marchedCount: number) =>
    ConversationSearchResult.fromProtoConversationSearchResult({
      conversation: { type: 0, conversationType: 1, target: 'g', line: 0 },
      marchedCount,
      marchedMessage: lastMessage,
      timestamp: '5',
    })
  expect(found(1)).toMatchObject({ matchMessage: { messageId: 3 }, timestamp: 5, conversation: { type: 1 } })
  // The record still carries a message here, but with two matches it must not be passed on as the
  // one that matched.
  expect(found(2).matchMessage).toBeUndefined()
  const groups = { groupInfo: { target: 'g' }, marchedType: 2, marchedMemberNames: ['林'] }
  expect(GroupSearchResult.fromProtoGroupSearchResult(groups)).toMatchObject({
    groupInfo: { target: 'g', name: '' },
    matchType: 2,
    matchMembers: ['林'],
  })
})

const client = (platform: number, state: number) => ({ platform, state, lastSeen: 1 })

// A custom state other than 0 wins over the clients. Otherwise clients in state 0 are named
// together, as in "iOS Windows 在线", and hide one in state 1. A client in state 1 alone gives
// "不久前在线" for Android, but an empty text for platform 3, which is Windows.
it.each([
  [{ customState: 2, customText: '开会' }, '开会离开(主动离开)'],
  [{ customState: 0, states: [client(1, 0), client(3, 0)] }, 'iOS Windows 在线'],
  [{ customState: 0, states: [client(1, 0), client(2, 1)] }, 'iOS 在线'],
  [{ customState: 0, clientStates: [client(2, 1)] }, 'Android 不久前在线'],
  [{ customState: 0, states: [client(3, 1)] }, ''],
  [{ customState: 0 }, ''],
])('describes the online state %o', (given, text) => {
  expect(UserOnlineState.from(given).desc()).toBe(text)
})

it('describes the connection', () => {
  expect(ConnectionStatus.desc(1)).toBe('连接成功，正常状态，所有业务可用')
  // A status without a text gives undefined instead of throwing, so callers have to expect that.
  expect(ConnectionStatus.desc(5)).toBeUndefined()
})
