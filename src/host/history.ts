/**
 * The browser's history holds one entry for each page of the stack, so that its back button works like a phone's,
 * and one below them: going back from the lowest page arrives there, where the app can still answer.
 * Its moves take effect later than they are asked for; `settle` goes on until it stands where the stack does.
 */
let depth = 0
/** entries in front of where the browser stands */
let ahead = 0
let moving: ReturnType<typeof setTimeout> | undefined
/** where the last move leads, and how often one hasn't come there */
let aim = 0
let tries = 0
let wanted = { depth: 0, route: '' }

const PATIENCE = 400
const MOST_TRIES = 6

interface Listener {
  /** The user went back by the browser's button. */
  back(steps: number): void
  /** The user typed an address into the running app. */
  typed(address: string): void
}

export function followHistory(listener: Listener) {
  depth = history.state?.depth ?? 0
  history.replaceState({ depth }, '', '#')
  addEventListener('popstate', (event) => {
    const to: number | undefined = event.state?.depth
    if (to === undefined) {
      depth++
      ahead = 0
      // Or its entry would count as typed again, whenever the way leads over it.
      history.replaceState({ depth }, '')
      listener.typed(location.hash.slice(1))
      return settle()
    }
    ahead += depth - to
    depth = to
    if (!moving && to < wanted.depth) return listener.back(wanted.depth - to)
    if (to === aim) tries = 0
    clearTimeout(moving)
    moving = undefined
    settle()
  })
}

/** The address shows the route alone, since some queries are nobody else's business. */
export function showInHistory(route: string, to: number) {
  wanted = { depth: to, route }
  settle()
}

/** Goes on to where the user was before the app; where there is no such place, the app stays. */
export function leaveApp() {
  history.back()
  setTimeout(settle, PATIENCE)
}

function settle(): void {
  if (moving) return
  const way = wanted.depth - depth
  if (way < 0 || (way > 0 && way <= ahead)) return move(way)
  for (; depth < wanted.depth; ahead = 0) history.pushState({ depth: ++depth }, '', `#/${wanted.route}`)
  history.replaceState({ depth }, '', `#/${wanted.route}`)
}

/**
 * A step can end in a web page that is shown inside a page; it is then taken again, but not for ever. Browsers keep some 50
 * entries: where an older one is wanted, the stack goes on from here, again with an entry below.
 */
function move(way: number): void {
  if (++tries > MOST_TRIES) {
    tries = 0
    depth = wanted.depth - 1
    ahead = 0
    history.replaceState({ depth }, '')
    return settle()
  }
  aim = depth + way
  moving = setTimeout(() => {
    moving = undefined
    settle()
  }, PATIENCE)
  history.go(way)
}
