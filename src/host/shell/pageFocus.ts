import { type Ref, watch } from 'vue'
import { hasRealKeyboard } from '../keyboard'
import type { Page } from '../page'
import { shell, topPage } from '../pages'

/**
 * A page that opens takes the focus, by the name that stands on it: who doesn't see it hears where they are. One that
 * somebody comes back to gives it to what they left it by, and keys go on from there.
 */
export function pageFocus(page: Page, section: Readonly<Ref<HTMLElement | null>>) {
  let left: Element | null = null
  const isTop = () => topPage() === page
  watch(isTop, (is) => is || (left = document.activeElement))
  watch(isTop, take, { flush: 'post' })
  page.takeFocus = (before) => {
    // A menu may have led to another page, and be gone by the time that somebody comes back.
    if (section.value?.contains(before)) left = before
    take()
  }

  function take() {
    const now = document.activeElement
    // Something on the page, or over it, may have it already.
    if (!isTop() || !page.mounted || (now && now !== document.body && !now.closest('[inert]'))) return
    const element = section.value!
    if (shell.motion === 'pop' && hasRealKeyboard() && element.contains(left)) {
      ;(left as HTMLElement).focus({ preventScroll: true })
      if (document.activeElement === left) return
    }
    const heading = element.querySelector('h1:not(:empty)')?.textContent.trim()
    element.ariaLabel = shell.tabs[page.look.tab ?? -1]?.text || heading || page.bar.title
    // Without a name, all that stands there would be read out.
    if (element.ariaLabel) element.focus({ preventScroll: true })
  }
  // Once the page is drawn: the browser would have to lay it out for this alone, and the first list came later.
  return () => requestAnimationFrame(() => setTimeout(take))
}
