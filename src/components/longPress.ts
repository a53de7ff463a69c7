import type { ObjectDirective } from 'vue'

type Pressed = (event: MouseEvent | TouchEvent) => void
type Place = Pick<MouseEvent, 'clientX' | 'clientY'>

const LONG = 500
const STILL = 10

/** No finger rests quite still, also not for a tap. */
export const hasMoved = (from: Place, to: Place) =>
  Math.hypot(to.clientX - from.clientX, to.clientY - from.clientY) > STILL
const presses = new WeakMap<HTMLElement, { pressed: Pressed }>()

/**
 * A finger that rests on the element, or the mouse's right button. Not every phone has an event for the first,
 * so the time is taken here too; whichever comes first counts.
 */
export const vLongPress: ObjectDirective<HTMLElement, Pressed> = {
  mounted(element, { value }) {
    const press = { pressed: value }
    presses.set(element, press)
    let timer: ReturnType<typeof setTimeout> | undefined
    let wasLong = false
    let start: Place
    const stop = () => clearTimeout(timer)

    // Some phones offer to save a picture that a finger rests on.
    element.style.setProperty('-webkit-touch-callout', 'none')
    element.addEventListener('contextmenu', (event) => {
      event.preventDefault()
      stop()
      if (!wasLong) press.pressed(event)
    })
    element.addEventListener(
      'touchstart',
      (event) => {
        stop()
        wasLong = false
        start = event.touches[0]!
        timer = setTimeout(() => {
          wasLong = true
          press.pressed(event)
        }, LONG)
      },
      { passive: true },
    )
    element.addEventListener('touchmove', ({ touches }) => hasMoved(start, touches[0]!) && stop(), {
      passive: true,
    })
    element.addEventListener('touchcancel', stop)
    element.addEventListener('touchend', (event) => {
      stop()
      // The finger has said what it wanted: no tap follows.
      if (wasLong) event.preventDefault()
      wasLong = false
    })
  },
  updated(element, { value }) {
    presses.get(element)!.pressed = value
  },
}
