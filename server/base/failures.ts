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
