import { type FunctionDirective, nextTick, shallowRef, toRaw, watch } from 'vue'

/** Where the page shows what people have written. */
const places = new WeakMap<object, HTMLElement>()

/** Tells where a record stands, so that whoever has just made it can be led there. */
export const vPlaceOf: FunctionDirective<HTMLElement, object> = (place, { value }) =>
  void places.set(toRaw(value), place)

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

/** Leads to a row that has come to those that were there: the user has just made it on a page above the list. */
export function leadToNew(rows: () => readonly { id: string | number }[] | undefined) {
  watch(rows, (now, before) => {
    const made = before?.length && now?.find(({ id }) => !before.some((row) => row.id === id))
    if (made) void leadTo(made)
  })
}
