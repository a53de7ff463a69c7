export type Query = Record<string, string>

declare global {
  /**
   * What pages are told in their address. Each page that takes something says so itself, in a script of its own:
   * `declare global { interface PageQueries { '/pages/bar/BarHome': { id: string } } }`
   */
  interface PageQueries {}
}

/** The address of a page. Values are encoded here and decoded by the shell, once each. */
export function pageUrl<Path extends keyof PageQueries>(path: Path, query: PageQueries[Path]) {
  const pairs = Object.entries<unknown>(query)
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
  return pairs.length ? `${path}?${pairs.join('&')}` : path
}

/** Route and query of an address; one that doesn't begin with "/" starts from the folder of `from`. */
export function readUrl(url: string, from = ''): { route: string; query: Query } {
  const cut = url.indexOf('?')
  const path = cut < 0 ? url : url.slice(0, cut)
  const query: Query = {}
  for (const pair of cut < 0 ? [] : url.slice(cut + 1).split('&')) {
    if (!pair) continue
    const equals = pair.indexOf('=')
    const key = equals < 0 ? pair : pair.slice(0, equals)
    query[decode(key)] = equals < 0 ? '' : decode(pair.slice(equals + 1))
  }
  return { route: path.startsWith('/') ? path.slice(1) : resolve(path, from), query }
}

function resolve(path: string, from: string) {
  const parts = from.split('/').slice(0, -1)
  for (const part of path.split('/')) {
    if (part === '..') parts.pop()
    else if (part !== '.') parts.push(part)
  }
  return parts.join('/')
}

/** A text that isn't encoded, such as "100%", stays as it is. */
function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** A web page's address; undefined for anything that isn't one. */
export function webAddress(text: string): URL | undefined {
  return /^https?:\/\//i.test(text) && URL.canParse(text) ? new URL(text) : undefined
}
