import type { FoundGroup, GroupDetail } from '@/api'

/** The user is in a group of the list now. A new read would take away the pages that they have scrolled through. */
export function showJoined(rows: FoundGroup[], { gid, membersCount }: GroupDetail) {
  const row = rows.find((one) => one.gid === gid)
  if (row) Object.assign(row, { joined: true, membersCount: membersCount + 1 })
}
