import { recordIn } from '../../src/base/recordIn'

/** The present record with the fields that somebody has changed: what was written to the others meanwhile stays. */
export function mergedRecord(present: string, before: string, after: string) {
  if (present === before) return after
  const record = recordIn(present)
  const [from, to] = [before, after].map((text) => recordIn(text)) as [typeof record, typeof record]
  for (const field of Object.keys({ ...from, ...to })) {
    if (JSON.stringify(from[field]) !== JSON.stringify(to[field])) record[field] = to[field]
  }
  return JSON.stringify(record)
}
