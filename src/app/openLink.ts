import { Config } from '@/base/config'
import { openPage, toast, webAddress } from '@/host'
import { openWebPage } from './openWebPage'
import { pageOfCode } from './scanQrCode'

/**
 * Opens what a link of a message leads to: a page of the app, or a web page. Anybody can write such a link, so
 * nothing else is opened.
 */
export function openLink(link: string) {
  const url = webAddress(link.startsWith('/') ? originOf(link) + link : link)?.href
  if (!url) return toast('这个链接打不开')
  const page = pageOfCode(url)
  void (page.startsWith('/pages/misc/') ? openWebPage(url) : openPage(page))
}

/** A path alone is one of the app server's, or of the workspace's own web apps. */
const originOf = (path: string) =>
  path.startsWith('/workspace/') ? (webAddress(Config.WORKSPACE_URL)?.origin ?? '') : Config.APP_SERVER
