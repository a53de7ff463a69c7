import { nextTick, watch } from 'vue'
import { hasRealKeyboard } from './keyboard'
import { shell, topPage } from './pages'

/** Pages and what lies over them, each with what had the focus in it. Where it was last comes last. */
const places = new Map<HTMLElement, HTMLElement>()

function follow(now: Element | null) {
  const place = now?.closest<HTMLElement>('.page, [aria-modal=true], [role=menu]')
  if (!place) return
  for (const one of places.keys()) if (one === place || !one.isConnected) places.delete(one)
  places.set(place, now as HTMLElement)
}

/** What fades away still has its focus. */
export const isInReach = (one: Element) =>
  !one.closest('[inert], [aria-hidden=true], [class*=leave-active]') && one.checkVisibility()

/** What the next key is for. */
export const placeOnTop = () => [...places.keys()].findLast(isInReach)

/**
 * A page that opens takes the focus, by the name that stands on it: who doesn't see it hears where they are. One that
 * somebody comes back to gives it to what they left it by, and keys go on from there.
 */
export function watchFocus() {
  addEventListener('focusin', ({ target }) => follow(target as Element))
  follow(document.activeElement)
  const take = () => goOn(shell.motion === 'pop' && hasRealKeyboard())
  watch(
    topPage,
    (page) => {
      if (page?.mounted) return nextTick(take)
      // Once it is drawn: the browser would have to lay it out for this alone.
      page?.ready.then(
        () => requestAnimationFrame(() => setTimeout(take)),
        () => {},
      )
    },
    { flush: 'post', immediate: true },
  )
}

/** Gives the focus to what is on top now, or to what had it there, unless something has taken it already. */
export function goOn(fromWhereItWas: boolean) {
  const now = document.activeElement
  if (now && now !== document.body && isInReach(now)) return
  const page = document.querySelector<HTMLElement>('.page:not([inert])')
  const place = placeOnTop() ?? page
  const before = fromWhereItWas && place && places.get(place)
  if (before) {
    before.focus({ preventScroll: true })
    if (document.activeElement === before) return
  }
  if (page && place === page) page.ariaLabel = nameOnTop(page)
  // Without a name, all that stands there would be read out.
  if (place?.ariaLabel) place.focus({ preventScroll: true })
}

function nameOnTop(element: HTMLElement) {
  const page = topPage()
  if (!page?.mounted) return ''
  const heading = element.querySelector('h1:not(:empty)')?.textContent.trim()
  return shell.tabs[page.look.tab ?? -1]?.text || heading || page.bar.title
}
