import { Config } from '@/base/config'
import { openPage, pageUrl, useOnTop } from '@/host'
import { scanCode } from '@/host/scan'
import { askPermission } from '@/services/askPermission'

declare global {
  interface PageQueries {
    '/pages/bar/BarHome': { id: string }
    '/pages/article/ArticleDetail': { id: string }
    '/pages/group/GroupDetailPage': { groupId: string }
    '/pages/contact/UserDetailPage': { userId: string }
    '/pages/misc/WebPage': { url: string }
    '/pages/misc/StringPage': { content: string }
  }
}

interface Ways {
  /** a code of a bar opens as the web page that it names */
  barsOnTheWeb?: boolean
}

/** Scans a code and opens what it leads to. */
export async function go2ScanQrCode(ways?: Ways) {
  const isHere = useOnTop()
  const allowed = await askPermission(
    'CAMERA',
    '相机、相册权限使用说明',
    '用于扫描二维码、条形码等，以便快速访问相关内容或服务。我们不会将相机用于其他用途。',
    '相机权限未获得，此权限用于扫码功能，请前往设置中打开',
  )
  const text = allowed && (await scanCode())
  if (text && isHere()) void openPage(pageOfCode(text, ways))
}

const BAR = '/pages/bar/BarHome'
const TOPIC = '/pages/bar/BarDetail'
const ARTICLE = '/pages/article/ArticleDetail'
const CARD = '/pages/card/CardDetails'
const ACTIVITY = '/pages/activity/ActivityDetailPage'

/** Links to a bar, a topic, an article, a card, an activity, a group or a user, in this order; any other link opens in a web page, other texts are shown. */
export function pageOfCode(text: string, { barsOnTheWeb = false }: Ways = {}) {
  const after = (mark: string) => text.slice(text.indexOf(mark) + mark.length).split('&')[0]
  if (/^https?:\/\//.test(text)) {
    if (barsOnTheWeb && /bar\.html\?bar/i.test(text)) return pageUrl('/pages/misc/WebPage', { url: text })
    if (text.includes('bar.html?BarID=')) return pageUrl(BAR, { id: after('BarID=') })
    if (text.includes('bar.html?barId=')) return pageUrl(BAR, { id: after('barId=') })
    if (text.includes('topic.html?topicId=')) return pageUrl(TOPIC, { topicId: after('topicId=') })
    if (text.includes('article.html?articleId=')) return pageUrl(ARTICLE, { id: after('articleId=') })
    if (text.includes('/card.html?cardId=')) return pageUrl(CARD, { id: after('cardId=') })
    if (text.includes('/activity.html?activityId='))
      return pageUrl(ACTIVITY, { id: Number(after('activityId=')) })
    if (text.includes('?GroupID='))
      return pageUrl('/pages/group/GroupDetailPage', { groupId: after('GroupID=') })
    if (text.includes('?UserID=')) return pageUrl(USER, { userId: after('UserID=') })
    return pageUrl('/pages/misc/WebPage', { url: text })
  }
  if (text.startsWith(USER_CODE)) return pageUrl(USER, { userId: text.slice(USER_CODE.length) })
  return pageUrl('/pages/misc/StringPage', { content: text })
}

/** What a user's own code says; opened in a browser, it leads to the app. */
export const userLink = (userId: string) => `http://${Config.ADMIN_WEB_HOST}/?UserID=${userId}`

/** What a group's code says. */
export const groupLink = (groupId: string) => `http://${Config.ADMIN_WEB_HOST}/?GroupID=${groupId}`

const USER = '/pages/contact/UserDetailPage'
const USER_CODE = 'VEYRAID:'
