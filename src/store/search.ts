import { type Conversation, cvk, SearchType, type UserInfo } from '@/cvk'
import { _patchConversationInfo } from './conversations'
import { _patchMessage } from './messages'
import { loadPinyin, soundOf, soundsLike } from './pinyin'
import type { FoundConversation, ListedConversation, Person } from './records'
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
      void loadPinyin().then(() => {
        if (state.query === query) state.contactSearchResult = search.filterContact(query)
      })
    }
    if (wanted.group) state.groupSearchResult = search.filterGroupConversation(query)
    if (wanted.conversation) {
      const take = (found: FoundConversation[]) => {
        if (state.query === query) state.conversationSearchResult = found
      }
      search.searchConversation(query).then(take, () => take([]))
    }
    if (wanted.user) search.searchUser(query)
  },

  /** Asks the server for people who aren't friends yet; an answer to an older query is dropped. */
  searchUser(query: string) {
    const take = (users: UserInfo[]) => {
      if (state.query === query) state.userSearchResult = users.filter(({ uid }) => !cvk.isMyFriend(uid))
    }
    void cvk.searchUser(
      query,
      SearchType.General,
      0,
      (_keyword, users) => take(users),
      () => take([]),
    )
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
    const sound = soundOf(query).full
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
    const results = await cvk.searchConversation(query, types, lines)
    return results.map((found) =>
      Object.assign(found, {
        _conversationInfo: _patchConversationInfo(cvk.getConversationInfo(found.conversation)),
      }),
    )
  },

  /** Newest first */
  async searchMessage(conversation: Conversation, keyword: string) {
    const messages = await cvk.searchMessage(conversation, keyword)
    return messages.reverse().map((message) => _patchMessage(message))
  },
}
