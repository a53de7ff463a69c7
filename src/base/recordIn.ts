/** The record that a text holds as JSON; an empty one when it holds anything else. */
export function recordIn(text?: string | null): Record<string, any> {
  try {
    const record = JSON.parse(text || '{}')
    return typeof record === 'object' && !Array.isArray(record) ? (record ?? {}) : {}
  } catch {
    return {}
  }
}
