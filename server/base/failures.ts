import type { FastifyInstance } from 'fastify'

const MINUTE = 60_000
const logged = new Set<string>()

/** Logs what nobody expected, the same once a minute: on a full disk whatever anybody does fails alike. */
export function logFailure(what: string, error: unknown) {
  const failure = `${what}: ${error}`
  if (logged.has(failure)) return
  logged.add(failure)
  setTimeout(() => logged.delete(failure), MINUTE).unref()
  console.error(what, error)
}

/** What a timer is to do: a failure that nobody catches would end the whole server. */
export const guarded =
  <Args extends unknown[]>(what: string, work: (...args: Args) => void) =>
  (...args: Args) => {
    try {
      work(...args)
    } catch (error) {
      logFailure(`${what} failed`, error)
    }
  }

/** Does something again and again, as long as the server runs. */
export function every(ms: number, app: FastifyInstance, what: string, work: () => void) {
  const timer = setInterval(guarded(what, work), ms).unref()
  app.addHook('onClose', async () => clearInterval(timer))
}
