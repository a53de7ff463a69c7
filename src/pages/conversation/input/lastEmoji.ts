const characters = new Intl.Segmenter('zh', { granularity: 'grapheme' })

/** What one press of the delete key leaves: it takes a whole character, however many parts an emoji has. */
export function withoutLast(text: string) {
  const seen = text.replace(/\u200b+$/, '')
  const last = [...characters.segment(seen)].at(-1)
  return last ? seen.slice(0, last.index) : ''
}
