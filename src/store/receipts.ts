import type { ReceiptNews, ReceiptReport } from '@/api'
import { Config } from '@/base/config'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { type Conversation, ConversationType, cvk, NotificationMessageContent, uidText } from '@/cvk'
import { network, onAppShow, openSocket } from '@/host'
import { Line } from '@/host/line'
import { isAtServer } from './loadedMessages'
import { hasReceipts, readMarks } from './readMarks'
import type { ListedMessage } from './records'

const HEARTBEAT = 45_000
/** The server answers each heartbeat. */
const LOST_AFTER = HEARTBEAT + 25_000

/** What this user has read and the server may not have heard of. It outlives the app. */
interface Unheard {
  /** user id to the time up to which their messages were read. The server never confirms it, so the last ones stay. */
  single: Record<string, number>
  /** uid text to author and group, until the server has confirmed it */
  group: Record<string, [author: string, groupId: string]>
}

declare global {
  interface StorageItems {
    unheardReadings: Unheard
  }
}

export interface Readings {
  conversation: Conversation
  msgs: ListedMessage[]
}

const MOST_SINGLE = 50
const MOST_GROUP = 2000
const SAVE_AFTER = 1000

let unheard: Unheard = { single: {}, group: {} }
/** group messages that the server knows of */
let heard = new Set<string>()
let isLetIn = false
let heartbeat: ReturnType<typeof setInterval> | undefined
let saving: ReturnType<typeof setTimeout> | undefined

const line = new Line<ReceiptReport, ReceiptNews>(
  {
    open: () => openSocket(address()),
    trying: () => {},
    opened: () => session.current && line.send({ type: 'CONNECT', token: session.current.token }),
    heard: take,
    lost: () => (isLetIn = false),
  },
  LOST_AFTER,
)

/** The access token travels over it: in the clear only to where the app itself comes from. */
function address() {
  const url = new URL(Config.APP_WS_SERVER)
  if (url.hostname !== location.hostname) url.protocol = 'wss:'
  return url.href
}

function take(news: ReceiptNews) {
  switch (news.type) {
    case 'CONNECT':
      isLetIn = true
      line.settle()
      readMarks.take(news)
      return reportAgain()
    case 'SINGLE_READ':
      return readMarks.takeSingle(news.from, Number(news.timestamp))
    case 'BATCH_GROUP_READ':
      return news.data.messageIds.forEach((uid, i) => readMarks.takeCount(uid, news.data.readCounts[i] || 1))
    case 'MESSAGE_NUM':
      return readMarks.takeCount(news.data.msgId, Math.max(0, Number(news.data.num) || 0))
    case 'ACK':
      heard.add(news.data)
      delete unheard.group[news.data]
      return saveSoon()
  }
}

function say(report: ReceiptReport) {
  if (isLetIn) line.send(report)
}

const saySingle = (to: string, upTo: number) => say({ type: 'SINGLE_READ', timestamp: String(upTo), to })

const sayGroup = (conversationId: string, messageToMap: Record<string, string>) =>
  say({ type: 'BATCH_GROUP_READ', timestamp: Date.now(), messageToMap, conversationId })

function reportAgain() {
  for (const [userId, upTo] of Object.entries(unheard.single)) saySingle(userId, upTo)
  const groups: Record<string, Record<string, string>> = {}
  for (const [uid, [author, groupId]] of Object.entries(unheard.group)) {
    groups[groupId] = { ...groups[groupId], [uid]: author }
  }
  for (const [groupId, messages] of Object.entries(groups)) sayGroup(groupId, messages)
}

/**
 * Reports that the user has read these messages of a conversation, as far as they are others'. Of those whom the user
 * has blocked nobody learns it: it is reported once they are let in again.
 */
export function sendReadMessage({ conversation, msgs }: Readings) {
  if (!hasReceipts(conversation)) return
  const others = msgs.filter((message) => message.direction === 1 && isAtServer(message))
  const { type, target } = conversation
  if (type === ConversationType.Single) readSingle(target, others.at(-1)?.timestamp ?? 0)
  else readGroup(target, others)
}

function readSingle(userId: string, upTo: number) {
  const { [userId]: before = 0, ...others } = unheard.single
  if (upTo <= before || cvk.isBlackListed(userId)) return
  unheard.single = lastOf({ ...others, [userId]: upTo }, MOST_SINGLE)
  saySingle(userId, upTo)
  saveSoon()
}

function readGroup(groupId: string, messages: ListedMessage[]) {
  const read: Record<string, string> = {}
  for (const { messageUid, messageContent, from } of messages) {
    const uid = uidText(messageUid)
    const isKnown = heard.has(uid) || uid in unheard.group
    if (isKnown || messageContent instanceof NotificationMessageContent || cvk.isBlackListed(from)) continue
    read[uid] = from
    unheard.group[uid] = [from, groupId]
  }
  if (!Object.keys(read).length) return
  unheard.group = lastOf(unheard.group, MOST_GROUP)
  sayGroup(groupId, read)
  saveSoon()
}

function lastOf<T>(record: Record<string, T>, most: number): Record<string, T> {
  const entries = Object.entries(record)
  return entries.length > most ? Object.fromEntries(entries.slice(-most)) : record
}

/** What was said is heard in a moment, so there is mostly nothing to keep. */
function saveSoon() {
  if (!isLetIn) return save()
  saving ??= setTimeout(save, SAVE_AFTER)
}

function save() {
  clearTimeout(saving)
  saving = undefined
  setStorageItem('unheardReadings', unheard)
}

session.attach({
  begin() {
    unheard = getStorageItem('unheardReadings') ?? { single: {}, group: {} }
    heartbeat = setInterval(() => say({ type: 'HEARTBEAT', timestamp: Date.now() }), HEARTBEAT)
    line.start()
  },
  end() {
    clearInterval(heartbeat)
    if (saving) save()
    line.stop()
    isLetIn = false
    unheard = { single: {}, group: {} }
    heard = new Set()
  },
})

network.onReturn(() => session.current && line.hurry())
onAppShow(() => session.current && line.hurry())
