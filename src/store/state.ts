import { reactive, shallowReactive } from 'vue'
import { session } from '@/base/session'
import { ConnectionStatus } from '@/cvk'
import type { ChannelInfo, Conversation, GroupInfo, UserInfo, UserOnlineState } from '@/cvk'
import { network } from '@/host'
import type {
  FoundConversation,
  FoundGroup,
  ListedConversation,
  ListedFriendRequest,
  ListedMessage,
  Person,
  Transfer,
} from './records'

/**
 * Fields are reactive, what they hold is not: lists and records are replaced, never changed in place. The
 * exceptions are messages, whose own fields are reactive, and the lists of picks and downloads.
 */
function branch<T extends object>(
  initial: () => T,
  react: <S extends object>(state: S) => unknown = shallowReactive,
) {
  const state = react(initial()) as T
  return Object.assign(state, { _reset: () => void Object.assign(state, initial()) })
}

export const conversationState = branch(() => ({
  conversationInfoList: [] as ListedConversation[],
  currentConversationInfo: null as ListedConversation | null,
  /** oldest first, without holes */
  currentConversationMessageList: [] as ListedMessage[],
  /** user id to the time up to which they have read */
  currentConversationRead: null as Map<string, number> | null,
  isMessageReceiptEnable: false,
  inputtingUser: null as Person | null,
  shouldAutoScrollToBottom: true,
  enableMessageMultiSelection: false,
  showChannelMenu: false,
  quotedMessage: null as ListedMessage | null,
  /** how far uploads have got */
  sendingMessages: [] as Transfer[],
  downloadingMessages: reactive([] as Transfer[]),
  currentVoiceMessage: null as ListedMessage | null,
}))

export const contactState = branch(() => ({
  currentFriendRequest: null as ListedFriendRequest | null,
  currentFriend: null as UserInfo | null,
  currentOrganization: null as { id: string; name: string } | null,
  expandFriendList: true,
  unreadFriendRequestCount: 0,
  friendList: [] as Person[],
  friendRequestList: [] as ListedFriendRequest[],
  favGroupList: [] as GroupInfo[],
  channelList: [] as ChannelInfo[],
  favContactList: [] as Person[],
  selfUserInfo: null as Person | null,
}))

export const searchState = branch(() => ({
  query: null as string | null,
  /** the conversation whose messages the search page lists */
  conversation: null as Conversation | null,
  contactSearchResult: [] as Person[],
  groupSearchResult: [] as FoundGroup[],
  conversationSearchResult: [] as FoundConversation[],
  /** of the search among messages, which the server does */
  progress: 'done' as 'searching' | 'done' | 'failed',
}))

export const pickState = branch(
  () => ({
    users: [] as Person[],
    organizations: [] as { id: string; name: string }[],
    conversations: [] as Conversation[],
    messages: [] as ListedMessage[],
  }),
  reactive,
)

export const miscState = branch(() => ({
  connectionStatus: ConnectionStatus.ConnectionStatusUnconnected as number,
  /** notifications show what a message says */
  enableNotificationMessageDetail: true,
  userOnlineStateMap: shallowReactive(new Map<string, UserOnlineState>()),
}))

export const isConnected = () =>
  network.online && miscState.connectionStatus === ConnectionStatus.ConnectionStatusConnected

export const state = {
  conversation: conversationState,
  contact: contactState,
  search: searchState,
  pick: pickState,
  misc: miscState,
}

session.attach({
  end() {
    for (const part of Object.values(state)) part._reset()
  },
})
