/** The same numbers between 0 and 1 for the same seed. */
export function numbers(seed: number) {
  let last = seed
  return () => (last = (last * 16807) % 2147483647) / 2147483647
}
