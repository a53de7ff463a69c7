import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { type Conversation, cvk, type Long, type Message } from '@/cvk'
import { beforeFrame } from './frame'
import { isAtServer, LoadedMessages } from './loadedMessages'
import { _patchMessage, forgetSenders, senderOf } from './messages'
import type { ListedMessage } from './records'
import { conversationState as state } from './state'

const PAGE = 40
/** More at a time when a long stretch is to be made up for. */
const LONG_PAGE = 200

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

/** False: the message was there already. */
export function addMessage(message: Message) {
  if (!visit) return false
  if (visit.gap && isAtServer(message)) return visit.gap.waiting.push(message) > 0
  const added = visit.messages.add(message)
  beforeFrame(publish)
  return added
}

export function connectionLost() {
  if (visit) visit.gap ??= { edge: visit.messages.edge, waiting: [] }
}

export function updateMessage(message: Message) {
  visit?.messages.update(message)
  beforeFrame(publish)
}

export function removeMessages(which: (message: ListedMessage) => boolean) {
  visit?.messages.remove(which)
  beforeFrame(publish)
}

/** After a change of the conversation: its end may have moved without a message having come. */
export function followEnd() {
  const newest = state.currentConversationInfo?.lastMessage?.messageId
  if (visit && newest !== visit.messages.list.at(-1)?.messageId) void _loadCurrentConversationMessages()
}

/** Shows people's present names and portraits. */
export function refreshSenders() {
  forgetSenders()
  for (const message of visit?.messages.list ?? []) message._from = senderOf(message)
}

/** Brings what is loaded up to the newest message, without a hole and without moving whoever reads further up. */
export async function _loadCurrentConversationMessages() {
  const here = visit
  if (!here || here.closingGap) return
  const { messages, conversation } = here
  try {
    const { page, before, whole } = await readPage(conversation, 0, PAGE)
    if (here !== visit) return
    if (whole) messages.replace(page)
    else if (reaches(here, page)) messages.merge(page, before)
    else if (!messages.list.length || state.shouldAutoScrollToBottom) messages.replace(page, before)
    else await closeGap(here, page)
    if (here !== visit) return
    for (const message of here.gap?.waiting ?? []) messages.add(message)
    here.gap = null
    publish()
  } catch (code) {
    logAt('error', __AT__, '_loadCurrentConversationMessages error', code)
  }
}

/** Whether no message can be missing between what is loaded and the page, which is newer. */
function reaches({ gap, messages }: Visit, page: Message[]) {
  const edge = gap?.edge ?? messages.edge
  return page.some((message) => isAtServer(message) && message.messageUid.lessThanOrEqual(edge))
}

async function closeGap(here: Visit, newest: Message[]) {
  here.gap ??= { edge: here.messages.edge, waiting: [] }
  here.closingGap = true
  try {
    let stretch: Stretch = { page: newest, before: 0, whole: false }
    while (!stretch.whole && !reaches(here, stretch.page)) {
      const older = await readPage(here.conversation, oldestId(stretch.page), LONG_PAGE)
      if (here !== visit) return
      stretch = { ...older, page: [...older.page, ...stretch.page] }
    }
    if (stretch.whole) here.messages.replace(stretch.page)
    else here.messages.merge(stretch.page, stretch.before)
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
  try {
    let found = await readPage(conversation, oldestId(messages.list), PAGE)
    if (!found.page.length) found = await readRemotePage(here)
    if (here !== visit) return 'left'
    const { page, before } = found
    const added = page.filter((message) => !messages.find(message))
    if (!added.length) return 'none'
    for (const message of added) Object.assign(message, { _isNewlyLoaded: true })
    messages.merge(page, before)
    publish()
    return 'more'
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
