import { isLoading, openQuestion } from './dialogs'
import { isInReach, placeOnTop, watchFocus } from './focus'

/** For who has keys alone. Nobody presses one before the first list is there, so it comes later. */
export function watchKeys() {
  addEventListener('keydown', pressOnce, true)
  addEventListener('keydown', awaitEnd, true)
  addEventListener('keydown', handOver, true)
  addEventListener('keydown', pressByKey)
  addEventListener('keydown', stayInside)
  watchFocus()
}

let pressed: EventTarget | null = null

/** Enter that is held breaks more lines where it was pressed. It presses nothing twice, nor what has opened since. */
function pressOnce(event: KeyboardEvent) {
  if (event.key !== 'Enter') return
  const target = event.target as HTMLElement
  if (!event.repeat) pressed = target
  else if (target !== pressed || !(target.isContentEditable || target.matches('textarea'))) {
    event.preventDefault()
    event.stopPropagation()
  }
}

const enough = () => document.querySelector<HTMLElement>('.enough')

/** Under a loading sign keys press what a finger can: the button that ends it. What is typed into a field gets there. */
function awaitEnd(event: KeyboardEvent) {
  if (!isLoading() || openQuestion() || event.ctrlKey || event.metaKey || event.altKey) return
  const target = event.target as HTMLElement
  const isTyped = event.key.length === 1 && target.matches('input, textarea, [contenteditable]')
  const isFree = target.closest('aside') || (target === enough() && event.key !== 'Tab')
  if (isTyped || isFree || !/^(Tab|Enter|.)$/.test(event.key)) return
  event.preventDefault()
  event.stopPropagation()
  if (event.key === 'Tab') enough()?.focus()
}

/** The button that was pressed may be gone, and the focus with it: what it was in gets the next key. */
function handOver(event: KeyboardEvent) {
  const over = event.target === document.body && placeOnTop()
  if (!over || over.matches('.page')) return
  event.stopPropagation()
  over.focus({ preventScroll: true })
  if (!over.dispatchEvent(new KeyboardEvent(event.type, event))) event.preventDefault()
}

/** What is a button by its role alone, as most rows and switches are, is pressed by the same keys as a real one. */
const PRESSED = ':is([role=button], [role=switch], [role=checkbox], [role=radio], [role=tab]):not(button)'

function pressByKey(event: KeyboardEvent) {
  const target = event.target as HTMLElement
  if ((event.key !== 'Enter' && event.key !== ' ') || event.defaultPrevented) return
  if (!target.matches(PRESSED)) return
  // A blank would scroll the page.
  event.preventDefault()
  if (!event.repeat) target.click()
}

const REACHABLE =
  ':is(a[href], button, input, select, textarea, summary, video[controls], iframe, [tabindex]):not(:disabled, [tabindex="-1"])'

/** In what lies over a page, Tab goes round and never to the page behind. */
function stayInside(event: KeyboardEvent) {
  const around = (event.target as Element).closest('[aria-modal=true]')
  if (event.key !== 'Tab' || event.defaultPrevented || !around) return
  event.preventDefault()
  const all = [...around.querySelectorAll<HTMLElement>(REACHABLE)].filter(isInReach)
  const now = all.indexOf(document.activeElement as HTMLElement)
  const way = event.shiftKey ? -1 : 1
  all.at(now < 0 && way < 0 ? -1 : (now + way) % all.length)?.focus()
}
