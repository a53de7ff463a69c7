/** For who has keys alone. Nobody presses one before the first list is there, so it comes later. */
export function watchKeys() {
  addEventListener('keydown', pressByKey)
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
