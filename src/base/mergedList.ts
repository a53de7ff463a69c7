/** What somebody has put into a list, or taken out of it, changes the list as it is now. */
export function mergedList<Item>(is: Item[], was: Item[], wanted: Item[]): Item[] {
  if (JSON.stringify(is) === JSON.stringify(was)) return wanted
  const added = wanted.filter((item) => !was.includes(item) && !is.includes(item))
  return [...is.filter((item) => !was.includes(item) || wanted.includes(item)), ...added]
}

/** The same for the lines of a text. */
export const mergedLines = (...texts: [is: string, was: string, wanted: string]) =>
  mergedList(...(texts.map((text) => (text ? text.split('\n') : [])) as [string[], string[], string[]])).join(
    '\n',
  )

/** The same for lists that texts hold as JSON; undefined when one of them is none. */
export function mergedLists(...texts: [is: string, was: string, wanted: string]): string | undefined {
  const [is, was, wanted] = texts.map(listIn)
  // Lists and mere texts begin with nothing.
  return texts.some(Boolean) && is && was && wanted ? JSON.stringify(mergedList(is, was, wanted)) : undefined
}

function listIn(text: string): unknown[] | undefined {
  try {
    const list = JSON.parse(text || '[]')
    return Array.isArray(list) ? list : undefined
  } catch {
    return undefined
  }
}
