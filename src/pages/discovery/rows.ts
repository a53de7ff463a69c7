import { openChat } from '@/app/openChat'
import { go2ScanQrCode } from '@/app/scanQrCode'
import { Config } from '@/base/config'
import type { IconName } from '@/components/iconNames'
import { momentNotices } from '@/store/momentNotices'

type Row = [
  name: string,
  icon: IconName,
  /** the address of a page, or what a tap does */
  leadsTo: string | (() => unknown),
  /** how much is new there */
  news?: () => number,
]

/** An outside service, if the app knows its address. */
const service = (name: string, icon: IconName, key: string, page: string): Row[] =>
  Config.SERVICE_URLS[key] ? [[name, icon, `/pages/discovery/${page}`]] : []

const meetings: Row = ['会议', 'video', '/pages/voip/conference/ConferencePortalPage']

/** What the hub leads to, in its groups and their order. */
export const rows: Row[][] = [
  [
    ['发现', 'aperture', '/pages/moments/Moments', () => momentNotices.list.length],
    ['视界', 'photo', '/pages/sight/SightPage'],
  ],
  [
    ['扫一扫', 'scan', go2ScanQrCode],
    ['附近的人', 'map-pin', '/pages/nearby/NearbyPerple'],
    ['附近的群', 'users-group', '/pages/nearby/NearbyGroup'],
  ],
  [
    ...(Config.ENABLE_VOIP ? [meetings] : []),
    ['活动', 'calendar-event', '/pages/activity/ActivityListPage'],
    ['资讯', 'news', '/pages/news/NewsPage'],
    ['频道列表', 'broadcast', '/pages/contact/ChannelListPage'],
    ['聊天室列表', 'messages', '/pages/discovery/ChatroomListPage'],
  ],
  [
    ['新年AI', 'sparkles', '/pages/discovery/AIToolPage'],
    ...service('视频', 'movie', 'video', 'VideoPage'),
    ...service('游戏', 'device-gamepad-2', 'game', 'GamePage'),
    ['智能机器人', 'robot', () => openChat(Config.ASSIST_BOT_ID)],
  ],
  [['邀请分佣', 'coin-yuan', '/pages/commission/CommissionPage']],
]
