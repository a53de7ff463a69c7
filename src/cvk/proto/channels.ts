/*
 * Asks the IM module about channels and chatrooms and turns its answers into model records. Reads
 * of what the module knows answer at once through now, while joining, leaving and listening go
 * through later and report to the callbacks given after their own arguments.
 */
import { ChannelInfo, NullChannelInfo } from '../model/ChannelInfo'
import { ChatroomInfo } from '../model/ChatroomInfo'
import { record } from '../model/record'
import { later, now } from './ask'

export const channelOperations = {
  /** An unknown id gives a placeholder. */
  getChannelInfo: now<(channelId: string, refresh?: boolean) => ChannelInfo>('getChannelInfo', (given, id) =>
    given ? record(ChannelInfo, given) : new NullChannelInfo(id),
  ),
  getListenedChannels: now<() => string[]>('getListenedChannels', (list = []) => list),
  listenChannel: later<(channelId: string, listen: boolean) => void>('listenChannel'),

  joinChatroom: later<(chatroomId: string) => void>('joinChatroom'),
  quitChatroom: later<(chatroomId: string) => void>('quitChatroom'),
  getChatroomInfo: later<(chatroomId: string, updateTime: number) => ChatroomInfo>(
    'getChatroomInfo',
    (given) => record(ChatroomInfo, given),
  ),
}
