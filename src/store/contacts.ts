import { shallowReactive } from 'vue'
import { Config } from '@/base/config'
import { type ChannelInfo, cvk, type FriendRequest, NullChannelInfo, type UserInfo } from '@/cvk'
import { getUserInfos, userById } from './people'
import type { ListedFriendRequest } from './records'
import { contactState as state } from './state'

const MOST_REQUESTS = 20
const WAITING = 0

export function _loadFriendList() {
  state.friendList = getUserInfos([...new Set([...cvk.getMyFriendList(), Config.FILE_HELPER_ID])])
}

export function _loadFavContactList() {
  state.favContactList = getUserInfos(cvk.getFavUsers()).map((user) =>
    Object.assign(user, { _category: '☆ 星标朋友' }),
  )
}

export function _loadFavGroupList() {
  state.favGroupList = cvk.getFavGroupList()
}

export function _loadChannelList() {
  state.channelList = cvk
    .getListenedChannels()
    .map((id): ChannelInfo => cvk.getChannelInfo(id))
    .filter((channel) => !(channel instanceof NullChannelInfo))
}

export function _loadSelfUserInfo() {
  state.selfUserInfo = userById(cvk.getUserId())
}

/** The newest first. Answered ones have only the places that waiting ones leave: whoever answers one sees the next. */
export function _loadFriendRequest() {
  const newest = (a: FriendRequest, b: FriendRequest) => b.timestamp - a.timestamp
  const isAnswered = ({ status }: FriendRequest) => Number(status !== WAITING)
  state.friendRequestList = cvk
    .getIncommingFriendRequest()
    .sort((a, b) => isAnswered(a) - isAnswered(b) || newest(a, b))
    .slice(0, MOST_REQUESTS)
    .sort(newest)
    .map((request): ListedFriendRequest => Object.assign(request, { _target: userById(request.target) }))
  state.unreadFriendRequestCount = cvk.getUnreadFriendRequestCount()
}

export const contactLists = [
  _loadFriendRequest,
  _loadFriendList,
  _loadFavContactList,
  _loadFavGroupList,
  _loadChannelList,
]

/** What the contact pages are about: one person, request or department at a time. */
function select(
  selected: Partial<Pick<typeof state, 'currentFriend' | 'currentFriendRequest' | 'currentOrganization'>>,
) {
  Object.assign(
    state,
    { currentFriend: null, currentFriendRequest: null, currentOrganization: null },
    selected,
  )
}

export const contactSelection = {
  /** The record's fields are reactive: pages change its alias, motto and cover. */
  setCurrentFriend: (user: UserInfo) => select({ currentFriend: shallowReactive(user) }),
  setCurrentFriendRequest: (request: ListedFriendRequest) => select({ currentFriendRequest: request }),
  setCurrentOrganization: (node: { id: string; name: string }) => select({ currentOrganization: node }),
  toggleFriendList: () => void (state.expandFriendList = !state.expandFriendList),
}
