import { computed, ref } from 'vue'
import type { Person } from '@/store'

/** Members who are ticked, in the order of the ticks, as long as they can be; a search may show only some. */
export function useTicks(members: () => Person[], shown: () => Person[]) {
  const ticked = ref(new Set<string>())
  const ids = computed(() => {
    const present = new Set(members().map(({ uid }) => uid))
    return new Set([...ticked.value].filter((uid) => present.has(uid)))
  })
  const isAll = computed(() => shown().length > 0 && shown().every(({ uid }) => ids.value.has(uid)))
  return {
    ids,
    isAll,
    toggle: (uid: string) => void (ticked.value.delete(uid) || ticked.value.add(uid)),
    toggleAll: () => void (ticked.value = new Set(isAll.value ? [] : shown().map(({ uid }) => uid))),
    clear: () => ticked.value.clear(),
  }
}
