import { onScopeDispose, type Ref, ref, watch } from 'vue'

const PAUSE = 300

/** What is typed into a search, once the user pauses; an emptied field counts at once. */
export function useSettled(typed: Readonly<Ref<string>>): Readonly<Ref<string>> {
  const settled = ref(typed.value)
  let pause: ReturnType<typeof setTimeout> | undefined
  watch(typed, (text) => {
    clearTimeout(pause)
    if (text) pause = setTimeout(() => (settled.value = text), PAUSE)
    else settled.value = ''
  })
  onScopeDispose(() => clearTimeout(pause))
  return settled
}
