import type { Core } from './core'
import { askInBatches } from './askInBatches'
import { OUTDATED } from './copy'

const SENT = 0
const RECEIVED = 1

export function people(core: Core) {
  const { copy } = core
  const askForUser = askInBatches(core, 'getUserInfos')
  const askForChannel = askInBatches(core, 'getChannelInfos')

  /** The name that this user gave somebody, who needn't be a friend. */
  const aliasOf = (id: string) => copy.friends.get(id)?.alias ?? ''

  const isKnown = (id: string) => (copy.users.get(id)?.v ?? OUTDATED) > OUTDATED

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

  core.on('users', (rows) => core.raise('onUserInfoUpdate', userInfos(rows.map((row) => row.uid))))
  core.on('friends', (rows) => {
    core.raise('onFriendListUpdate', friendIds())
    core.raise('onUserInfoUpdate', userInfos(rows.map((row) => row.uid)))
  })
  core.on('blocks', (rows) => core.raise('onUserInfoUpdate', userInfos(rows.map((row) => row.uid))))
  core.on('requests', (rows) => {
    core.raise(
      'onFriendRequestUpdate',
      rows.filter((row) => row.direction === RECEIVED),
    )
  })
  core.on('online', (rows) => core.raise('onUserOnlineEvent', rows))
  core.on('channels', (rows) => {
    core.raise(
      'onChannelInfoUpdate',
      rows.map((row) => row.channelId),
    )
  })

  return {
    getUserInfo(id: string, refresh: boolean, groupId: string) {
      if (refresh || !isKnown(id)) askForUser(id, refresh)
      return userInfo(id, groupId)
    },
    getUserInfos(ids: string[], groupId: string) {
      for (const id of ids) if (!isKnown(id)) askForUser(id)
      return userInfos(ids, groupId)
    },
    async getUserInfoEx(id: string, refresh: boolean) {
      if (refresh || !isKnown(id)) await core.ask('getUserInfos', [id])
      return userInfo(id)
    },
    searchUser: async (keyword: string, searchType: number, page: number) =>
      userInfos(await core.ask('searchUser', keyword, searchType, page)),

    getMyFriendList: friendIds,
    isMyFriend: (id: string) => copy.friends.get(id)?.gone === false,
    getFriendAlias: aliasOf,
    isBlackListed: (id: string) => copy.blocks.get(id)?.blocked === true,
    getIncommingFriendRequest: () => requests(RECEIVED),
    getOutgoingFriendRequest: () => requests(SENT),
    getUnreadFriendRequestStatus: () => requests(RECEIVED).filter((row) => !row.readStatus).length,
    clearUnreadFriendRequestStatus() {
      for (const [id, row] of copy.requests)
        if (row.direction === RECEIVED) copy.requests.set(id, { ...row, readStatus: 1 })
      core.raise('onFriendRequestUpdate', requests(RECEIVED))
      // Without a line this waits, and requests may come meanwhile that nobody has seen.
      core.write('clearUnreadFriendRequestStatus', core.newest ?? 0)
    },

    getChannelInfo(id: string, refresh: boolean) {
      if (refresh || !copy.channels.has(id)) askForChannel(id, refresh)
      return copy.channels.get(id)
    },
    getListenedChannels: () =>
      [...copy.channels.values()].filter((row) => row.listened).map((row) => row.channelId),
  }
}
