import type { CallSaid, CallTold } from '../calls/protocol'

/**
 * What the IM module and the IM server say to each other: one JSON text per frame over one WebSocket.
 * The server keeps the data; the module holds a copy, and is told at every connect what has changed since.
 */

export interface Hello {
  t: 'hello'
  token: string
  platform: number
  clientId: string
  /** the newest change that this phone has seen since its user signed in; 0 when it knows nothing yet */
  seen: number
  /** the data to which that number belongs */
  data?: string
  /** The app has just been started: it has no chatroom open. */
  anew?: boolean
  /** the state that has come in part before the line was cut: the server goes on behind that */
  begun?: { id: string; parts: number }
}

/**
 * `key` is a random whole number from 2^52 to 2^53. A repeat under the same key gets the first answer and
 * changes nothing.
 */
export interface Do {
  t: 'do'
  key: number
  op: string
  args: unknown[]
  /** So many milliseconds ago the user did it: a write can wait for a line for weeks. */
  waited?: number
}

/** The user has left this phone, with or without a connection: the tokens end, and so does this line. */
export interface Bye {
  t: 'bye'
  token: string
}

/** About a call. It's for those who are there now: a phone that has no connection says nothing later. */
type CallFrame<Words> = { t: 'call' } & Words

/** The phone has a part of its state, or the end of it. */
interface TakenIn {
  t: 'taken'
}

export type ClientFrame = Hello | TakenIn | Do | Bye | CallFrame<CallSaid>

export type ServerFrame = Part | State | News | { t: 'end'; code: EndCode } | Ping | CallFrame<CallTold>

/** Why the server ends a connection for good. */
export enum EndCode {
  KickedOff = -7,
  NewPassword = -6,
  UnknownToken = -5,
  Closed = -3,
}

/** `now` is the server's time; `newest`: there is no change up to this number that the phone hasn't heard of. */
interface Told {
  now: number
  newest: number
}

/** The line holds. */
interface Ping extends Told {
  t: 'ping'
}

export interface StateLists extends Rows {
  messages: MessageRow[]
  /** conversations of which no message is missing between those that the phone has seen and those in this state */
  joined: ConversationKey[]
  /** older messages that were changed or deleted since the phone was here last */
  changed: (MessageRow | DeletedRow)[]
  /** what was said meanwhile in the meeting that the user is in */
  passed?: MessageRow[]
}

/**
 * What has changed since the phone was here, or all that its user may know. Of the messages come the newest ones of the
 * newest conversations, and of the others the last one.
 */
export interface State extends Told, StateLists {
  t: 'state'
  id: string
  /** by which the server's data is known: another one's numbers say nothing about it */
  data: string
  /** everything: what isn't in it is no longer there */
  all: boolean
}

/** What a long state begins with: it counts together with the rest, which comes with the state itself. */
export interface Part extends StateLists {
  t: 'part'
  /** that of the state */
  id: string
}

/** A state with the rows of all its parts, in their order. */
export function whole(parts: Partial<StateLists>[], state: State): State {
  if (!parts.length) return state
  const all: Record<string, any>[] = [...parts, state]
  const lists = Object.entries(state).filter(([, rows]) => Array.isArray(rows))
  const rows = lists.map(([kind]) => [kind, all.flatMap((one) => one[kind] ?? [])])
  return { ...state, ...Object.fromEntries(rows) }
}

/** What came about in one go. The rows hold before the answers are given. */
export interface News extends Told, Partial<Rows> {
  t: 'news'
  /** messages that aren't kept */
  passed?: MessageRow[]
  online?: OnlineRow[]
  read?: ReadRow[]
  /** conversations in which the user did something on another phone */
  elsewhere?: ConversationKey[]
  done?: Done[]
}

/** Code 0: done. Any other one is a refusal. */
export interface Done {
  key: number
  code: number
  value?: unknown
}

/** `v` is the server's change number: a row that isn't newer than the one held changes nothing. */
export interface Row {
  v: number
}

export interface UserRow extends Row {
  uid: string
  name: string
  displayName: string
  gender: number
  portrait: string
  mobile: string
  email: string
  address: string
  social: string
  extra: string
  type: number
  deleted: number
  updateDt: number
}

export interface FriendRow extends Row {
  uid: string
  alias: string
  gone: boolean
}

export interface RequestRow extends Row {
  /** 0 sent by oneself, 1 received */
  direction: number
  target: string
  reason: string
  extra: string
  /** 0 waiting, 1 accepted, 3 declined */
  status: number
  readStatus: number
  timestamp: number
}

export interface BlockRow extends Row {
  uid: string
  blocked: boolean
}

/** Scopes of settings that the IM module or the server obeys; the others are the app's own affair. */
export const SettingScope = {
  FavouriteGroup: '6',
  DisableReceipt: '13',
  FavouriteUser: '14',
  DisableSyncDraft: '20',
  NotInterested: 'not_interested',
} as const

export interface SettingRow extends Row {
  scope: string
  key: string
  value: string
}

export interface GroupRow extends Row {
  target: string
  name: string
  portrait: string
  owner: string
  type: number
  memberCount: number
  extra: string
  remark: string
  updateDt: number
  deleted: number
  memberDt: number
  mute: number
  joinType: number
  privateChat: number
  superGroup: number
  searchable: number
  historyMessage: number
  maxMemberCount: number
}

