/**
 * A list of ids, the highest first, with its first page as it is now: that replaces its own stretch, and what follows
 * stays. Nothing when the two don't touch, since something would be missing between them. What the user has `published`
 * since then was put on top unasked, so it tells nothing of what lies between it and the rest.
 */
export function renewed(
  shown: number[],
  first: number[],
  isWhole: boolean,
  published: number[] = [],
): number[] | undefined {
  if (isWhole) return first
  if (!shown.some((id) => !published.includes(id) && first.includes(id))) return
  const last = first.at(-1)!
  return [...first, ...shown.filter((id) => id < last)]
}
