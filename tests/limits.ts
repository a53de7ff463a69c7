const MINUTE = 60_000

/** `npx vitest` runs some tests, mostly for somebody who is writing one and wants to see it fail soon. */
const isTrial = process.env.npm_lifecycle_event === 'npx'

/** Nothing that goes well takes longer, also on a slow machine that has much else to do: after it, a wait has failed. */
export const PATIENCE = isTrial ? MINUTE / 6 : 2 * MINUTE

/** For a whole test, which waits for several things. */
export const LONGEST = 10 * MINUTE
