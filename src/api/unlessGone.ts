import { isGone } from '@/base/isGone'

/** Deletes something. It may be gone already: on another phone, or by a try whose answer got lost. */
export const unlessGone = (deletion: Promise<unknown>): Promise<unknown> =>
  deletion.catch((error) => {
    if (!isGone(error)) throw error
  })
