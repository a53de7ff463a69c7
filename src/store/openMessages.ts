import { logAt } from '@/base/log'
import { session } from '@/base/session'
import type { Conversation, Message } from '@/cvk'
import { beforeFrame } from './frame'
import { isAtServer, LoadedMessages } from './loadedMessages'
import { newestAtHand, readAfter, readBefore } from './messagePages'
import { _patchMessage, forgetSenders, senderOf } from './messages'
import { hasLearnt } from './people'
import type { ListedMessage } from './records'
import { conversationState as state, isConnected, pickState } from './state'

const PAGE = 40
/** More at a time when a long stretch is to be made up for. */
const LONG_PAGE = 200
/** With fewer messages the screen may have room for more. */
const SCREENFUL = 15

/** One stay in a conversation. What is answered after it has ended changes nothing. */
class Visit {
  readonly loaded = new LoadedMessages(_patchMessage)
  older: Promise<Found> | null = null
  isFilling = false

  constructor(readonly conversation: Conversation) {}
}

type Found = 'more' | 'none' | 'failed' | 'left'

let visit: Visit | null = null

function publish() {
  state.currentConversationMessageList = visit ? [...visit.loaded.list] : []
}

export async function startVisit(conversation: Conversation) {
  visit = new Visit(conversation)
  showEnd()
  await visit.older
}

export function endVisit() {
  visit = null
  publish()
}
session.attach({ end: endVisit })

/**
 * After whatever has happened in the conversation: its end is what the IM client has, which is without holes. Single
 * messages are never added, so there can't be one behind what is loaded either.
 */
export const followEnd = () => beforeFrame(showEnd)

function showEnd() {
  if (!visit) return
  const { loaded, conversation } = visit
  const { messages, before } = newestAtHand(
    conversation,
    (found) => found.some(isAtServer) && !loaded.isApartFrom(found),
  )
  // Of a long last message no more may be here than what the list shows.
  const isElsewhere = !!loaded.newest && !messages.some(isAtServer)
  if (!loaded.isApartFrom(messages)) loaded.merge(messages, before, true)
  else if (state.shouldAutoScrollToBottom) loaded.replace(messages, before)
  if (isElsewhere || loaded.isApartFrom(messages)) void fillHole(visit)
  publish()
  if ((loaded.list.length < SCREENFUL || !loaded.newest) && isConnected()) void readOlder(visit)
}

/** Whoever reads further up isn't moved: what was missed comes from there on, until the end is reached. */
async function fillHole(here: Visit) {
  if (here.isFilling) return
  here.isFilling = true
  const { loaded, conversation } = here
  const { newest } = loaded
  let isOver = false
  try {
    const missed = await readAfter(conversation, newest!.messageId, LONG_PAGE)
    if (loaded.newest !== newest) return
    isOver = !missed.length
    if (!isOver) loaded.merge(missed)
  } catch (code) {
    logAt('error', __AT__, 'fillHole error', code)
    isOver = true
  } finally {
    here.isFilling = false
    if (here === visit && !isOver) showEnd()
  }
}

/** A text that is still being written isn't kept by anybody. */
export const showText = (message: Message) => visit?.loaded.write(message)

export function updateMessage(message: Message) {
  visit?.loaded.update(message)
  followEnd()
}

/** Other pages may still hold them. */
export const deletedMessages = new WeakSet<Message>()

export function removeMessages(which: (message: ListedMessage) => boolean) {
  for (const message of visit?.loaded.list ?? []) if (which(message)) deletedMessages.add(message)
  visit?.loaded.remove(which)
  unpick(which)
  followEnd()
}

/** Another phone may have cleared the conversation, without having known its last messages. */
export function removeUpTo(uid: number) {
  const isCleared = (message: Message) => isAtServer(message) && message.messageUid.lessThanOrEqual(uid)
  const oldest = visit?.loaded.oldest
  if (oldest && isCleared(oldest)) removeMessages(isCleared)
}

/** Nothing more can be done with them. */
export function unpick(which: (message: ListedMessage) => boolean) {
  pickState.messages = pickState.messages.filter((message) => !which(message))
}

/** People have other names or portraits now: the users given, or anybody. */
export function refreshSenders(userIds?: Set<string>) {
  forgetSenders(userIds)
  beforeFrame(showSenders)
}

function showSenders() {
  hasLearnt()
  for (const message of visit?.loaded.list ?? []) message._from = senderOf(message)
}

/** Calls one of the two, unless the conversation has been left; `onNoMore` hears whether it was a failure. */
export async function loadConversationHistoryMessages(
  onLoaded?: () => void,
  onNoMore?: (failed: boolean) => void,
) {
  const here = visit
  if (!here) return
  const found = await readOlder(here)
  if (found === 'more') onLoaded?.()
  else if (found !== 'left') onNoMore?.(found === 'failed')
}

const readOlder = (here: Visit) => (here.older ??= loadOlder(here).finally(() => (here.older = null)))

async function loadOlder(here: Visit): Promise<Found> {
  const { loaded, conversation } = here
  const from = oldestId(loaded)
  try {
    const { messages, before } = await readBefore(conversation, from, PAGE)
    if (here !== visit) return 'left'
    // The list begins elsewhere now: between the two there would be a hole.
    if (from !== oldestId(loaded)) return 'more'
    const added = messages.filter((message) => !loaded.find(message))
    for (const message of added) Object.assign(message, { _isNewlyLoaded: true })
    loaded.merge(messages, before, !from)
    publish()
    return added.length ? 'more' : 'none'
  } catch (code) {
    logAt('error', __AT__, 'loadConversationHistoryMessages error', code)
    return here === visit ? 'failed' : 'left'
  }
}

/** From where to go on to older ones: the server counts from messages that it has. */
const oldestId = ({ oldest }: LoadedMessages) => oldest?.messageId ?? 0
