import type { GroupInfo } from '@/cvk'

/** What a group says of itself beside its name. Other fields are kept as they are. */
interface GroupExtra {
  groupAnnouncement?: string
  [field: string]: unknown
}

/** Empty for a group whose record can't be read. */
export function groupExtraOf({ extra }: Pick<GroupInfo, 'extra'>): GroupExtra {
  try {
    return Object(JSON.parse(extra || '{}'))
  } catch {
    return {}
  }
}
