import { nextTick, type Ref, watch } from 'vue'

/** What comes above the rows in sight moves them nowhere. Most browsers see to that themselves; older Safaris don't. */
export function holdPlace(list: Readonly<Ref<HTMLElement | null>>, rows: () => unknown) {
  watch(rows, async () => {
    const scroller = list.value?.closest('.scroller')
    // Whoever is at the top sees what is new.
    if (!scroller?.scrollTop) return
    const { top, bottom } = scroller.getBoundingClientRect()
    const inSight = Array.from(list.value!.querySelectorAll(':scope > ul > li'), (row) => {
      const place = row.getBoundingClientRect()
      return { row, top: place.top, isSeen: place.bottom > top && place.top < bottom }
    }).filter(({ isSeen }) => isSeen)
    await nextTick()
    const ways = inSight
      .filter(({ row }) => row.isConnected)
      .map((one) => one.row.getBoundingClientRect().top - one.top)
    // One of them may have gone to another place in the list.
    const [way = 0] = ways.sort((a, b) => Math.abs(a) - Math.abs(b))
    if (way) scroller.scrollTop += way
  })
}
