import { reactive } from 'vue'

/** The on-screen keyboard: the phone's screen ends above it. */
export const keyboard = reactive({ height: 0 })

/** Who has a mouse has keys as well. */
export const hasRealKeyboard = () => matchMedia('(hover: hover) and (pointer: fine)').matches

/** Less is the browser's own bars coming and going. */
const LEAST = 120

export function watchKeyboard() {
  addEventListener('keydown', leaveToInputMethod, true)
  addEventListener('input', writeNumber, true)
  const view = visualViewport
  if (!view) return
  const measure = () => {
    const covered = view.scale > 1.01 ? 0 : Math.round(innerHeight - view.height)
    keyboard.height = covered > LEAST ? covered : 0
    document.documentElement.style.setProperty('--keyboard', `${keyboard.height}px`)
    if (keyboard.height) scrollTo(0, 0)
  }
  view.addEventListener('resize', measure)
}

/**
 * What an input method does with a key, as with the Enter that ends a word, is all that it does: no page hears of it.
 * Safari tells of that Enter after the word, with nothing but this code. Editors of their own keep watch themselves.
 */
function leaveToInputMethod(event: KeyboardEvent) {
  const target = event.target as HTMLElement
  if (target.isContentEditable) return
  if (event.keyCode === 229) event.stopPropagation()
  // Android's keyboards leave a word open: this Enter is the user's own, and the field takes the word first.
  else if (event.isComposing) target.dispatchEvent(new Event('change'))
}

/** What a pasted amount has beside its digits: "¥1,200". */
const AROUND = /¥\s*|,(?=\d{3}(?!\d))/g

/** The phone's own keys for numbers have digits and a point. One that writes Chinese has "。" or "９" in their place. */
function writeNumber({ target, isComposing }: Event & { isComposing?: boolean }) {
  const field = target as HTMLInputElement
  if (!['decimal', 'numeric', 'tel'].includes(field.inputMode) || isComposing) return
  const number = field.value.normalize('NFKC').replace('。', '.').replace(AROUND, '')
  if (number === field.value) return
  const place = field.selectionEnd
  field.value = number
  field.setSelectionRange(place, place)
}
