import type { UserInfo } from '@/cvk'

/** A line of the page: a group, or a friend below it. */
type Row =
  | { key: string; name: string; count: number; expanded: boolean; friend?: undefined }
  | { key: string; friend: UserInfo }

export const friendName = ({ friendAlias, displayName, uid }: UserInfo) => friendAlias || displayName || uid

/** All groups with the friends of the open ones; with a keyword, whoever it finds and their groups alone. */
export function groupRows(groups: Map<string, UserInfo[]>, expanded: Set<string>, keyword: string): Row[] {
  const wanted = keyword.trim().toLowerCase()
  return [...groups].flatMap(([name, friends]): Row[] => {
    const found = wanted
      ? friends.filter((friend) => friendName(friend).toLowerCase().includes(wanted))
      : friends
    if (keyword && !found.length) return []
    const isOpen = !!wanted || expanded.has(name)
    const head: Row = { key: `group ${name}`, name, count: found.length, expanded: isOpen }
    return [head, ...(isOpen ? found.map((friend): Row => ({ key: friend.uid, friend })) : [])]
  })
}
