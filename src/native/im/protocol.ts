/**
 * What the IM module and the IM server say to each other: one JSON text per frame over one WebSocket.
 * The server keeps the data; the module holds a copy, fetched whole at every connect.
 */

export interface Hello {
  t: 'hello'
  token: string
  platform: number
  clientId: string
}

/** `key` stands on every write: a repeat of it gets the first answer and changes nothing. */
export interface Do {
  t: 'do'
  n: number
  op: string
  args: unknown[]
  key?: number
}

export type ClientFrame = Hello | Do

export type ServerFrame =
  | { t: 'state'; now: number; userId: string; rows: Rows }
  | { t: 'done'; n: number; code: number; value?: unknown }
  | { t: 'change'; now: number; rows: Partial<Rows> }
  | { t: 'pass'; messages?: MessageRow[]; online?: OnlineRow[] }
  | { t: 'end'; code: number }
  | { t: 'ping' }

/** `v` is the server's change number: a row that isn't newer than the one held changes nothing. */
interface Row {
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

export interface MemberRow extends Row {
  groupId: string
  memberId: string
  alias: string
  extra: string
  /** 4: no longer a member */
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

export interface ConversationKey {
  type: number
  target: string
  line: number
}

export interface ConversationRow extends Row {
  conversation: ConversationKey
  isTop: number
  isSilent: boolean
  draft: string
  timestamp: number
  unreadCount: { unread: number; unreadMention: number; unreadMentionAll: number }
  gone: boolean
}

/** One user's copy of a message. */
export interface MessageRow extends Row {
  /** decimal text */
  messageUid: string
  /** the key under which the author sent it, for the author's copies; else 0 */
  key: number
  conversation: ConversationKey
  from: string
  timestamp: number
  status: number
  /** the payload as its author encoded it */
  content: Record<string, unknown>
  gone: boolean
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
  messages: MessageRow[]
}
