import type { UserInfo } from '@/cvk'
import type { Person } from '@/store'
import type { Section } from '../lists/SectionList.vue'

/** Neighbours of one category stand together; without labels, all users do. Nobody stands twice in a section. */
export function groupedUsers(users: Person[], showCategoryLabel: boolean): Section<Person>[] {
  const sections: Section<Person>[] = []
  const placed = new Set<string>()
  for (const user of users) {
    const name = showCategoryLabel ? user._category.toUpperCase() : ''
    const place = `${name} ${user.uid}`
    if (placed.has(place)) continue
    placed.add(place)
    if (sections.at(-1)?.name !== name) sections.push({ name, rows: [] })
    sections.at(-1)!.rows.push(user)
  }
  return sections
}

/** What a list calls somebody. */
export const nameOf = (user: UserInfo & { _displayName?: string }) =>
  user._displayName || user.groupAlias || user.friendAlias || user.displayName || '用户'
