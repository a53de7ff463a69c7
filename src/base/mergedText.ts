/** What somebody has made of a text, below the lines that were added to it elsewhere. */
export function mergedText(is: string, was: string, wanted: string): string {
  const others = without(without(is, was), without(wanted, was))
  return [others, wanted].filter(Boolean).join('\n')
}

/** The lines of a text that another one lacks, or has less often. A blank one goes with the line before it. */
function without(text: string, other: string) {
  const there = new Map<string, number>()
  for (const line of other.split('\n')) there.set(line, (there.get(line) ?? 0) + 1)
  let stays = false
  const left = text.split('\n').filter((line) => {
    if (!line.trim()) return stays
    const count = there.get(line) ?? 0
    there.set(line, count - 1)
    return (stays = count <= 0)
  })
  return left.join('\n').trimEnd()
}
