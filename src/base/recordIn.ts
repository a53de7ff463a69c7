/** The record that a text holds as JSON; an empty one when it holds anything else. `read`: as `JSON.parse` takes it. */
export function recordIn(
  text?: string | null,
  read?: (key: string, value: unknown) => unknown,
): Record<string, any> {
  try {
    const record = JSON.parse(text || '{}', read)
    return typeof record === 'object' && !Array.isArray(record) ? (record ?? {}) : {}
  } catch {
    return {}
  }
}
