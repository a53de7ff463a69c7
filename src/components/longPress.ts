import type { ObjectDirective } from 'vue'

type Pressed = (event: MouseEvent | TouchEvent) => void

const LONG = 500
const presses = new WeakMap<HTMLElement, { pressed: Pressed }>()

/**
 * A finger that rests on the element, or the mouse's right button. Most phones report both as one event; for
 * those that don't the time is taken here.
 */
export const vLongPress: ObjectDirective<HTMLElement, Pressed> = {
  mounted(element, { value }) {
    const press = { pressed: value }
    presses.set(element, press)
    let timer: ReturnType<typeof setTimeout> | undefined
    const stop = () => clearTimeout(timer)

    element.addEventListener('contextmenu', (event) => {
      event.preventDefault()
      stop()
      press.pressed(event)
    })
    element.addEventListener(
      'touchstart',
      (event) => {
        stop()
        if (isApple()) timer = setTimeout(() => press.pressed(event), LONG)
      },
      { passive: true },
    )
    for (const end of ['touchmove', 'touchend', 'touchcancel']) {
      element.addEventListener(end, stop, { passive: true })
    }
  },
  updated(element, { value }) {
    presses.get(element)!.pressed = value
  },
}

/** The one browser family without an event for it. */
const isApple = () => 'GestureEvent' in window
