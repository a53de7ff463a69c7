/** What the app says of an outside service when its page doesn't: by the pages that show them. */
export const services: Record<string, [service: string, title: string, desc: string]> = {
  ShopPage: ['shop', '精彩商城', '快来查看这个精彩商城吧！'],
  AIPage: ['ai', '精彩AI', '快来体验这个精彩AI吧！'],
  VideoPage: ['video', '精彩视频', '快来观看这个精彩视频吧！'],
  GamePage: ['game', '精彩游戏', '快来体验这个精彩游戏吧！'],
  CommunityPage: ['community', '精彩社区', '快来加入这个精彩社区吧！'],
  ActivityPage: ['activity', '精彩活动', '快来参加这个精彩活动吧！'],
  NewsPage: ['news', '精彩资讯', '快来查看这个精彩资讯吧！'],
}

export function serviceOf(route: string) {
  const [service, title, desc] = services[route.split('/').at(-1)!]!
  return { service, title, desc }
}
