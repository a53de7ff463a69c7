import { type Conversation, cvk, SearchType, type UserInfo } from '@/cvk'
import { getConversationInfo } from './conversations'
import { _patchMessage } from './messages'
import { loadPinyin, soundOf, soundsLike } from './pinyin'
import type { FoundConversation, ListedConversation, ListedMessage, Person } from './records'
import { contactState, conversationState, searchState as state } from './state'

interface Wanted {
  contact?: boolean
  group?: boolean
  conversation?: boolean
  user?: boolean
}

const nameMatches = (name: string, query: string) =>
  name.includes(query) || soundsLike(name, query.toLowerCase())

export const search = {
  /** Fills the result lists that are wanted; an empty query empties them all. */
  setSearchQuery(query: string, wanted: Wanted) {
    state.query = query
    if (!query) {
      state.contactSearchResult = []
      state.conversationSearchResult = []
      state.groupSearchResult = []
      state.messageSearchResult = []
      state.userSearchResult = []
      return
    }
    if (wanted.contact) {
      state.contactSearchResult = search.filterContact(query)
      const better = loadPinyin().then(() => search.filterContact(query))
      void fill('contactSearchResult', query, better)
    }
    if (wanted.group) state.groupSearchResult = search.filterGroupConversation(query)
    if (wanted.conversation) void fill('conversationSearchResult', query, search.searchConversation(query))
    if (wanted.user) void search.searchUser(query)
  },

  /** Asks the server for people who aren't friends yet. */
  searchUser(query: string) {
    const found = new Promise<UserInfo[]>((done, failed) => {
      const take = (_: string, users: UserInfo[]) => done(users.filter(({ uid }) => !cvk.isMyFriend(uid)))
      void cvk.searchUser(query, SearchType.General, 0, take, failed)
    })
    return fill('userSearchResult', query, found)
  },

  filterContact: (query: string): Person[] =>
    contactState.friendList.filter(({ _displayName }) => nameMatches(_displayName, query)),

  filterGroupConversation: (query: string) => cvk.searchGroups(query).map(({ groupInfo }) => groupInfo),

  filterConversation: (query: string): ListedConversation[] =>
    conversationState.conversationInfoList.filter(({ conversation }) =>
      nameMatches(conversation._target._displayName, query),
    ),

  /** By name, and by how it sounds. */
  filterUsers<T extends UserInfo & { _displayName?: string }>(users: T[], query: string): T[] {
    if (!users || !query?.trim()) return users
    const sound = soundOf(query)
    return users.filter(({ _displayName, displayName }) => {
      const name = _displayName ?? displayName
      return name.includes(query) || soundsLike(name, sound)
    })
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

  /** Newest first */
  async searchMessage(conversation: Conversation, keyword: string): Promise<ListedMessage[]> {
    const found = await cvk.searchMessage(conversation, keyword)
    return found.reverse().map((message) => _patchMessage(message))
  },
}

type Results = Pick<typeof state, 'contactSearchResult' | 'conversationSearchResult' | 'userSearchResult'>

/** An answer to an older query is dropped; without an answer nothing is found. */
async function fill<F extends keyof Results>(field: F, query: string, answer: Promise<Results[F]>) {
  const found = await answer.catch(() => [])
  if (state.query === query) Object.assign(state, { [field]: found })
}
