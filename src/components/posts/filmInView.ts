import { computed, onBeforeUnmount, onMounted, type Ref, shallowReactive } from 'vue'

/** How much of each film is in view; those before it in the list came first. */
const shares = shallowReactive(new Map<Element, number>())

const ENOUGH = 0.5
const chosen = computed(() => {
  const most = Math.max(...shares.values())
  return most < ENOUGH ? undefined : [...shares].find(([, share]) => share === most)?.[0]
})

const sight = new IntersectionObserver(
  (entries) => {
    for (const { target, isIntersecting, intersectionRatio } of entries) {
      if (isIntersecting) shares.set(target, intersectionRatio)
      else shares.delete(target)
    }
  },
  { threshold: [0, 0.25, 0.5, 0.75, 1] },
)

/** Whether this is the film that one looks at: of several the one that shows most. */
export function useFilmInView(film: Readonly<Ref<Element | null>>) {
  onMounted(() => sight.observe(film.value!))
  onBeforeUnmount(() => {
    sight.unobserve(film.value!)
    shares.delete(film.value!)
  })
  return computed(() => !!film.value && chosen.value === film.value)
}