export const MemberType = { Normal: 0, Manager: 1, Owner: 2, Muted: 3, Removed: 4, Allowed: 5 } as const

export interface MemberRow extends Row {
  groupId: string
  memberId: string
  alias: string
  extra: string
  type: number
  updateDt: number
  createDt: number
}

export interface ChannelRow extends Row {
  channelId: string
  name: string
  portrait: string
  desc: string
  owner: string
  status: number
  extra: string
  updateDt: number
  menus: unknown[]
  listened: boolean
}

export const ConversationType = { Single: 0, Group: 1, ChatRoom: 2, Channel: 3 } as const

export interface ConversationKey {
  type: number
  target: string
  line: number
}

/** Tells conversations apart. */
export const conversationId = ({ type, target, line }: ConversationKey) => `${type}:${line}:${target}`

export interface ConversationRow extends Row {
  conversation: ConversationKey
  isTop: number
  isSilent: boolean
  draft: string
  timestamp: number
  unreadCount: { unread: number; unreadMention: number; unreadMentionAll: number }
  /** the user has read all messages up to this uid */
  readUid: number
  /** the user has deleted all messages up to this uid */
  clearedUid: number
  /** taken off the list, until something happens in it */
  gone: boolean
}

/** When a user last pinned or muted a conversation, on a phone that tells the server. */
export interface LastSet extends ConversationKey {
  field: 'isTop' | 'isSilent'
  time: number
}

/** One user's copy of a message that is no longer there. */
export interface DeletedRow extends Row {
  uid: number
  gone: true
}

/** One user's copy of a message. */
export interface MessageRow extends Row {
  uid: number
  /** the key under which the reader sent it; 0 in everybody else's copy */
  key: number
  conversation: ConversationKey
  from: string
  timestamp: number
  /** the payload as its author encoded it */
  content: Payload
  /** There is more of it than a list shows, which is all that came. */
  cut?: true
  gone?: undefined
}

/** What becomes of a message, by its type. */
export enum PersistFlag {
  No_Persist = 0,
  Persist = 1,
  Persist_And_Count = 3,
  /** passed on to those who are there, never kept */
  Transparent = 4,
}

export const isKept = (flag: number | undefined) =>
  flag === PersistFlag.Persist || flag === PersistFlag.Persist_And_Count

/** The type of the notice that takes a recalled message's place. */
export const RECALL_NOTICE = 80

/** The types of pictures and films: a small picture of them travels in the message. */
export const HAVE_THUMBNAILS = [3, 6]

/** The fields of a payload that somebody besides the content's own class reads. */
export interface Payload {
  type: number
  searchableContent?: string
  content?: string
  binaryContent?: string
  extra?: string
  mediaType?: number
  remoteMediaUrl?: string
  localMediaPath?: string
  mentionedType?: number
  mentionedTargets?: string[]
  /** whom it is for, if not for everybody in the conversation */
  to?: string[]
  [field: string]: unknown
}

export interface ReadRow {
  conversation: ConversationKey
  userId: string
  readDt: number
}

export interface OnlineRow {
  userId: string
  customState: number
  customText: string
  states: { platform: number; state: number; lastSeen: number }[]
}

export interface Rows {
  users: UserRow[]
  friends: FriendRow[]
  requests: RequestRow[]
  blocks: BlockRow[]
  settings: SettingRow[]
  groups: GroupRow[]
  members: MemberRow[]
  channels: ChannelRow[]
  conversations: ConversationRow[]
  messages: (MessageRow | DeletedRow)[]
}

/** How many messages of a conversation come with a state. */
export const NEWEST_MESSAGES = 20

/** How much of what was said before somebody sees who joins a public chatroom. */
export const NEWEST_IN_ROOM = 50

/** The longest payload, as JSON text, that the server takes. */
const MAX_PAYLOAD = 256 * 1024

/** The longest list of arguments with which an operation is asked for, as JSON text. */
export const MAX_ARGUMENTS = 2 * MAX_PAYLOAD

/** The longest text, as JSON, of what a group keeps beside its name: what it says of itself, among other things. */
export const MAX_GROUP_EXTRA = 50_000

/** With this fails what is longer than the server takes. */
export const TOO_LONG = 7

/** With this fails on a phone without the IM module what only the module can do. */
export const NOT_HERE = 18

/** So many characters may the text of a message have. */
export const LONGEST_TEXT = 20_000

export const isTooLong = (payload: Payload) =>
  JSON.stringify(payload).length > MAX_PAYLOAD || (payload.searchableContent ?? '').length > LONGEST_TEXT

/** Which messages of a conversation are asked for: those nearest to an edge. They come oldest first. */
export interface Wanted {
  count: number
  /** the edge: a message, by its uid or by the key under which the asking user sent it; 0 for the newest end */
  from?: number
  /** the edge: a time */
  time?: number
  /** on the newer side of the edge */
  after?: boolean
  /** how many next to the edge are left out */
  offset?: number
  types?: number[]
  withUser?: string
  keyword?: string
}
