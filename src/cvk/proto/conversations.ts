/*
 * Reads, searches and changes conversations through the IM module. Most changes end in updated,
 * which reads the conversation anew and raises ConversationInfoUpdate, so that the app shows what
 * the module now holds and not what the caller assumed. Operations that the module answers at once
 * but callers expect to await are wrapped in async functions.
 */
import type { Conversation } from '../model/Conversation'
import { ConversationInfo } from '../model/ConversationInfo'
import type { ConversationType } from '../model/ConversationType'
import { EventType } from '../model/EventType'
import { ConversationSearchResult } from '../model/searchResults'
import { later, now } from './ask'
import { raiseOwn } from './bridge'

/**
 * Takes the record alone: map would otherwise hand on an index, and now the arguments of the call.
 */
const info = (given: any) => ConversationInfo.protoConversationToConversationInfo(given)

const getConversationInfo = now<(conversation: Conversation) => ConversationInfo>('getConversationInfo', info)

/** Reads a conversation again after a change of it, and tells. */
function updated(_answer: unknown, conversation: Conversation) {
  // Nothing is told while nobody is signed in, as raiseOwn needs a user id. For operations made
  // with later this runs on success, before the caller's own callback.
  raiseOwn(EventType.ConversationInfoUpdate, getConversationInfo(conversation))
}

const setDraft = now<(conversation: Conversation, draft: string, known?: string) => void>(
  'setConversationDraft',
  updated,
)
/**
 * The module says whether there was something to mark. If not, nothing changed, so no event is
 * raised and callers just get the false.
 */
const markUnread = now<(conversation: Conversation) => boolean>(
  'setLastReceivedMessageUnRead',
  (done, conversation) => {
    if (done) updated(done, conversation)
    return done
  },
)
/**
 * Has no updated behind it, unlike its neighbours: the conversation that would be read again has
 * just been removed.
 */
const remove = now<(conversation: Conversation, clearMessages?: boolean) => void>('removeConversation')
const clear = now<(conversation: Conversation) => void>('clearMessages', updated)
const clearUpTo = now<(conversation: Conversation, time: number) => void>('clearMessagesByTime', updated)
/**
 * Gives a plain array at run time although the type says Promise; await takes both, but then must
 * not be called on it.
 */
const search = now<
  (keyword: string, types: number[], lines: number[]) => Promise<ConversationSearchResult[]>
>('searchConversation', (list = []) => list.map(ConversationSearchResult.fromProtoConversationSearchResult))

export const conversationOperations = {
  getConversationInfo,
  getConversationList: now<(types: ConversationType[], lines: number[]) => ConversationInfo[]>(
    'getConversationInfos',
    (list = []) => list.map(info),
  ),
  searchConversation: (keyword: string, types = [0, 1, 2], lines = [0, 1, 2]) =>
    search(keyword, types, lines),
  /** user id to the time up to which that user has read */
  getConversationRead: now<(conversation: Conversation) => Map<string, number>>(
    'getConversationRead',
    (list = []) => new Map(list.map(({ key, value }: any) => [key, value])),
  ),
  // Read from the module at each call and kept nowhere, so it can't lag behind a change.
  isConversationSilent: (conversation: Conversation) => getConversationInfo(conversation).isSilent,
  // The module's top is a number; anything above 0 counts as pinned.
  getConversationTop: (conversation: Conversation) => getConversationInfo(conversation).top > 0,

  // The work is done before the promise is handed out. Being async, it turns an error of the
  // module into a rejection instead of throwing at the caller.
  removeConversation: async (conversation: Conversation, clearMessages?: boolean) =>
    remove(conversation, clearMessages),
  setConversationTop: later<(conversation: Conversation, top: boolean) => void>(
    'setConversationTop',
    updated,
  ),
  setConversationSlient: later<(conversation: Conversation, silent: boolean) => void>(
    'setConversationSlient',
    updated,
  ),
  /** `known`: the draft whose place it takes, if not that of the present one. */
  setConversationDraft(conversation: Conversation, draft = '', known?: string) {
    // Writes only a real change, which spares a needless event. With known left out, the stored
    // draft is read and compared; a known of '' counts as given, so '' against '' writes nothing
    // whatever is stored.
    if ((known ?? getConversationInfo(conversation).draft) !== draft) setDraft(conversation, draft, known)
  },
  setConversationTimestamp: now<(conversation: Conversation, timestamp: number) => void>(
    'setConversationTimestamp',
    updated,
  ),
  clearConversationUnreadStatus: now<(conversation: Conversation) => void>('clearUnreadStatus', updated),
  clearAllUnreadStatus: now<() => void>('clearAllUnreadStatus'),
  // The second argument is accepted for callers that pass it, but has no effect here.
  markConversationAsUnread: (conversation: Conversation, _sync?: boolean) => markUnread(conversation),
  clearMessages: async (conversation: Conversation) => clear(conversation),
  clearMessagesByTime: async (conversation: Conversation, time: number) => clearUpTo(conversation, time),
}
