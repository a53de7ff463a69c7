import { shallowReactive } from 'vue'
import { session } from '@/base/session'
import {
  type Conversation,
  conversationId,
  ConversationType,
  cvk,
  type ConversationInfo,
  type GroupInfo,
  type Message,
  type UserInfo,
} from '@/cvk'
import { publicRooms } from '@/im/publicRooms'
import { saveSoon } from './conversationCache'
import { beforeFrame } from './frame'
import { _patchMessage } from './messages'
import { removeUpTo } from './openMessages'
import type { ChatTarget, ListedConversation } from './records'
import { conversationState as state, isConnected } from './state'

const { Single, Group, ChatRoom, Channel } = ConversationType

export function isOpen(conversation: Conversation) {
  return !!state.currentConversationInfo?.conversation.equal(conversation)
}

/** Fills in what rows and titles show of a conversation. */
export function _patchConversationInfo(
  info: ConversationInfo,
  users?: Map<string, UserInfo>,
  groups?: Map<string, GroupInfo>,
): ListedConversation {
  const { unread, unreadMention, unreadMentionAll } = info.unreadCount
  Object.assign(info.conversation, { _target: targetOf(info.conversation, users, groups) })
  if (info.lastMessage) _patchMessage(info.lastMessage)
  return Object.assign(info, { _unread: unread + unreadMention + unreadMentionAll }) as ListedConversation
}

function targetOf(
  { type, target }: Conversation,
  users?: Map<string, UserInfo>,
  groups?: Map<string, GroupInfo>,
): ChatTarget {
  if (type === Single) {
    const user = users?.get(target) ?? cvk.getUserInfo(target)
    return Object.assign(user, { _displayName: cvk.getUserDisplayNameEx(user) })
  }
  if (type === Group) {
    const group = groups?.get(target) ?? cvk.getGroupInfo(target)
    return Object.assign(group, { _displayName: group.remark || group.name, _isFav: cvk.isFavGroup(target) })
  }
  if (type === Channel) {
    const channel = cvk.getChannelInfo(target)
    return Object.assign(channel, { _displayName: channel.name })
  }
  return roomOf(target)
}

/** By id. Rooms keep their titles while they are asked for anew; those of the public ones are known. */
const rooms = new Map<string, ChatTarget>()
session.attach({ end: () => rooms.clear() })

function roomOf(target: string) {
  const _displayName = publicRooms.find(({ id }) => id === target)?.title ?? ''
  const room = rooms.get(target) ?? (shallowReactive({ _displayName }) as ChatTarget)
  rooms.set(target, room)
  void cvk.getChatroomInfo(target, 0, (info) => void Object.assign(room, info, { _displayName: info.title }))
  return room
}

export function getConversationInfo(conversation: Conversation) {
  return _patchConversationInfo(cvk.getConversationInfo(conversation))
}

/** Pinned ones first, then the latest. */
function order(a: ListedConversation, b: ListedConversation) {
  return Number(b.top > 0) - Number(a.top > 0) || b.timestamp - a.timestamp
}

function show(list: ListedConversation[]) {
  state.conversationInfoList = list
  saveSoon()
}

function showIfOpen(info: ListedConversation) {
  if (!isOpen(info.conversation)) return
  state.currentConversationInfo = info
  removeUpTo(info.clearedUid)
}

/** Reads the whole list. */
export async function _loadDefaultConversationList() {
  const infos = cvk.getConversationList([Single, Group, Channel], [0])
  // Before the phone has found what it knows, an empty answer says nothing.
  if (!infos.length && !isConnected()) return
  const targets = (kind: ConversationType) =>
    infos.flatMap(({ conversation: { type, target } }) => (type === kind ? [target] : []))
  const users = new Map(cvk.getUserInfos(targets(Single)).map((user) => [user.uid, user]))
  const groups = new Map(cvk.getGroupInfos(targets(Group)).map((group) => [group.target, group]))
  show(infos.map((info) => _patchConversationInfo(info, users, groups)).sort(order))
  state.conversationInfoList.forEach(showIfOpen)
}

const touched = new Map<string, { conversation: Conversation; insert: boolean }>()
session.attach({ end: () => touched.clear() })

/** Has a conversation's row read again before the next frame; `insert`: also when it isn't listed yet. */
export function _reloadConversation(conversation: Conversation, insert = true) {
  const key = conversationId(conversation)
  touched.set(key, { conversation, insert: insert || !!touched.get(key)?.insert })
  beforeFrame(reloadTouched)
}

export function reloadWhere(which: (info: ListedConversation) => boolean) {
  const open = state.currentConversationInfo
  for (const info of open ? [open, ...state.conversationInfoList] : state.conversationInfoList) {
    if (which(info)) _reloadConversation(info.conversation, false)
  }
}

export function reloadWithLastMessage(which: (message: Message) => boolean) {
  reloadWhere(({ lastMessage }) => !!lastMessage && which(lastMessage))
}

/** All other rows stay the objects that they are, so that only changed ones are drawn anew. */
function reloadTouched() {
  const left = new Map(state.conversationInfoList.map((info) => [conversationId(info.conversation), info]))
  for (const [key, { conversation, insert }] of touched) {
    const info = getConversationInfo(conversation)
    showIfOpen(info)
    const listable = insert && info.timestamp > 0 && conversation.type !== ChatRoom
    if (left.has(key) || listable) left.set(key, info)
  }
  touched.clear()
  show([...left.values()].sort(order))
}

export function dropFromList(conversation: Conversation) {
  touched.delete(conversationId(conversation))
  show(state.conversationInfoList.filter((info) => !conversation.equal(info.conversation)))
}
