const GAP = 12

/** Marks a message and lifts the chat until the menu at its foot no longer covers it. Returns what undoes both. */
export function keepInView(bubble: HTMLElement, menu: HTMLElement) {
  const chat = bubble.closest<HTMLElement>('[role="log"]')!
  /** How far it is to where its end is above this edge. The beginning of a long one says most. */
  const wayAbove = (edge: number) => {
    const { top, bottom } = bubble.getBoundingClientRect()
    return Math.max(Math.min(bottom + GAP - edge, top - GAP - chat.getBoundingClientRect().top), 0)
  }
  // What lies below the chat's own edge isn't drawn.
  chat.scrollTop += wayAbove(chat.getBoundingClientRect().bottom)
  const way = wayAbove(chat.closest('.page')!.getBoundingClientRect().bottom - menu.offsetHeight)
  chat.style.translate = way ? `0 ${-way}px` : ''
  bubble.classList.add('chosen')
  return () => {
    chat.style.translate = ''
    bubble.classList.remove('chosen')
  }
}
