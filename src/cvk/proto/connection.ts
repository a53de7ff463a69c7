/*
 * Signs the user in and out and decides when the app hears that it is connected. connect notes the
 * user and whether the last connection is over a week old; the module's status changes then arrive
 * in onConnectionChanged. These are published at once, except for the first Connected after such
 * an absence, which waits while the module fetches people, groups and channels. One timer holds
 * that wait, and a new status, a sign-out or another user cancels it.
 */
import { Config } from '@/base/config'
import { logAt } from '@/base/log'
import {
  ConnectionStatusConnected,
  ConnectionStatusRejected,
  ConnectionStatusSecretKeyMismatch,
} from '../model/ConnectionStatus'
import { ConversationType } from '../model/ConversationType'
import { EventType } from '../model/EventType'
import { channelOperations } from './channels'
import { bridge, native, raise } from './bridge'
import { conversationOperations } from './conversations'
import { groupOperations } from './groups'
import { userOperations } from './users'

const week = 7 * 24 * 3600
const usersAtOnce = 2000

/** A Connected that waits for the preload. */
let waiting: ReturnType<typeof setTimeout> | undefined

export const connectionOperations = {
  /** Answers with the time of the last connection, in seconds. How it goes on comes as events. */
  connect(userId: string, token: string): number {
    // for the user who is connected already nothing begins anew
    if (userId !== bridge.userId) clearTimeout(waiting)
    // Set before the module is asked, so that whatever it reports during the call already finds
    // the user.
    bridge.userId = userId
    const last: number = native('connect', [Config.IM_SERVER_HOST, userId, token])
    logAt('log', __AT__, 'connect', userId, Config.IM_SERVER_HOST)
    // The module counts in seconds, Date.now() in milliseconds. A last time of 0 is always more
    // than a week ago and so asks for the preload.
    if (Date.now() / 1000 - last > week) bridge.needPreloadDefaultData = true
    return last
  },
  /** Ends a second later, when the server has heard of it. */
  async disconnect(disablePush = false, clearSession = false) {
    // Without this a Connected that still waits would be published after the user has left.
    clearTimeout(waiting)
    bridge.userId = ''
    native('disconnect', [disablePush, clearSession])
    await new Promise((resolve) => setTimeout(resolve, 1000))
  },
  getConnectionStatus: (): number => native('getConnectionStatus'),
  isLogin: () => bridge.isLogined,
}

export function onConnectionChanged(value: number | string) {
  const status = Number(value)
  logAt('log', __AT__, 'connection status changed', status)
  // Only the newest status counts: an old Connected must not come out after a later Unconnected.
  clearTimeout(waiting)
  if (status === ConnectionStatusConnected) bridge.isLogined = true

  if (status === ConnectionStatusConnected && bridge.needPreloadDefaultData) {
    // Taken back before the wait, so that a Connected after a short drop doesn't fetch everything
    // again.
    bridge.needPreloadDefaultData = false
    // The fetching starts now, as its result is the delay. Until the timer fires,
    // bridge.connectionStatus keeps its old value and raise goes on dropping ordinary events.
    waiting = setTimeout(() => publish(status), preloadDefaultData())
  } else {
    publish(status)
  }

  // Comes after publish, so that listeners hear the reason before the sign-out. Before there has
  // been a connection, such a status is only told.
  if (bridge.isLogined && [ConnectionStatusSecretKeyMismatch, ConnectionStatusRejected].includes(status)) {
    void connectionOperations.disconnect()
  }
}

function publish(status: number) {
  // Set first, so that a listener that reads the status, or causes further events, already meets
  // the new one.
  bridge.connectionStatus = status
  raise(EventType.ConnectionStatusChanged, status)
}

/** Has the module fetch whom and what the lists will show; gives the milliseconds that it may take. */
function preloadDefaultData() {
  // A set, because the same person may be a friend, a chat partner and the sender of a last
  // message, and should be fetched and counted once.
  const userIds = new Set<string>()
  const groupIds: string[] = []
  const channelIds: string[] = []

  for (const { target } of userOperations.getIncommingFriendRequest()) userIds.add(target)
  for (const { target } of userOperations.getOutgoingFriendRequest()) userIds.add(target)
  for (const id of userOperations.getMyFriendList()) userIds.add(id)
  const { Single, Group, Channel } = ConversationType
  for (const info of conversationOperations.getConversationList([Single, Group, Channel], [0, 1, 2])) {
    const { type, target } = info.conversation
    if (type === Single) userIds.add(target)
    if (type === Group) groupIds.push(target)
    if (type === Channel) channelIds.push(target)
    if (info.lastMessage?.from) userIds.add(info.lastMessage.from)
  }

  preloadUsers([...userIds])
  groupOperations.getGroupInfos(groupIds)
  for (const id of groupIds) groupOperations.getGroupMembers(id)
  for (const id of channelIds) channelOperations.getChannelInfo(id)
  // 3000 people and 25 groups give 4 * 2 + 2 * 3 = 14 seconds, so 14000. Below 1000 people and 5
  // groups both parts round to 0.
  return 1000 * (4 * Math.round(userIds.size / usersAtOnce) + 2 * Math.round(groupIds.length / 10))
}

export function preloadUsers(userIds: string[]) {
  // 4500 ids go out as 2000, 2000 and 500; an empty list asks for nothing.
  for (let i = 0; i < userIds.length; i += usersAtOnce) {
    userOperations.getUserInfos(userIds.slice(i, i + usersAtOnce))
  }
}
