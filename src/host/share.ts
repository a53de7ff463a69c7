import { copyText } from './clipboard'
import { confirm } from './dialogs'

export type ShareScene = 'WXSceneSession' | 'WXSceneTimeline'

export interface Shared {
  provider: 'weixin' | 'qq' | 'sinaweibo'
  scene?: ShareScene
  href: string
  title: string
  summary: string
  imageUrl: string
}

const apps = { weixin: '微信好友', qq: 'QQ', sinaweibo: '微博' }

/** There is no such app here: the phone shows what it would get and, when the user sends it, copies the link. */
export async function share({ provider, scene, href, title, summary }: Shared): Promise<void> {
  const target = scene === 'WXSceneTimeline' ? '微信朋友圈' : apps[provider]
  const yes = await confirm({
    title: `分享到${target}`,
    content: `${title}\n${summary}\n\n模拟手机上没有这个应用，发送后链接会复制到剪贴板。`,
    confirmText: '发送',
  })
  if (!yes) throw new Error('share:fail cancel')
  // a page of the app or an address of the web
  await copyText(new URL(href.startsWith('/') ? `/#${href}` : href, location.href).href)
}

/** Sends a text as it is. */
export async function shareText(text: string): Promise<void> {
  const yes = await confirm({
    title: `分享到${apps.weixin}`,
    content: `${text}\n\n模拟手机上没有这个应用，发送后文字会复制到剪贴板。`,
    confirmText: '发送',
  })
  if (!yes) throw new Error('share:fail cancel')
  await copyText(text)
}
