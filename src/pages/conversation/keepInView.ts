const GAP = 12

/** Marks a message and lifts the chat until the menu at its foot no longer covers it. Returns what undoes both. */
export function keepInView(bubble: HTMLElement, menu: HTMLElement) {
  const chat = bubble.closest<HTMLElement>('[role="log"]')!
  const { top, bottom } = bubble.getBoundingClientRect()
  const end = chat.closest('.page')!.getBoundingClientRect().bottom - menu.offsetHeight
  // The beginning of a long one says most.
  const way = Math.min(bottom + GAP - end, top - GAP - chat.getBoundingClientRect().top)
  chat.style.translate = way > 0 ? `0 ${-way}px` : ''
  bubble.classList.add('chosen')
  return () => {
    chat.style.translate = ''
    bubble.classList.remove('chosen')
  }
}
