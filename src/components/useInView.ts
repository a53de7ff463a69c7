import { onBeforeUnmount, type Ref, ref, watch } from 'vue'

/** Whether any of an element is in view. */
export function useInView(element: Readonly<Ref<Element | null>>) {
  const isInView = ref(true)
  const sight = new IntersectionObserver((entries) => (isInView.value = entries.at(-1)!.isIntersecting))
  watch(
    element,
    (now) => {
      sight.disconnect()
      if (now) sight.observe(now)
    },
    { flush: 'post' },
  )
  onBeforeUnmount(() => sight.disconnect())
  return isInView
}
