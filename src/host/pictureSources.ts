import { Config } from '@/base/config'

/** The app's own server, by each name that leads to this machine, and all that the settings name. */
const servers = () => [
  ...['localhost', '127.0.0.1'].map((name) =>
    location.origin.replace(/\blocalhost\b|\b127\.0\.0\.1\b/, name),
  ),
  ...(JSON.stringify({ ...Config }).match(/https?:\/\/[\w.:-]+/g) ?? []),
]

/** Whether a picture's address leads to a server of the app's, or to none. */
export function isKnownSource(address: string) {
  if (!URL.canParse(address, location.href)) return false
  const { protocol, origin } = new URL(address, location.href)
  return !/^https?:$/.test(protocol) || servers().includes(origin)
}

/** Any other server would learn from a message who reads it, when and where. */
export function showOnlyKnownSources() {
  const sources = ["'self' data: blob:", ...new Set(servers())].join(' ')
  const content = `img-src ${sources}; media-src ${sources}`
  document.head.append(
    Object.assign(document.createElement('meta'), { httpEquiv: 'content-security-policy', content }),
  )
}
