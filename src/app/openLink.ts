import { Config } from '@/base/config'
import { openPage, pageUrl, toast, webAddress } from '@/host'
import { pageOfCode } from './scanQrCode'

/**
 * Opens what a link of a message leads to: a page of the app, or a web page. Anybody can write such a link, so
 * nothing else is opened.
 */
export function openLink(link: string) {
  const url = webAddress(link.startsWith('/') ? Config.APP_SERVER + link : link)?.href
  if (!url) return toast('这个链接打不开')
  const page = pageOfCode(url)
  void openPage(page.startsWith('/pages/misc/') ? pageUrl('/pages/misc/WebViewPage', { url }) : page)
}
