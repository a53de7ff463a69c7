import { ref } from 'vue'
import { session } from '@/base/session'

declare global {
  interface PageMessages {
    /** a new group is on the square */
    groupPublished: undefined
  }
}

/** What the first tab shows: 0 the square, 1 the user's own groups. */
export const squareTab = ref(0)
session.attach({ end: () => (squareTab.value = 0) })
