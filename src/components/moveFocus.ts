/** Arrow keys in a menu: the focus goes so many entries on, round its ends. */
export function moveFocus(menu: HTMLElement, way: number) {
  const buttons = [...menu.querySelectorAll('button')]
  const now = buttons.indexOf(document.activeElement as HTMLButtonElement)
  const next = now < 0 ? (way < 0 ? -1 : 0) : now + way
  buttons.at(next % buttons.length)!.focus()
}
