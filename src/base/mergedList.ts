/** What somebody has put into a list, or taken out of it, changes the list as it is now. */
export function mergedList<Item>(is: Item[], was: Item[], wanted: Item[]): Item[] {
  if (JSON.stringify(is) === JSON.stringify(was)) return wanted
  const added = wanted.filter((item) => !was.includes(item) && !is.includes(item))
  return [...is.filter((item) => !was.includes(item) || wanted.includes(item)), ...added]
}
