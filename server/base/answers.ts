/** Ends a request with a code and a text written for the user. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
    /** what the app needs to know of it */
    readonly data?: unknown,
  ) {
    super(message)
  }
}

/** The answer to a request that worked. Callers of some writes test for an answer without `data`. */
export function ok(data?: unknown) {
  return data === undefined ? { code: 200, msg: 'success' } : { code: 200, msg: 'success', data }
}
