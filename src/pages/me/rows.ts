import type { IconName } from '@/components/iconNames'
import { cvk } from '@/cvk'
import { pageUrl } from '@/host'

type Row = [label: string, icon: IconName, page: string | (() => string)]

/** What the me page leads to, in its groups and their order. */
export const rows: Row[][] = [
  [
    ['名片', 'id', '/pages/card/MyCard'],
    [
      '评价',
      'star',
      () => pageUrl('/pages/user/Comment', { userId: cvk.getUserId(), isComment: false, isMyFriend: true }),
    ],
    ['我的吧', 'messages', '/pages/bar/MyBarHome'],
    ['我的活动', 'calendar-event', '/pages/activity/ActivityManagePage'],
    ['动态', 'photo', () => pageUrl('/pages/moments/SelfMoments', { userId: cvk.getUserId() })],
  ],
  [
    ['钱包', 'wallet', '/pages/wallet/WalletHome'],
    ['发现', 'compass', '/pages/discovery/DiscoveryPage'],
  ],
  [
    ['设置', 'settings', '/pages/settings/Settings'],
    ['意见反馈', 'message-report', '/pages/me/Feedback'],
  ],
]
