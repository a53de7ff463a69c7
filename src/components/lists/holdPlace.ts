import { nextTick, type Ref, watch } from 'vue'

/**
 * What comes above the rows in sight moves them nowhere. Most browsers see to that themselves; Safari before 27 doesn't.
 * Whoever sees where the list begins sees what is new.
 */
export function holdPlace(list: Readonly<Ref<HTMLElement | null>>, rows: () => unknown) {
  watch(rows, async () => {
    const box = list.value
    const scroller = box?.closest('.scroller')
    if (!box || !scroller || box.closest('[aria-hidden=true]')) return
    const { top, bottom } = scroller.getBoundingClientRect()
    if (topOf(box) >= top) return
    const inSight = [...box.querySelectorAll(':scope > ul > li')]
      .map((row) => ({ row, top: topOf(row), bottom: row.getBoundingClientRect().bottom }))
      .filter((row) => row.bottom > top && row.top < bottom)
    await nextTick()
    const ways = inSight.filter(({ row }) => row.isConnected).map((one) => topOf(one.row) - one.top)
    // One of them may have gone to another place in the list.
    const [way = 0] = ways.sort((a, b) => Math.abs(a) - Math.abs(b))
    if (way) scroller.scrollTop += way
  })
}

const topOf = (element: Element) => element.getBoundingClientRect().top
