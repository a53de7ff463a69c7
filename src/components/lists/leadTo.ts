import { nextTick, type ObjectDirective, shallowRef, toRaw } from 'vue'

/** Where the page shows what people have written. */
const places = new WeakMap<object, HTMLElement>()

/** Tells where a record stands, so that whoever has just made it can be led there. */
export const vPlaceOf: ObjectDirective<HTMLElement, object> = {
  mounted: (place, { value }) => void places.set(toRaw(value), place),
}

/** What the user has made last. Whatever shows only a part of what there is shows this, too. */
export const lastMade = shallowRef<object>()

/** Brings what the user has just made into sight, wherever it has landed, and answers its place. */
export async function leadTo(made: object): Promise<HTMLElement | undefined> {
  lastMade.value = toRaw(made)
  await nextTick()
  const place = places.get(lastMade.value)
  // Bars lie over both ends of a page.
  place?.style.setProperty('scroll-margin-block', '25dvh')
  place?.scrollIntoView({ block: 'nearest' })
  return place
}
