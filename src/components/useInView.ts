import { onBeforeUnmount, type Ref, ref, watch } from 'vue'
import { useOnTop } from '@/host'

/** Whether any of an element is in view, or was when another page covered this one. */
export function useInView(element: Readonly<Ref<Element | null>>) {
  const isInView = ref(true)
  const isOnTop = useOnTop()
  const sight = new IntersectionObserver((entries) => {
    if (isOnTop()) isInView.value = entries.at(-1)!.isIntersecting
  })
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
