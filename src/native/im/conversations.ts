import type { Core } from './core'
import { keyOf } from './held'
import type { Entry } from './outbox'
import { conversationId, type ConversationKey, type ConversationRow, type ReadRow } from './protocol'
import type { Views } from './views'

/** The app adds the three up: each message counts in one of them. */
function apart({ unread, unreadMention, unreadMentionAll }: ConversationRow['unreadCount']) {
  return { unread: unread - unreadMention - unreadMentionAll, unreadMention, unreadMentionAll }
}

/** Until these are answered, the phone counts by itself what is unread. */
const marks = ['readConversation', 'unreadConversation', 'clearMessages']

const DRAFT = 'setConversationDraft'

/** What the user sees of conversations and does with them. */
export function conversations(core: Core, views: Views) {
  const { copy } = core

  const about = (conversation: ConversationKey) => views.conversation(keyOf(conversation))

  function info(row: ConversationRow) {
    const { conversation, isTop, isSilent, draft, timestamp, unreadCount, clearedUid } = row
    return {
      conversation,
      isTop,
      isSilent,
      draft,
      timestamp,
      unreadCount: apart(unreadCount),
      lastMessage: views.lastMessage(row),
      clearedUid,
    }
  }

  /** All changes that the phone knows of are behind this number, and so are all messages. */
  const now = () => core.newest ?? 0

  /** Without a line nobody has read what isn't here. */
  function markRead(row: ConversationRow) {
    const id = conversationId(row.conversation)
    const held = copy.messages.of(id)
    const hasAll = copy.messages.isWhole(id) || (held[0]?.uid ?? Infinity) <= row.readUid
    const isHere = hasAll || views.couldCount(row.conversation)
    if (!isHere && !core.isConnected) return
    const unread =
      row.unreadCount.unread > 0 || held.some(({ uid, from }) => uid > row.readUid && from !== core.me)
    if (unread) core.write('readConversation', row.conversation, now())
  }

  const waiting = (conversation: ConversationKey) => core.sender.outbox.about(conversationId(conversation))

  function drop(conversation: ConversationKey, isMeant: (entry: Entry) => unknown) {
    for (const entry of waiting(conversation)) if (isMeant(entry)) core.sender.outbox.remove(entry.key)
  }

  function clear(conversation: ConversationKey, uid: number) {
    drop(conversation, ({ refused }) => refused)
    core.write('clearMessages', keyOf(conversation), uid)
  }

  /** In place of the draft `known`, or of what that one was to replace as long as it waits here. */
  function setDraft(conversation: ConversationKey, draft: string, known = about(conversation).draft) {
    const last = waiting(conversation).findLast(({ op }) => op === DRAFT)
    if (last?.args[1] === known && core.sender.isHere(last.key)) {
      core.sender.outbox.remove(last.key)
      known = last.args[2]
    }
    if (draft !== known) core.write(DRAFT, keyOf(conversation), draft, known)
  }

  function readsOf(conversation: ConversationKey) {
    const id = conversationId(conversation)
    let known = copy.reads.get(id)
    if (!known) copy.reads.set(id, (known = new Map()))
    return known
  }

  function takeReads(rows: ReadRow[]) {
    const news = rows.filter(({ conversation, userId, readDt }) => {
      const known = readsOf(conversation)
      if ((known.get(userId) ?? 0) >= readDt) return false
      known.set(userId, readDt)
      return true
    })
    if (news.length) core.raise('onMessageRead', news)
  }

  core.on('read', takeReads)
  core.on('elsewhere', () => core.raise('onSettingUpdate'))
  core.on('written', ({ entry, answer }) => {
    const { op, args } = entry
    // What was written there goes with it.
    if (op === 'removeConversation' && !answer.code) setDraft(args[0], '', args[3])
    const isUndone = answer.code !== 0 && op !== 'sendMessage'
    const isMiscounted = marks.includes(op) && !views.couldCount(args[0])
    if (isUndone || isMiscounted || views.isOtherThan(entry)) core.raise('onSettingUpdate')
  })

  return {
    getConversationInfo: (conversation: ConversationKey) => info(about(conversation)),
    getConversationInfos: (types: number[], lines: number[]) =>
      views
        .conversations()
        .filter(({ conversation: { type, line } }) => types.includes(type) && lines.includes(line))
        .map(info),

    /** Asked for with the first look; what is news then comes as a notification, like all that follows. */
    getConversationRead(conversation: ConversationKey) {
      if (!copy.reads.has(conversationId(conversation))) {
        core.ask('getConversationRead', keyOf(conversation)).then(takeReads, () => {})
      }
      return [...readsOf(conversation)].map(([key, value]) => ({ key, value }))
    },

    setConversationTop: async (conversation: ConversationKey, top: number) =>
      core.write('setConversationTop', keyOf(conversation), Number(top)),
    setConversationSlient: async (conversation: ConversationKey, silent: boolean) =>
      core.write('setConversationSlient', keyOf(conversation), silent),
    setConversationDraft: setDraft,
    setConversationTimestamp: (conversation: ConversationKey, timestamp: string) =>
      core.write('setConversationTimestamp', keyOf(conversation), Number(timestamp)),

    clearUnreadStatus: (conversation: ConversationKey) => markRead(about(conversation)),
    clearAllUnreadStatus: () => views.conversations().forEach(markRead),
    /** From the given message on, or from the last one received. */
    setLastReceivedMessageUnRead(conversation: ConversationKey, uid: string) {
      const id = conversationId(conversation)
      const received = copy.messages.of(id).findLast((row) => views.counts(row))
      // 0: the server knows which one it is.
      const first = Number(uid) || received?.uid || (copy.messages.isWhole(id) ? undefined : 0)
      if (first !== undefined) core.write('unreadConversation', keyOf(conversation), first)
      return first !== undefined
    },

    removeConversation(conversation: ConversationKey, clearMessages: boolean) {
      if (clearMessages) drop(conversation, ({ refused }) => refused)
      const { draft } = about(conversation)
      core.write('removeConversation', keyOf(conversation), now(), clearMessages, draft)
    },
    clearMessages: (conversation: ConversationKey) => clear(conversation, now()),
    /** What has come since stays. */
    clearMessagesByTime(conversation: ConversationKey, time: number) {
      const held = copy.messages.of(conversationId(conversation))
      const later = held.find(({ timestamp }) => timestamp > time)
      clear(conversation, later ? later.uid - 1 : now())
    },
  }
}
