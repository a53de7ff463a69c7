import { Config } from '@/base/config'
import { logAt } from '@/base/log'
import { confirm, toast } from '@/host'
import { share, type ShareScene } from '@/host/share'

interface ShareOptions {
  scene?: ShareScene
  href?: string
  title?: string
  summary?: string
  imageUrl?: string
}

const reasons = [
  ['unsupported', '不支持的分享类型'],
  ['not installed', '微信未安装'],
  ['not available', '微信分享不可用'],
] as const

/** True when it is shared, false when the user thought better of it; fails when WeChat can't be reached. */
export async function shareToWeChat(options: ShareOptions): Promise<boolean> {
  try {
    await share({
      provider: 'weixin',
      scene: options.scene ?? 'WXSceneSession',
      href: options.href || Config.SHARE_URL,
      title: options.title || '邀请你加入',
      summary: options.summary || '快来和我一起玩吧',
      imageUrl: options.imageUrl || '/static/logo.png',
    })
  } catch (error) {
    const message = String((error as Error)?.message ?? '')
    if (message.includes('cancel')) return false
    logAt('error', __AT__, '微信分享失败:', message)
    toast(reasons.find(([sign]) => message.includes(sign))?.[1] ?? '分享失败')
    throw error
  }
  toast('分享成功', { icon: 'success' })
  return true
}

/** Shares a page to a WeChat chat; what can't be shared is shown, so that the user can pass it on. */
export async function sharePage(path = '', title = '', description = '', imageUrl = '') {
  const content = {
    href: path || Config.SHARE_URL,
    title: title || '精彩内容',
    summary: description || '快来查看这个精彩内容吧！',
    imageUrl: imageUrl || '/static/image/icon/default.png',
  }
  try {
    await share({ provider: 'weixin', scene: 'WXSceneSession', ...content })
    toast('分享成功', { icon: 'success' })
  } catch (error) {
    if (String(error).includes('cancel')) return
    logAt('error', __AT__, '分享失败:', error)
    void confirm({
      title: '分享内容',
      content: `标题：${content.title}\n描述：${content.summary}\n路径：${content.href}`,
      showCancel: false,
    })
  }
}
