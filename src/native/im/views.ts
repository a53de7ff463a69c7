import { withUnsent } from '@/base/withUnsent'
import type { Core } from './core'
import { localId } from './held'
import { keepBoth } from './keepBoth'
import type { Entry } from './outbox'
import {
  conversationId,
  type ConversationKey,
  type ConversationRow,
  isKept,
  type MessageRow,
  type Payload,
  PersistFlag,
} from './protocol'

const MessageStatus = {
  Sending: 0,
  Sent: 1,
  SendFailure: 2,
  Mentioned: 3,
  AllMentioned: 4,
  Unread: 5,
  Readed: 6,
} as const

/** the uid of a message that the server doesn't have */
export const UNSAVED = '-1'

/** A message in the form in which it crosses to the app. */
export interface NativeMessage {
  conversation: ConversationKey
  from: string
  to?: string[]
  content: Payload
  /** 0 for what isn't kept */
  messageId: number
  messageUid: string
  /** 0 sent by the user, 1 received */
  direction: number
  status: number
  timestamp: number
}

/** What the user's writes make of a conversation, until the server's own row tells it. */
const effects: Record<string, (row: ConversationRow, ...args: any[]) => Partial<ConversationRow>> = {
  setConversationTop: (_, isTop: number) => ({ isTop }),
  setConversationSlient: (_, isSilent: boolean) => ({ isSilent }),
  setConversationDraft: (row, draft: string, known: string) => ({ draft: keepBoth(row.draft, known, draft) }),
  setConversationTimestamp: (_, timestamp: number) => ({ timestamp, gone: false }),
  readConversation: (row, uid: number) => ({ readUid: Math.max(row.readUid, uid) }),
  unreadConversation: (_, uid: number) =>
    uid ? { readUid: uid - 1 } : { unreadCount: { unread: 1, unreadMention: 0, unreadMentionAll: 0 } },
  clearMessages: (row, uid: number) => ({ clearedUid: uid, readUid: Math.max(row.readUid, uid) }),
  removeConversation: (row, uid: number, clear: boolean) => ({
    gone: true,
    draft: '',
    readUid: uid,
    clearedUid: clear ? uid : row.clearedUid,
  }),
}

const deletions = ['deleteMessage', 'withdrawMessage']

/** Conversations and messages as the app sees them: what the server told, and what is in the outbox. */
export class Views {
  /** how each type of content is kept */
  readonly flags = new Map<number, number>()

  constructor(private core: Core) {}

  isKept({ type }: Payload) {
    return isKept(this.flags.get(type))
  }

  conversation(key: ConversationKey): ConversationRow {
    const id = conversationId(key)
    const held = this.core.copy.conversations.get(id)
    let row = held ?? emptyConversation(key)
    for (const { op, args, at, refused } of this.core.sender.outbox.about(id)) {
      const [, ...rest] = args
      if (op !== 'sendMessage') row = { ...row, ...effects[op]?.(row, ...rest) }
      else row = { ...row, gone: refused ? row.gone : false, timestamp: Math.max(row.timestamp, at) }
      // Without the module, the server hears of no chat that somebody has opened.
      const isListed = row.timestamp > 0 && !row.gone
      if (this.core.transport.overHttp && row.draft && !isListed) row = { ...row, gone: false, timestamp: at }
    }
    return row.readUid === held?.readUid ? row : { ...row, unreadCount: this.countUnread(id, row.readUid) }
  }

  /** Whether the server has made something else of a write than the app was shown until it answered. */
  isOtherThan({ op, args: [key, ...rest] }: Entry) {
    const effect = effects[op]
    if (!effect) return false
    const row = this.core.copy.conversations.get(conversationId(key)) ?? emptyConversation(key)
    return JSON.stringify({ ...row, ...effect(row, ...rest) }) !== JSON.stringify(row)
  }

  /** Whether this phone has counted as many unread messages as the server: it only has the newest ones. */
  couldCount(key: ConversationKey) {
    const id = conversationId(key)
    const row = this.core.copy.conversations.get(id)
    return !row || this.countUnread(id, row.readUid).unread === row.unreadCount.unread
  }

  /** Those on the user's list. Nobody knows of any before the server has told of them once. */
  conversations() {
    const { copy, sender, newest } = this.core
    if (newest === undefined) return []
    const ids = new Set([...copy.conversations.keys(), ...sender.outbox.conversations()])
    return [...ids]
      .map((id) =>
        this.conversation(copy.conversations.get(id)?.conversation ?? sender.outbox.about(id)[0]!.args[0]),
      )
      .filter((row) => !row.gone && row.timestamp > 0)
  }

