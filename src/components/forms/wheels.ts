import type { ObjectDirective } from 'vue'

/**
 * Vant's wheels are lists of buttons, a hundred in the way of who has keys alone, and don't say which value is chosen. In
 * here each is a list that does: Tab leads to that value, and the arrows turn the wheel.
 */
export const vWheels: ObjectDirective<HTMLElement, string> = {
  mounted(sheet, { value: title }) {
    const tell = () => {
      for (const wheel of sheet.querySelectorAll('.van-picker-column__wrapper')) {
        wheel.setAttribute('role', 'listbox')
        wheel.setAttribute('aria-label', title)
        for (const option of wheel.children) {
          const isChosen = option.matches('.van-picker-column__item--selected')
          option.setAttribute('role', 'option')
          option.setAttribute('aria-selected', String(isChosen))
          option.setAttribute('tabindex', isChosen ? '0' : '-1')
        }
      }
    }
    tell()
    new MutationObserver(tell).observe(sheet, { subtree: true, childList: true, attributeFilter: ['class'] })
    sheet.addEventListener('keydown', turn)
  },
}

const ways: Record<string, 'previousElementSibling' | 'nextElementSibling'> = {
  ArrowUp: 'previousElementSibling',
  ArrowLeft: 'previousElementSibling',
  ArrowDown: 'nextElementSibling',
  ArrowRight: 'nextElementSibling',
}

/** Chooses what comes next on a wheel, or the wheels behind the next tab. */
function turn(event: KeyboardEvent) {
  const chosen = event.target as HTMLElement
  const way = ways[event.key]
  if (!way || !chosen.matches('[role=option], [role=tab]')) return
  event.preventDefault()
  const next = chosen[way] as HTMLElement | null
  next?.click()
  // The wheel itself brings it into sight.
  next?.focus({ preventScroll: true })
}
