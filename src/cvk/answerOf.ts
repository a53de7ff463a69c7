/** The IM client couldn't do it, or wasn't allowed to. */
export class ImRefusal extends Error {
  constructor(readonly code: number) {
    super(`IM ${code}`)
    this.name = 'ImRefusal'
  }
}

/**
 * What an operation answers through its callbacks:
 * `await answerOf((done, failed) => cvk.setFriendAlias(id, alias, done, failed))`
 */
export const answerOf = <T = void>(
  ask: (done: (value: T) => void, failed: (code: number) => void) => unknown,
): Promise<T> => new Promise((done, fail) => ask(done, (code) => fail(new ImRefusal(code))))
