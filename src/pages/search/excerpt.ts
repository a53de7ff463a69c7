const BEFORE = 8
const LONGEST = 80

/** The stretch of a text that holds the word, in three parts: what stands before it, the word, what follows. */
export function excerpt(text: string, word: string): [before: string, found: string, after: string] {
  const line = text.replace(/\s+/g, ' ')
  const at = word ? line.toLowerCase().indexOf(word.trim().toLowerCase()) : -1
  if (at < 0) return [line.slice(0, LONGEST), '', '']
  const end = at + word.trim().length
  // Whole characters: many emoji are made of two units.
  const before = Array.from(line.slice(0, at))
  const isLong = before.length > BEFORE * 2
  return [
    isLong ? `…${before.slice(-BEFORE).join('')}` : before.join(''),
    line.slice(at, end),
    line.slice(end, end + LONGEST),
  ]
}
