import { computed, ref } from 'vue'
import type { Person } from '@/store'

/** Members who are ticked, in the order of the ticks. */
export function useTicks(shown: () => Person[]) {
  const ids = ref(new Set<string>())
  const isAll = computed(() => shown().length > 0 && shown().every(({ uid }) => ids.value.has(uid)))
  return {
    ids,
    isAll,
    toggle: (uid: string) => void (ids.value.delete(uid) || ids.value.add(uid)),
    toggleAll: () => void (ids.value = new Set(isAll.value ? [] : shown().map(({ uid }) => uid))),
    clear: () => ids.value.clear(),
  }
}
