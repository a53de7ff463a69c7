import { Config } from '@/base/config'
import { openPage, pageUrl, webAddress } from '@/host'

/** Only what the operators have named may learn who the user is. */
export const isWebApp = (origin: string) => Config.WORKSPACE_ORIGINS.includes(origin)

/** Opens a web page inside the app; a web app gets the bridge. */
export function openWebPage(url: string) {
  const page = isWebApp(webAddress(url)?.origin ?? '')
    ? '/pages/workspace/WorkspaceWebViewPage'
    : '/pages/misc/WebViewPage'
  return openPage(pageUrl(page, { url }))
}
