import { computed } from 'vue'

/**
 * Rows from which one picks, or which one answers. As long as the list is open each keeps its place, also one that is
 * gone, and new ones come last: none moves under the finger.
 */
export function useSteadyRows<Row>(rows: () => Row[], key: (row: Row) => string | number) {
  const known = new Map<string | number, Row>()
  return computed(() => {
    for (const row of rows()) known.set(key(row), row)
    return [...known.values()]
  })
}
