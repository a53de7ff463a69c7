/*
 * Turns notifications of the IM module into events for the app. `onNotification` picks a handler
 * by name, and the handler parses the JSON text it is given, builds model objects and raises the
 * event. News of messages one sends or that change goes through `raiseOwn`, the rest through
 * `raise`. An entry that can't be read as a message is left out, and an exception ends only the
 * notification it arose in.
 */
import { logAt } from '@/base/log'
import { toLong } from '../long'
import { MarkUnreadMessageContent } from '../messages'
import { ConnectionStatusConnected } from '../model/ConnectionStatus'
import { EventType } from '../model/EventType'
import { GroupInfo } from '../model/GroupInfo'
import { GroupMember } from '../model/GroupMember'
import { ReadEntry } from '../model/ReadEntry'
import { record } from '../model/record'
import { UserInfo } from '../model/UserInfo'
import { UserOnlineState } from '../model/UserOnlineState'
import { bridge, native, raise, raiseOwn } from './bridge'
import { channelOperations } from './channels'
import { onConnectionChanged, preloadUsers } from './connection'
import { message, messages } from './received'

/** What the module reports, by name. What isn't here concerns nobody. */
const handlers: Record<string, (...values: any[]) => void> = {
  onConnectionStatusChange: onConnectionChanged,
  onConnectToServer: (server) => raise(EventType.ConnectToServer, server),

  onReceiveMessage(list, hasMore) {
    // `raise` holds back events without a connection, but the native call below would still be
    // made, so the whole list is turned away here.
    if (bridge.connectionStatus !== ConnectionStatusConnected) return
    for (const received of messages(JSON.parse(list))) {
      const content = received.messageContent
      if (content instanceof MarkUnreadMessageContent && received.from === bridge.userId) {
        // Must come before `raise`, so that a listener that looks at the conversation finds it
        // unread already.
        native('setLastReceivedMessageUnRead', [received.conversation, content.messageUid, content.timestamp])
      }
      raise(EventType.ReceiveMessage, received, hasMore)
    }
  },
  onSendPrepare: (sent) => raiseMessage(EventType.SendMessage, sent),
  onSendSuccess: (sent) => raiseMessage(EventType.MessageStatusUpdate, sent),
  // Success, failure, upload and change share one event; only a failure brings a code along.
  onSendFail: (sent, code) => raiseMessage(EventType.MessageStatusUpdate, sent, code),
  onMediaUpload: (sent) => raiseMessage(EventType.MessageStatusUpdate, sent),
  onMessageUpdate: (changed) => raiseMessage(EventType.MessageStatusUpdate, changed),
  onRecallMessage: (operatorId, uid) => raise(EventType.RecallMessage, operatorId, toLong(uid)),
  onDeleteMessage: (uid) => raise(EventType.MessageDeleted, toLong(uid)),
  // [{ key: 'lin', value: 8 }] becomes a Map whose get('lin') is 8. If a key occurs twice, the
  // last value stays.
  onMessageDelivered: (list) =>
    raise(EventType.MessageReceived, new Map(JSON.parse(list).map(({ key, value }: any) => [key, value]))),
  onMessageRead: (list) => raise(EventType.MessageRead, JSON.parse(list).map(ReadEntry.from)),

  onUserInfoUpdate: (list) => raise(EventType.UserInfosUpdate, records(UserInfo, list)),
  onGroupInfoUpdate: (list) => raise(EventType.GroupInfosUpdate, records(GroupInfo, list)),
  onGroupMembersUpdate(groupId, list) {
    const members = records(GroupMember, list)
    // Comes before the event, so that the members' user records have been asked for by the time a
    // listener wants them.
    preloadUsers(members.map(({ memberId }) => memberId))
    raise(EventType.GroupMembersUpdate, groupId, members)
  },
  onChannelInfoUpdate: (ids) =>
    raise(
      EventType.ChannelInfosUpdate,
      JSON.parse(ids).map((id: string) => channelOperations.getChannelInfo(id, false)),
    ),
  onFriendListUpdate: (ids) => raise(EventType.FriendListUpdate, JSON.parse(ids)),
  // JSON.parse would throw on undefined, so a call without a list gets the text of an empty one.
  onFriendRequestUpdate: (list = '[]') => raise(EventType.FriendRequestUpdate, JSON.parse(list)),
  onSettingUpdate: () => raise(EventType.SettingUpdate),
  onConferenceEvent: (event) => raise(EventType.ConferenceEvent, event),
  onUserOnlineEvent: (list) => raise(EventType.UserOnlineEvent, JSON.parse(list).map(UserOnlineState.from)),
}

export function onNotification({ args: [name, ...values] }: { args: any[] }) {
  try {
    // A name without a handler is passed over silently, without a log entry.
    handlers[name]?.(...values)
  } catch (error) {
    logAt('error', __AT__, '通知处理失败:', name, error)
  }
}

function raiseMessage(
  event: typeof EventType.SendMessage | typeof EventType.MessageStatusUpdate,
  text: string,
  code?: number,
) {
  // Text that is no JSON throws on to `onNotification`; JSON that is no readable message gives
  // null here, already logged, and raises nothing.
  const changed = message(JSON.parse(text))
  if (changed) raiseOwn(event, changed, code)
}

/**
 * Fields that the module leaves out keep the defaults of `Kind`, such as the empty portrait of a
 * user.
 */
function records<T extends object>(Kind: new () => T, list: string): T[] {
  return JSON.parse(list).map((given: object) => record(Kind, given))
}
