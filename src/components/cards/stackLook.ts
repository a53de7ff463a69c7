/** How far a card is from the middle of a stack that goes round: 0 in it, 1 for the next one. */
export function progressOf(index: number, at: number, count: number) {
  const way = (((index - at) % count) + count) % count
  return way > count / 2 ? way - count : way
}

/** How it lies there: further ones are smaller, and all but the neighbours are out of sight. */
export function stackLook(progress: number, count: number) {
  const away = Math.abs(progress)
  const spread = away <= 1 ? 1 : 0.1 * (away - 1) + 1
  return {
    transform: `translateY(${progress * spread * 60}%) scale(${1 - 0.1 * away})`,
    zIndex: count - Math.round(away),
    opacity: away <= 1 ? 1 : 0,
  }
}
