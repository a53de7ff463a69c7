type LogLevel = 'log' | 'info' | 'warn' | 'error'

/** Writes a line to the console; `at` is always `__AT__`, which the build turns into the place of the call. */
export function logAt(level: LogLevel, at: string, ...values: unknown[]) {
  console[level](`[${at}]`, ...values)
}
