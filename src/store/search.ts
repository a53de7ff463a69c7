import { type Conversation, cvk } from '@/cvk'
import { getConversationInfo } from './conversations'
import { _patchMessage } from './messages'
import { loadPinyin, readsLike, soundsLike } from './pinyin'
import type { FoundConversation, FoundGroup, ListedConversation, ListedMessage, Person } from './records'
import { contactState, conversationState, isConnected, searchState as state } from './state'

interface Wanted {
  contact?: boolean
  group?: boolean
  conversation?: boolean
}

interface Named {
  displayName?: string
  _displayName?: string
}

/** People are found by the name that the user gave them, and by their own. */
const nameMatches = ({ _displayName, displayName }: Named, query: string, isAlike = soundsLike) =>
  [_displayName, displayName].some(
    (name) => name && (name.includes(query) || isAlike(name, query.toLowerCase())),
  )

export const search = {
  /** Fills the result lists that are wanted; an empty query empties them all. */
  setSearchQuery(query: string, wanted: Wanted = {}) {
    state.query = query
    state.groupSearchResult = query && wanted.group ? search.filterGroupConversation(query) : []
    state.contactSearchResult = query && wanted.contact ? search.filterContact(query) : []
    const sounds = query && wanted.contact ? findBySound(query) : undefined
    if (query && wanted.conversation) return findConversations(query, sounds)
    state.conversationSearchResult = []
    state.progress = 'done'
  },

  filterContact: (query: string): Person[] =>
    contactState.friendList.filter((friend) => nameMatches(friend, query.trim())),

  filterGroupConversation: (query: string): FoundGroup[] =>
    cvk
      .searchGroups(query)
      .map(({ groupInfo, matchMembers }) => Object.assign(groupInfo, { _members: matchMembers })),

  filterConversation: (query: string): ListedConversation[] =>
    conversationState.conversationInfoList.filter(({ conversation }) =>
      nameMatches(conversation._target, query.trim()),
    ),

  /** By name, and by how it sounds. */
  filterUsers<T extends Named>(users: T[], query: string): T[] {
    if (!users || !query?.trim()) return users
    const isAlike = (name: string, text: string) => soundsLike(name, text) || readsLike(name, text)
    return users.filter((user) => nameMatches(user, query.trim(), isAlike))
  },

  async searchConversation(
    query: string,
    types = [0, 1, 2],
    lines = [0, 1, 2],
  ): Promise<FoundConversation[]> {
    const found = await cvk.searchConversation(query, types, lines)
    return found.map((one) =>
      Object.assign(one, { _conversationInfo: getConversationInfo(one.conversation) }),
    )
  },

  /** One page of what is found, the newest first. */
  async searchMessage(
    conversation: Conversation,
    keyword: string,
    count: number,
    offset: number,
  ): Promise<ListedMessage[]> {
    const found = await cvk.searchMessageByTypes(conversation, keyword, [], true, count, offset)
    return found.reverse().map((message) => _patchMessage(message))
  },
}

/** Names are also found by how they sound, once the phone has learnt that. */
async function findBySound(query: string) {
  await loadPinyin()
  if (state.query === query) state.contactSearchResult = search.filterContact(query)
}

const PATIENCE = 10_000

/** A line can stall for long before it is known to be lost. */
const tooLate = () => new Promise<null>((done) => setTimeout(done, PATIENCE, null))

/** What was found before stays until the answer comes. One to an older query is dropped. */
async function findConversations(query: string, sounds?: Promise<void>) {
  state.progress = 'searching'
  const found = await Promise.race([search.searchConversation(query).catch(() => null), tooLate()])
  if (state.query !== query) return
  state.conversationSearchResult = found ?? []
  // Until names have been heard as well, nobody can say that there is nothing.
  await Promise.race([sounds, tooLate()])
  if (state.query !== query) return
  // Without a line only those messages were searched that are on the phone.
  state.progress = found && isConnected() ? 'done' : 'failed'
}
