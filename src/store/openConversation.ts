import { logAt } from '@/base/log'
import {
  type Conversation,
  ConversationType,
  cvk,
  EnterChannelChatMessageContent,
  LeaveChannelChatMessageContent,
  type UserOnlineState,
} from '@/cvk'
import { hasImModule, notHere, toast } from '@/host'
import { _reloadConversation, getConversationInfo, isOpen } from './conversations'
import { endVisit, startVisit } from './openMessages'
import { now } from './now'
import type { ListedConversation } from './records'
import { conversationState as state, miscState, pickState } from './state'
import { stopTyping } from './typing'

const { Single, Group, ChatRoom, Channel } = ConversationType

/** Opens a conversation, listed or not, in place of the one that is open; null closes that. */
export async function setCurrentConversation(conversation: Conversation | null) {
  if (!conversation) return setCurrentConversationInfo(null)
  if (isOpen(conversation)) return
  const listed = state.conversationInfoList.find((info) => conversation.equal(info.conversation))
  if (!listed) cvk.setConversationTimestamp(conversation, now())
  await setCurrentConversationInfo(listed ?? getConversationInfo(conversation))
}

export async function setCurrentConversationInfo(info: ListedConversation | null) {
  if (info && isOpen(info.conversation)) return
  if (state.currentConversationInfo) leave(state.currentConversationInfo.conversation)
  // Who watches this field synchronously still finds what belonged to the one that is left.
  state.currentConversationInfo = info
  clearView()
  if (!info) return endVisit()
  state.shouldAutoScrollToBottom = true
  enter(info.conversation)
  await startVisit(info.conversation)
}

function clearView() {
  state.shouldAutoScrollToBottom = false
  state.currentConversationRead = null
  state.enableMessageMultiSelection = false
  state.showChannelMenu = false
  state.quotedMessage = null
  state.currentVoiceMessage = null
  stopTyping()
  pickState.messages = []
}

function enter(conversation: Conversation) {
  const { type, target } = conversation
  state.currentConversationRead = cvk.getConversationRead(conversation)
  watchOnlineState(conversation)
  if (type === Channel) {
    void cvk.sendConversationMessage(conversation, new EnterChannelChatMessageContent())
    state.showChannelMenu = !!cvk.getChannelInfo(target, true).menus?.length
  }
  if (type === ChatRoom) joinChatroom(conversation)
  // The answers come as updates.
  if (type === Group) cvk.getGroupInfo(target, true)
  if (type === Single) cvk.getUserInfo(target, true)
}

/** Whenever the connection comes. The title is known then, and what was said while the user was not there. */
function joinChatroom(conversation: Conversation) {
  const joined = () => {
    if (!isOpen(conversation)) return
    _reloadConversation(conversation, false)
    void startVisit(conversation)
  }
  const failed = (code: number) => {
    logAt('error', __AT__, 'joinChatroom error', code)
    if (!isOpen(conversation)) return
    toast(hasImModule() ? '没能进入聊天室' : notHere('进入聊天室'))
    void setCurrentConversationInfo(null)
  }
  void cvk.joinChatroom(conversation.target, joined, failed)
}

const WATCHED_FOR = 1000

/** Friends' states come by themselves. */
function watchOnlineState({ type, target }: Conversation) {
  if (type !== Group && (type !== Single || cvk.isMyFriend(target))) return
  void cvk.watchOnlineState(type, [target], WATCHED_FOR, takeOnlineStates, (code) =>
    logAt('error', __AT__, 'watchOnlineState error', code),
  )
}

/** What was watched over the connection before is forgotten, or was never asked for without one; all else comes anew. */
export function watchAgain() {
  miscState.userOnlineStateMap.clear()
  if (state.currentConversationInfo) watchOnlineState(state.currentConversationInfo.conversation)
}

function leave(conversation: Conversation) {
  const { type, target } = conversation
  if (type === Single || type === Group) void cvk.unwatchOnlineState(type, [target])
  if (type === Channel) void cvk.sendConversationMessage(conversation, new LeaveChannelChatMessageContent())
  if (type === ChatRoom) void cvk.quitChatroom(target)
}

export function takeOnlineStates(states: UserOnlineState[]) {
  for (const online of states) miscState.userOnlineStateMap.set(online.userId, online)
}
