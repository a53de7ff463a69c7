import type { ObjectDirective } from 'vue'

type Pressed = (event: MouseEvent | TouchEvent) => void

const LONG = 500
/** No finger rests quite still. */
const STILL = 10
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
    let start = { clientX: 0, clientY: 0 }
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
    element.addEventListener(
      'touchmove',
      ({ touches: [finger] }) => {
        const way = Math.hypot(finger!.clientX - start.clientX, finger!.clientY - start.clientY)
        if (way > STILL) stop()
      },
      { passive: true },
    )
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
