import { Refusal } from '../base/answers'
import { transaction } from '../base/database'
import { run } from '../base/sql'
import type { Context } from '../context'
import { categories } from '../groups'
import { cityAt, districtAt, isOnEarth } from '../places/places'
import { coarse } from '../places/searchPlace'

export interface NewGroup {
  name: string
  avatar: string
  description: string
  categoryId: number
  longitude: number | null
  latitude: number | null
  location: string
  minAge: number | null
  maxAge: number | null
  tags: string
  searchable: boolean
}

/** Makes a group that the square lists, and answers its id. */
export function openGroup({ db, im }: Context, me: string, group: NewGroup, time?: number): string {
  const { longitude, latitude, minAge, maxAge } = group
  const groupCategory = categories.find(({ id }) => id === group.categoryId)?.name
  if (!groupCategory) throw new Refusal(400, '请先选择群组分类')
  if ([...group.name.trim()].length < 2) throw new Refusal(400, '群组名称至少2个字符')
  if (minAge && maxAge && minAge > maxAge) throw new Refusal(400, '最小年龄不能大于最大年龄')
  const here = longitude === null || latitude === null ? undefined : { longitude, latitude }
  if (here && !isOnEarth(here)) throw new Refusal(400, '没有收到有效的位置')
  return transaction(db, () => {
    const extra = JSON.stringify({ groupCategory, groupDescription: group.description })
    const acting = im.act(me, time)
    const gid = acting.createGroup('', NORMAL, group.name.trim(), group.avatar, extra, [], '')
    if (group.searchable) acting.modifyGroupInfo(gid, SEARCHABLE, '1')
    run(
      db,
      `INSERT INTO groupListing VALUES (?, ?, ${coarse('?')}, ${coarse('?')}, ?, ?, ?, ?, ?)`,
      gid,
      here ? group.location : '',
      here?.longitude ?? null,
      here?.latitude ?? null,
      here ? (cityAt(here)?.name ?? '') : '',
      here ? districtAt(here) : '',
      minAge,
      maxAge,
      `,${tagsIn(group.tags).join(',')},`,
    )
    return gid
  })
}

/** The type of groups that people start. */
const NORMAL = 2
/** The kind of change that shows a group to everybody, or hides it. */
const SEARCHABLE = 6

/** Their commas may be Chinese. */
export const tagsIn = (given: string) => [
  ...new Set(
    given
      .split(/[,，]/)
      .map((tag) => tag.trim())
      .filter(Boolean),
  ),
]
