import type { ObjectDirective } from 'vue'

type Pressed = (event: MouseEvent | TouchEvent) => void

const LONG = 500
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
    const stop = () => clearTimeout(timer)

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
        timer = setTimeout(() => {
          wasLong = true
          press.pressed(event)
        }, LONG)
      },
      { passive: true },
    )
    element.addEventListener('touchmove', stop, { passive: true })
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
