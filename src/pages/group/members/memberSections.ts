import type { Section } from '@/components/lists/SectionList.vue'
import type { Member } from '@/store'

const inTurn = new Intl.Collator('zh-Hans-CN-u-co-pinyin')

/** By name the members come in order; by identity the owner and the managers stay in front. */
export function memberSections(members: Member[], by: 'pinyin' | 'identity'): Section<Member>[] {
  const groups = new Map<string, Member[]>()
  for (const member of members) {
    const name = (by === 'pinyin' ? member._category : member.identityName).toUpperCase()
    const group = groups.get(name)
    if (group) group.push(member)
    else groups.set(name, [member])
  }
  const sections = [...groups].map(([name, rows]) => ({ name, rows }))
  if (by === 'pinyin') return sections
  return sections.sort((a, b) => b.rows[0]!.type - a.rows[0]!.type || inTurn.compare(a.name, b.name))
}
