import { nextTick, type Ref, shallowRef, watch } from 'vue'
import type { Moment } from '@/api'

/** Spreads posts over two columns: a new one goes to the column that is shorter as drawn, and stays there. */
export function useColumns(posts: () => Moment[], drawn: Readonly<Ref<HTMLElement[] | null>>) {
  const columns = shallowRef<[Moment[], Moment[]]>([[], []])
  const sides = new Map<number, 0 | 1>()

  const show = () => {
    const placed = posts().filter(({ id }) => sides.has(id))
    columns.value = [
      placed.filter(({ id }) => sides.get(id) === 0),
      placed.filter(({ id }) => sides.get(id) === 1),
    ]
  }
  /** Before the next frame, so nobody sees them come one by one. */
  async function place() {
    show()
    for (const { id } of posts()) {
      if (sides.has(id)) continue
      await nextTick()
      const [left, right] = drawn.value!.map((column) => column.offsetHeight) as [number, number]
      sides.set(id, left <= right ? 0 : 1)
      show()
    }
  }
  let placing: Promise<void> = nextTick()
  watch(posts, () => (placing = placing.then(place)), { immediate: true })
  return columns
}
