/** Nothing that goes well takes longer, also on a slow machine that has much else to do: after it, a wait has failed. */
export const PATIENCE = 120_000

/** For a whole test, which waits for several things. */
export const LONGEST = 5 * PATIENCE
