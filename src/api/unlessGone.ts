import { isGone } from '@/base/isGone'
import { change } from './upToDate'

/** Deletes something. It may be gone already: on another phone, or by a try whose answer got lost. */
export const unlessGone = (deletion: Promise<unknown>): Promise<unknown> =>
  change(() => deletion).catch((error) => {
    if (!isGone(error)) throw error
  })
