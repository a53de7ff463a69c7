import type { Im } from './core'
import { askInBatches } from './askInBatches'

const SENT = 0
const RECEIVED = 1

export function people(im: Im) {
  const { copy } = im
  const askForUser = askInBatches(im, 'getUserInfos')
  const askForChannel = askInBatches(im, 'getChannelInfos')

  /** The name that this user gave somebody, who needn't be a friend. */
  const aliasOf = (id: string) => copy.friends.get(id)?.alias ?? ''

  /** The record as this user sees it: with the alias given to a friend and the name borne in a group. */
  function userInfo(id: string, groupId = '') {
    const row = copy.users.get(id)
    const groupAlias = copy.members.get(groupId)?.get(id)?.alias ?? ''
    return row && { ...row, groupAlias, friendAlias: aliasOf(id) }
  }

  const userInfos = (ids: string[], groupId?: string) =>
    ids.map((id) => userInfo(id, groupId)).filter(Boolean)
  const friendIds = () => [...copy.friends.values()].filter((row) => !row.gone).map((row) => row.uid)
  const requests = (direction: number) =>
    [...copy.requests.values()].filter((row) => row.direction === direction)

  im.on('users', (rows) => im.raise('onUserInfoUpdate', userInfos(rows.map((row) => row.uid))))
  im.on('friends', (rows) => {
    im.raise('onFriendListUpdate', friendIds())
    im.raise('onUserInfoUpdate', userInfos(rows.map((row) => row.uid)))
  })
  im.on('blocks', (rows) => im.raise('onUserInfoUpdate', userInfos(rows.map((row) => row.uid))))
  im.on('requests', (rows) => {
    im.raise(
      'onFriendRequestUpdate',
      rows.filter((row) => row.direction === RECEIVED),
    )
  })
  im.on('online', (rows) => im.raise('onUserOnlineEvent', rows))
  im.on('channels', (rows) => {
    im.raise(
      'onChannelInfoUpdate',
      rows.map((row) => row.channelId),
    )
  })

  return {
    getUserInfo(id: string, refresh: boolean, groupId: string) {
      if (refresh || !copy.users.has(id)) askForUser(id, refresh)
      return userInfo(id, groupId)
    },
    getUserInfos(ids: string[], groupId: string) {
      for (const id of ids) if (!copy.users.has(id)) askForUser(id)
      return userInfos(ids, groupId)
    },
    async getUserInfoEx(id: string, refresh: boolean) {
      if (refresh || !copy.users.has(id)) await im.ask('getUserInfos', [id])
      return userInfo(id)
    },
    searchUser: async (keyword: string, searchType: number, page: number) =>
      userInfos(await im.ask('searchUser', keyword, searchType, page)),

    getMyFriendList: friendIds,
    isMyFriend: (id: string) => copy.friends.get(id)?.gone === false,
    getFriendAlias: aliasOf,
    isBlackListed: (id: string) => copy.blocks.get(id)?.blocked === true,
    getIncommingFriendRequest: () => requests(RECEIVED),
    getOutgoingFriendRequest: () => requests(SENT),
    getUnreadFriendRequestStatus: () => requests(RECEIVED).filter((row) => !row.readStatus).length,
    clearUnreadFriendRequestStatus() {
      for (const row of requests(RECEIVED)) row.readStatus = 1
      im.write('clearUnreadFriendRequestStatus')
    },

    getChannelInfo(id: string, refresh: boolean) {
      if (refresh || !copy.channels.has(id)) askForChannel(id, refresh)
      return copy.channels.get(id)
    },
    getListenedChannels: () =>
      [...copy.channels.values()].filter((row) => row.listened).map((row) => row.channelId),
  }
}