  /** What the server has of a conversation, as far as it is at hand, oldest first; `whole`: there is nothing else. */
  saved(key: ConversationKey) {
    const id = conversationId(key)
    const { clearedUid, readUid } = this.conversation(key)
    const { messages } = this.core.copy
    const held = messages.of(id)
    const whole = messages.isWhole(id) || (held[0]?.uid ?? Infinity) <= clearedUid
    return { list: this.left(key, held).map((row) => this.message(row, readUid)), whole }
  }

  /** What the user has written there and the server doesn't have. */
  unsent(key: ConversationKey) {
    const entries = this.core.sender.outbox.about(conversationId(key))
    const isUnsent = ({ op, args, key }: Entry) =>
      op === 'sendMessage' && this.isKept(args[1]) && !this.core.copy.messages.get(key)
    return entries.filter(isUnsent).map((entry) => this.entry(entry))
  }

  /** Without those that the user has deleted. */
  left(key: ConversationKey, rows: readonly MessageRow[]) {
    const { clearedUid } = this.conversation(key)
    const deleted = this.deletedIn(conversationId(key))
    return rows.filter((row) => row.uid > clearedUid && !deleted.has(localId(row)))
  }

  /** The messages that the user has deleted and the server doesn't know of yet, by their ids on this phone. */
  deletedIn(conversation: string): Set<number> {
    const entries = this.core.sender.outbox.about(conversation)
    return new Set(entries.filter(({ op }) => deletions.includes(op)).map(({ args }) => args[1]))
  }

  lastMessage({ conversation, clearedUid }: ConversationRow): NativeMessage | undefined {
    const id = conversationId(conversation)
    const { messages } = this.core.copy
    const last = messages.last(id)
    if (!this.core.sender.outbox.about(id).length)
      return last && last.uid > clearedUid ? this.message(last) : undefined
    const rows = messages.of(id).length || !last ? messages.of(id) : [last]
    const saved = this.left(conversation, rows).slice(-1)
    return withUnsent(
      saved.map((row) => this.message(row)),
      this.unsent(conversation),
    ).at(-1)
  }

  /** `readUid`: that of its conversation, for who has looked it up. */
  message(row: MessageRow, readUid?: number): NativeMessage {
    const own = row.from === this.core.me
    return {
      conversation: row.conversation,
      from: row.from,
      to: row.content.to,
      content: row.content,
      messageId: localId(row),
      messageUid: String(row.uid),
      direction: own ? 0 : 1,
      status: own ? MessageStatus.Sent : this.receivedStatus(row, readUid),
      timestamp: row.timestamp,
    }
  }

  /** A message that the server doesn't have. */
  entry({ key, args, at, refused }: Entry): NativeMessage {
    const [conversation, content] = args as [ConversationKey, Payload]
    return {
      conversation,
      from: this.core.me,
      to: content.to,
      content,
      messageId: this.isKept(content) ? key : 0,
      messageUid: UNSAVED,
      direction: 0,
      status: refused ? MessageStatus.SendFailure : MessageStatus.Sending,
      timestamp: at,
    }
  }

  private receivedStatus(
    { uid, conversation, content }: MessageRow,
    readUid = this.conversation(conversation).readUid,
  ) {
    if (uid <= readUid) return MessageStatus.Readed
    if (content.mentionedType === 2) return MessageStatus.AllMentioned
    return this.isNamed(content) ? MessageStatus.Mentioned : MessageStatus.Unread
  }

  private isNamed({ mentionedType, mentionedTargets }: Payload) {
    return mentionedType === 1 && !!mentionedTargets?.includes(this.core.me)
  }

  private countUnread(id: string, readUid: number) {
    const unread = this.core.copy.messages.of(id).filter((row) => row.uid > readUid && this.counts(row))
    return {
      unread: unread.length,
      unreadMention: unread.filter((row) => this.isNamed(row.content)).length,
      unreadMentionAll: unread.filter((row) => row.content.mentionedType === 2).length,
    }
  }

  /** Whether a message makes its conversation unread. */
  counts({ from, content }: MessageRow) {
    return from !== this.core.me && this.flags.get(content.type) === PersistFlag.Persist_And_Count
  }
}

function emptyConversation(conversation: ConversationKey): ConversationRow {
  return {
    v: 0,
    conversation,
    isTop: 0,
    isSilent: false,
    draft: '',
    timestamp: 0,
    unreadCount: { unread: 0, unreadMention: 0, unreadMentionAll: 0 },
    readUid: 0,
    clearedUid: 0,
    gone: false,
  }
}
