import { logAt } from '@/base/log'
import { session } from '@/base/session'
import type { Conversation, Long, Message } from '@/cvk'
import { beforeFrame } from './frame'
import { isAtServer, LoadedMessages } from './loadedMessages'
import { isConnected, type MessagePage, newestAtHand, readPage } from './messagePages'
import { _patchMessage, forgetSenders, senderOf } from './messages'
import type { ListedMessage } from './records'
import { conversationState as state, pickState } from './state'

const PAGE = 40
/** More at a time when a long stretch is to be made up for. */
const LONG_PAGE = 200

type Change = (loaded: LoadedMessages) => void

/** One stay in a conversation. What is answered after it has ended changes nothing. */
class Visit {
  loaded = new LoadedMessages(_patchMessage)
  /**
   * Set while there is no connection, and until the newest messages are loaded again: what was written after `edge`
   * may be missing, so what comes in waits, or it would stand behind a hole.
   */
  gap: { edge: Long; waiting: Message[] } | null = null
  /** whether the end may have moved since it was last read */
  isBehind = false
  catchingUp = false
  older: Promise<Found> | null = null
  reads = 0
  /** what came in while pages are being read */
  meanwhile: Change[] = []

  constructor(readonly conversation: Conversation) {}
}

type Found = 'more' | 'none' | 'failed' | 'left'

let visit: Visit | null = null

function publish() {
  state.currentConversationMessageList = visit ? [...visit.loaded.list] : []
}

export async function startVisit(conversation: Conversation) {
  visit = new Visit(conversation)
  const page = newestAtHand(conversation)
  visit.loaded.replace(page.messages, page.before)
  if (!isConnected()) connectionLost()
  publish()
  if (page.isShort) return _loadCurrentConversationMessages()
}

export function endVisit() {
  visit = null
  publish()
}
session.attach({ end: endVisit })

function change(apply: Change) {
  if (!visit) return
  apply(visit.loaded)
  if (visit.reads) visit.meanwhile.push(apply)
  beforeFrame(publish)
}

/** False: the message was there already. */
export function addMessage(message: Message) {
  if (visit?.gap && isAtServer(message)) return visit.gap.waiting.push(message) > 0
  const known = visit?.loaded.find(message)
  change((loaded) => loaded.add(message))
  return !known
}

export function updateMessage(message: Message) {
  change((loaded) => loaded.update(message))
}

/** Other pages may still hold them. */
export const deletedMessages = new WeakSet<Message>()

export function removeMessages(which: (message: ListedMessage) => boolean) {
  for (const message of visit?.loaded.list ?? []) if (which(message)) deletedMessages.add(message)
  change((loaded) => loaded.remove(which))
  unpick(which)
}

/** Another phone may have cleared the conversation, without having known its last messages. */
export function removeUpTo(uid: number) {
  const isCleared = (message: Message) => isAtServer(message) && message.messageUid.lessThanOrEqual(uid)
  const oldest = visit?.loaded.list.find(isAtServer)
  if (oldest && isCleared(oldest)) removeMessages(isCleared)
}

/** Nothing more can be done with them. */
export function unpick(which: (message: ListedMessage) => boolean) {
  pickState.messages = pickState.messages.filter((message) => !which(message))
}

export function connectionLost() {
  if (visit) visit.gap ??= { edge: visit.loaded.edge, waiting: [] }
}

/** After a change of the conversation: its end may have moved without a message having come. */
export function followEnd() {
  const newest = state.currentConversationInfo?.lastMessage?.messageId
  if (visit && newest !== visit.loaded.list.at(-1)?.messageId) void _loadCurrentConversationMessages()
}

/** People have other names or portraits now: the users given, or anybody. */
export function refreshSenders(userIds?: Set<string>) {
  forgetSenders(userIds)
  beforeFrame(showSenders)
}

function showSenders() {
  for (const message of visit?.loaded.list ?? []) message._from = senderOf(message)
}

/** Brings what is loaded up to the newest message, without a hole and without moving whoever reads further up. */
export async function _loadCurrentConversationMessages() {
  const here = visit
  if (!here) return
  here.isBehind = true
  if (here.catchingUp) return
  here.catchingUp = true
  try {
    while (here === visit && here.isBehind) {
      here.isBehind = false
      await read(here, () => readNewest(here), putNewest)
    }
  } catch (code) {
    logAt('error', __AT__, '_loadCurrentConversationMessages error', code)
  } finally {
    here.catchingUp = false
  }
}

/** Reads back to what is loaded; when the end is in view, the newest page will do. */
async function readNewest(here: Visit) {
  let page = newestAtHand(here.conversation)
  if (page.isShort) page = await readPage(here.conversation, 0, Math.max(PAGE, 2 * page.messages.length))
  const isApart = () => page.messages.length > 0 && !page.whole && !reaches(here, page)
  while (here === visit && isApart() && !state.shouldAutoScrollToBottom) {
    here.gap ??= { edge: here.loaded.edge, waiting: [] }
    const older = await readPage(here.conversation, oldestId(page.messages), LONG_PAGE)
    page = { ...older, messages: [...older.messages, ...page.messages] }
  }
  return page
}

function putNewest(here: Visit, page: MessagePage) {
  const { loaded } = here
  if (page.whole || !reaches(here, page)) loaded.replace(page.messages, page.before)
  else loaded.merge(page.messages, page.before, true)
  // The page has those that came before its last message, or they are further up than it reaches.
  const { edge } = loaded
  const waiting = (here.gap?.waiting ?? []).filter(({ messageUid }) => messageUid.greaterThan(edge))
  const isNewest = isConnected() && !here.isBehind
  here.gap = isNewest ? null : { edge, waiting }
  if (isNewest) for (const message of waiting) loaded.add(message)
}

/** Whether no message can be missing between what is loaded and the page, which is newer. */
function reaches({ gap, loaded }: Visit, { messages }: MessagePage) {
  const edge = gap?.edge ?? loaded.edge
  if (edge.isZero()) return true
  return messages.some((message) => isAtServer(message) && message.messageUid.lessThanOrEqual(edge))
}

/** Reads a page and puts it in. What came in while it was being read is newer, so that is done again. */
async function read(
  here: Visit,
  ask: () => Promise<MessagePage>,
  put: (here: Visit, page: MessagePage) => unknown,
) {
  here.reads++
  try {
    const page = await ask()
    if (here !== visit) return
    put(here, page)
    for (const again of here.meanwhile) again(here.loaded)
    publish()
  } finally {
    if (!--here.reads) here.meanwhile = []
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
  const { loaded, conversation } = here
  const from = oldestId(loaded.list)
  let found: Found = 'left'
  try {
    await read(
      here,
      () => readPage(conversation, from, PAGE),
      (_, { messages, before }) => {
        // The list begins elsewhere now: between the two there would be a hole.
        if (from !== oldestId(loaded.list)) return (found = 'more')
        const added = messages.filter((message) => !loaded.find(message))
        for (const message of added) Object.assign(message, { _isNewlyLoaded: true })
        found = added.length ? 'more' : 'none'
        loaded.merge(messages, before)
      },
    )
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
