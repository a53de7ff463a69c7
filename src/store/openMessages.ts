import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { type Conversation, cvk, type Long, type Message } from '@/cvk'
import { beforeFrame } from './frame'
import { isAtServer, LoadedMessages } from './loadedMessages'
import { _patchMessage, forgetSenders, senderOf } from './messages'
import type { ListedMessage } from './records'
import { conversationState as state } from './state'

/** So many of the newest messages are at hand without asking the server. */
const AT_HAND = 20
const PAGE = 40
/** More at a time when a long stretch is to be made up for. */
const LONG_PAGE = 200

type Change = (messages: LoadedMessages) => void

/** One stay in a conversation. What is answered after it has ended changes nothing. */
class Visit {
  messages = new LoadedMessages(_patchMessage)
  /**
   * Set when the connection is lost, until the newest messages are loaded again: what was written after `edge`
   * may be missing, so what comes in waits, or it would stand behind a hole.
   */
  gap: { edge: Long; waiting: Message[] } | null = null
  closingGap = false
  older: Promise<Found> | null = null
  loads = 0
  /** what came in while pages are under way */
  meanwhile: Change[] = []

  constructor(readonly conversation: Conversation) {}
}

type Found = 'more' | 'none' | 'failed' | 'left'

let visit: Visit | null = null

function publish() {
  state.currentConversationMessageList = visit ? [...visit.messages.list] : []
}

export function startVisit(conversation: Conversation) {
  visit = new Visit(conversation)
  publish()
  return _loadCurrentConversationMessages()
}

export function endVisit() {
  visit = null
  publish()
}
session.attach({ end: endVisit })

function change(apply: Change) {
  if (!visit) return
  apply(visit.messages)
  if (visit.loads) visit.meanwhile.push(apply)
  beforeFrame(publish)
}

/** False: the message was there already. */
export function addMessage(message: Message) {
  if (visit?.gap && isAtServer(message)) return visit.gap.waiting.push(message) > 0
  const known = visit?.messages.find(message)
  change((messages) => messages.add(message))
  return !known
}

export function updateMessage(message: Message) {
  change((messages) => messages.update(message))
}

export function removeMessages(which: (message: ListedMessage) => boolean) {
  change((messages) => messages.remove(which))
}

export function connectionLost() {
  if (visit) visit.gap ??= { edge: visit.messages.edge, waiting: [] }
}

/** After a change of the conversation: its end may have moved without a message having come. */
export function followEnd() {
  const newest = state.currentConversationInfo?.lastMessage?.messageId
  if (visit && newest !== visit.messages.list.at(-1)?.messageId) void _loadCurrentConversationMessages()
}

/** People have other names or portraits now: the users given, or anybody. */
export function refreshSenders(userIds?: Set<string>) {
  forgetSenders(userIds)
  beforeFrame(showSenders)
}

function showSenders() {
  for (const message of visit?.messages.list ?? []) message._from = senderOf(message)
}

/** Brings what is loaded up to the newest message, without a hole and without moving whoever reads further up. */
export async function _loadCurrentConversationMessages() {
  const here = visit
  if (!here || here.closingGap) return
  const { messages, conversation } = here
  try {
    const newest = cut(cvk.getMessages(conversation, 0, true, AT_HAND), AT_HAND - 1)
    if (newest.whole) {
      if (!messages.list.length) messages.replace(newest.page)
      publish()
      await load(here, () => readPage(conversation, 0, PAGE), replace)
    } else if (reaches(here, newest.page)) {
      messages.merge(newest.page, newest.before)
    } else if (!messages.list.length || state.shouldAutoScrollToBottom) {
      replace(messages, newest)
    } else {
      await closeGap(here, newest)
    }
    if (here !== visit) return
    for (const message of here.gap?.waiting ?? []) messages.add(message)
    here.gap = null
    publish()
  } catch (code) {
    logAt('error', __AT__, '_loadCurrentConversationMessages error', code)
  }
}

