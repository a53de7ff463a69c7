import { Config } from '@/base/config'

/** The app's own server, by each name that leads to this machine, and all that the settings name. */
function servers() {
  const settings = JSON.stringify({ ...Config })
  const names = settings.match(/(?<=")([\w-]+\.)+[a-z]{2,}(?=")/g) ?? []
  return [
    ...['localhost', '127.0.0.1'].map((name) =>
      location.origin.replace(/\blocalhost\b|\b127\.0\.0\.1\b/, name),
    ),
    ...(settings.match(/https?:\/\/[\w.:-]+/g) ?? []),
    ...names.map(atAnyPort),
  ]
}
const atAnyPort = (name: string) => `https://${name}:*`

/** Whether a picture's address leads to a server of the app's, or to none. */
export function isKnownSource(address: string) {
  if (!URL.canParse(address, location.href)) return false
  const { protocol, origin, hostname } = new URL(address, location.href)
  if (!/^https?:$/.test(protocol)) return true
  return servers().some((server) => server === origin || server === atAnyPort(hostname))
}

/** Any other server would learn from a message who reads it, when and where. */
export function showOnlyKnownSources() {
  const sources = ["'self' data: blob:", ...new Set(servers())].join(' ')
  const content = `img-src ${sources}; media-src ${sources}`
  document.head.append(
    Object.assign(document.createElement('meta'), { httpEquiv: 'content-security-policy', content }),
  )
}
