import { type Arrivals, HeldMessages } from './held'
import {
  type BlockRow,
  type ChannelRow,
  conversationId,
  type ConversationRow,
  type FriendRow,
  type GroupRow,
  type MemberRow,
  MemberType,
  type RequestRow,
  type Row,
  type Rows,
  type SettingRow,
  SettingScope,
  type State,
  type UserRow,
} from './protocol'

/** The number of a row that may have changed while there was no line: when it is looked up, it is asked for anew. */
export const OUTDATED = -1

/** What this phone knows of the signed-in user's people, groups and conversations. */
export class Copy {
  /** the signed-in user */
  me = ''
  /** by user id */
  readonly users = new Map<string, UserRow>()
  /** by user id; `gone` ones were friends once */
  readonly friends = new Map<string, FriendRow>()
  /** by `requestId` */
  readonly requests = new Map<string, RequestRow>()
  /** by user id */
  readonly blocks = new Map<string, BlockRow>()
  /** by `settingId` */
  readonly settings = new Map<string, SettingRow>()
  /** by group id */
  readonly groups = new Map<string, GroupRow>()
  /** by group id, then by user id */
  readonly members = new Map<string, Map<string, MemberRow>>()
  /** by channel id */
  readonly channels = new Map<string, ChannelRow>()
  /** by `conversationId` */
  readonly conversations = new Map<string, ConversationRow>()
  readonly messages = new HeldMessages()
  /** by `conversationId`, then by user id: when somebody read it; only of conversations that were looked at */
  readonly reads = new Map<string, Map<string, number>>()

  /** Answers what is new or newer than what was held. */
  take(rows: Partial<Rows>): Partial<Taken> {
    for (const row of rows.members ?? []) if (this.joins(row)) this.members.delete(row.groupId)
    const taken: Record<string, unknown> = {}
    for (const kind of kinds) {
      const fresh = rows[kind]?.filter((row: any) => {
        const map = this.placeOf(kind, row)
        const id = ids[kind](row)
        const held = map.get(id)
        if (held && held.v >= row.v) return false
        map.set(id, row)
        return true
      })
      if (fresh?.length) taken[kind] = fresh
    }
    if (rows.messages?.length) taken.messages = this.messages.take(rows.messages)
    return taken
  }

  /**
   * Of whom and of which groups and channels the server tells by itself when they change, as `changes` in
   * `server/im/peopleState.ts` has it. Whoever is missing there and not here keeps an old name for good.
   */
  followed() {
    const { friends, blocks, requests, conversations, channels } = this
    return new Set([
      this.me,
      ...friends.keys(),
      ...blocks.keys(),
      ...[...requests.values()].map(({ target }) => target),
      ...[...conversations.values()].map(({ conversation }) => conversation.target),
      ...[...channels.values()].filter(({ listened }) => listened).map(({ channelId }) => channelId),
      ...this.groupsOfOwn().flatMap(([id, members]) => [
        id,
        ...[...members.values()].filter(isThere).map(({ memberId }) => memberId),
      ]),
    ])
  }

  /** The groups in which the user is, with their members. */
  groupsOfOwn() {
    return [...this.members].filter(([, members]) => isThere(members.get(this.me)))
  }

  /** Takes over a state, and answers the differences. */
  goOn(state: State): Partial<Taken> {
    const taken = this.take({ ...state, messages: [] })
    const followed = this.followed()
    // The server tells of nobody with whom the user has nothing to do by now.
    for (const { uid } of state.users) followed.add(uid)
    for (const row of this.users.values()) if (!followed.has(row.uid)) row.v = OUTDATED
    // Who read meanwhile is asked for anew.
    this.reads.clear()
    return { ...taken, messages: this.messages.goOn(state) }
  }

  /** Whether the user wants their drafts on no other phone. */
  get keepsDrafts() {
    return this.settings.get(settingId(SettingScope.DisableSyncDraft, ''))?.value === '1'
  }

  clear() {
    for (const kind of kinds) this[kind].clear()
    this.messages.clear()
    this.reads.clear()
  }

  /**
   * The user is in a group again. All who are there come along; who has left meanwhile was told to members alone.
   */
  private joins({ groupId, memberId, type }: MemberRow) {
    if (memberId !== this.me || type === MemberType.Removed) return false
    return this.members.get(groupId)?.get(memberId)?.type === MemberType.Removed
  }

  private placeOf(kind: Kind, row: MemberRow): Map<string, Row> {
    if (kind !== 'members') return this[kind]
    let members = this.members.get(row.groupId)
    if (!members) this.members.set(row.groupId, (members = new Map()))
    return members
  }
}

export type Kind = Exclude<keyof Rows, 'messages'>

/** What was new in what the server told. */
export interface Taken extends Pick<Rows, Kind> {
  messages: Arrivals
}

const isThere = (row?: MemberRow) => row !== undefined && row.type !== MemberType.Removed

const requestId = (direction: number, target: string) => `${direction}:${target}`
export const settingId = (scope: string | number, key: string) => `${scope}\n${key}`

const ids: { [K in Kind]: (row: any) => string } = {
  users: (row: UserRow) => row.uid,
  friends: (row: FriendRow) => row.uid,
  requests: (row: RequestRow) => requestId(row.direction, row.target),
  blocks: (row: BlockRow) => row.uid,
  settings: (row: SettingRow) => settingId(row.scope, row.key),
  groups: (row: GroupRow) => row.target,
  members: (row: MemberRow) => row.memberId,
  channels: (row: ChannelRow) => row.channelId,
  conversations: (row: ConversationRow) => conversationId(row.conversation),
}

const kinds = Object.keys(ids) as Kind[]