const replace = (messages: LoadedMessages, { page, before }: Stretch) => messages.replace(page, before)
const merge = (messages: LoadedMessages, { page, before }: Stretch) => messages.merge(page, before)

/** Reads a stretch and puts it in. What came in while it was under way is newer, so that is done again. */
async function load(here: Visit, read: () => Promise<Stretch>, put: typeof merge) {
  here.loads++
  try {
    const found = await read()
    if (here !== visit) return
    put(here.messages, found)
    for (const again of here.meanwhile) again(here.messages)
    publish()
  } finally {
    if (!--here.loads) here.meanwhile = []
  }
}

/** Whether no message can be missing between what is loaded and the page, which is newer. */
function reaches({ gap, messages }: Visit, page: Message[]) {
  const edge = gap?.edge ?? messages.edge
  return page.some((message) => isAtServer(message) && message.messageUid.lessThanOrEqual(edge))
}

async function closeGap(here: Visit, newest: Stretch) {
  here.gap ??= { edge: here.messages.edge, waiting: [] }
  here.closingGap = true
  const read = async () => {
    let stretch = newest
    while (here === visit && !stretch.whole && !reaches(here, stretch.page)) {
      const older = await readPage(here.conversation, oldestId(stretch.page), LONG_PAGE)
      stretch = { ...older, page: [...older.page, ...stretch.page] }
    }
    return stretch
  }
  try {
    await load(here, read, (messages, stretch) => (stretch.whole ? replace : merge)(messages, stretch))
  } finally {
    here.closingGap = false
  }
}

/** Calls one of the two, unless the conversation has been left; `onNoMore` hears whether it was a failure. */
export async function loadConversationHistoryMessages(
  onLoaded?: () => void,
  onNoMore?: (failed: boolean) => void,
) {
  const here = visit
  if (!here) return
  here.older ??= loadOlder(here).finally(() => (here.older = null))
  const found = await here.older
  if (found === 'more') onLoaded?.()
  else if (found !== 'left') onNoMore?.(found === 'failed')
}

async function loadOlder(here: Visit): Promise<Found> {
  const { messages, conversation } = here
  let found: Found = 'left'
  const read = async () => {
    const older = await readPage(conversation, oldestId(messages.list), PAGE)
    return older.page.length ? older : readRemotePage(here)
  }
  try {
    await load(here, read, (_, older) => {
      const added = older.page.filter((message) => !messages.find(message))
      for (const message of added) Object.assign(message, { _isNewlyLoaded: true })
      found = added.length ? 'more' : 'none'
      merge(messages, older)
    })
    return found
  } catch (code) {
    logAt('error', __AT__, 'loadConversationHistoryMessages error', code)
    return here === visit ? 'failed' : 'left'
  }
}

/** From where to go on to older ones: the server counts from messages that it has. */
function oldestId(messages: Message[]) {
  return messages.find(isAtServer)?.messageId ?? 0
}

interface Stretch {
  page: Message[]
  /** when the message ahead of the page was written; 0 when there is none */
  before: number
  /** nothing is older than the page */
  whole: boolean
}

/** The messages older than the given one; 0: the newest. */
async function readPage(conversation: Conversation, fromId: number, count: number) {
  const found = await new Promise<Message[]>((done, fail) => {
    void cvk.getMessagesV2(conversation, fromId, true, count + 1, '', done, fail)
  })
  return cut(found, count)
}

async function readRemotePage({ conversation, messages }: Visit) {
  const oldest = messages.list.find(isAtServer)
  if (!oldest) return cut([], PAGE)
  const found = await new Promise<Message[]>((done, fail) => {
    void cvk.loadRemoteConversationMessages(conversation, [], oldest.messageUid, PAGE + 1, done, fail)
  })
  return cut(
    found.filter(({ messageId }) => messageId),
    PAGE,
  )
}

/** One message more than wanted was asked for: it tells whether the first one follows a long silence. */
function cut(found: Message[], count: number): Stretch {
  const whole = found.length <= count
  return { page: whole ? found : found.slice(1), before: whole ? 0 : found[0].timestamp, whole }
}
