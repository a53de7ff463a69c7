import { reactive } from 'vue'
import type { ReadState } from '@/api'
import { Config } from '@/base/config'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { type Conversation, ConversationType, cvk, MessageStatus, uidOfText, uidText } from '@/cvk'
import { inAMoment } from './inAMoment'
import type { ListedMessage } from './records'

declare global {
  interface StorageItems {
    readMarks: ReadState | null
  }
}

/** Of older messages the phone forgets that it knew their counts. */
const MOST_COUNTS = 1000

/** What others have read of the user's messages; empty until the phone has heard of it once. */
const marks = reactive<{ state: ReadState | null }>({ state: null })

/** The next start shows the marks before there is a connection. */
const saveSoon = inAMoment(() => setStorageItem('readMarks', marks.state))

session.attach({
  begin() {
    marks.state = getStorageItem('readMarks')
  },
  end: () => void (marks.state = null),
})

export const readMarks = {
  /** How things stand at the server. */
  take({ reads, counts, since }: ReadState) {
    marks.state = { reads, counts, since }
    saveSoon()
  },

  /** Somebody has read what the user wrote to them. What was read stays so. */
  takeSingle(userId: string, upTo: number) {
    const reads = marks.state?.reads
    if (!reads || reads[userId] >= upTo) return
    reads[userId] = upTo
    saveSoon()
  },

  takeCount(uid: string, count: number) {
    if (!marks.state) return
    marks.state.counts[uid] = count
    if (Object.keys(marks.state.counts).length > MOST_COUNTS) marks.state = shortened(marks.state)
    saveSoon()
  },

  /** The line under a message of the user's; `memberCount` is its group's. "" when there is nothing to say. */
  lineOf(message: ListedMessage, memberCount = 0) {
    const { conversation, status, timestamp } = message
    if (status !== MessageStatus.Sent || !marks.state || !hasReceipts(conversation)) return ''
    if (conversation.type === ConversationType.Single) {
      return timestamp <= (marks.state.reads[conversation.target] ?? 0) ? '已读' : '未读'
    }
    const count = readMarks.countOf(message)
    if (count === undefined || !memberCount) return ''
    const others = Math.max(memberCount - 1, 1)
    return `已读 ${Math.min(count, others)}/${others}`
  },

  /** How many have read a group message of the user's; undefined when this phone doesn't know. */
  countOf({ messageUid }: Pick<ListedMessage, 'messageUid'>): number | undefined {
    const { state } = marks
    if (!state || messageUid.lessThanOrEqual(0)) return undefined
    return state.counts[uidText(messageUid)] ?? (messageUid.greaterThanOrEqual(state.since) ? 0 : undefined)
  },
}

/** Whether anybody else reads what the user writes there, and says so. */
export function hasReceipts({ type, target }: Conversation) {
  if (type === ConversationType.Group) return true
  return type === ConversationType.Single && !Config.isHelper(target) && target !== cvk.getUserId()
}

function shortened({ reads, counts }: ReadState): ReadState {
  const newest = Object.entries(counts)
    .map(([text, count]) => ({ text, count, uid: uidOfText(text) }))
    .sort((a, b) => b.uid.compare(a.uid))
    .slice(0, MOST_COUNTS / 2)
  return {
    reads,
    counts: Object.fromEntries(newest.map(({ text, count }) => [text, count])),
    since: newest.at(-1)!.uid.toString(),
  }
}
