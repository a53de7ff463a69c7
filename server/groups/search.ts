import type { Database } from 'libsql'
import type { FoundGroup, Page } from '../../src/api'
import { page } from '../base/paging'
import { all } from '../base/sql'
import { groupShown, inYuanOf, listed } from '../groups'
import { kilometres, type Spot } from '../places/places'

export const Sort = { Smart: 0, Lively: 1, Near: 2, New: 3 } as const
/** Kilometres to a degree of latitude. */
const DEGREE = 111.2
export const EVERYWHERE = 1e6

interface Conditions {
  me: string
  /** the user's own, or those where they could join; undefined for all that show themselves */
  joined?: boolean
  /** among the user's own: the present owner's, or the others' */
  owned?: boolean
  keyword: string
  category: string
  /** one of them is enough */
  tags: string[]
  minAge: number
  maxAge: number
  /** -1 for any */
  entry: number
  here?: Spot
  city: string
  district: string
  /** in kilometres */
  within: number
  sort: number
}

export const anywhere: Omit<Conditions, 'me'> = {
  keyword: '',
  category: '',
  tags: [],
  minAge: 0,
  maxAge: 0,
  entry: -1,
  city: '',
  district: '',
  within: EVERYWHERE,
  sort: Sort.Smart,
}

/**
 * Finds the groups first and then reads what the page shows of them. `far` is the square of a distance on a flat map,
 * on which the nearest are the same.
 */
export function search(
  db: Database,
  asked: { pageNo: number; pageSize: number },
  wanted: Conditions,
): Page<FoundGroup> {
  const { here } = wanted
  const yesNo = (value?: boolean) => (value === undefined ? null : Number(value))
  const { result, total } = page<{ gid: string }>(
    db,
    asked,
    `SELECT target AS gid
     FROM (SELECT *, grp.rowid AS place,
         (longitude - ?2) * (longitude - ?2) * ?4 + (latitude - ?3) * (latitude - ?3) * ${DEGREE ** 2} AS far,
         target IN (SELECT groupId FROM member WHERE memberId = ?1) AS joined
       FROM grp LEFT JOIN groupListing ON gid = target WHERE deleted = 0)
     WHERE CASE ?5 WHEN 1 THEN joined WHEN 0 THEN searchable AND NOT joined ELSE searchable END
       AND (?6 IS NULL OR (owner = ?1) = ?6)
       AND (?7 < 0 OR entry = ?7)
       -- who names no place may be anywhere
       AND (?8 = '' OR coalesce(city, '') IN ('', ?8))
       AND (?9 = '' OR district = ?9)
       AND (?10 >= ${EVERYWHERE} OR far <= ?10 * ?10)
       AND (?11 = 0 OR coalesce(maxAge, ?11) >= ?11)
       AND (?12 = 0 OR coalesce(minAge, ?12) <= ?12)
       AND (?13 = '[]' OR EXISTS (SELECT 1 FROM json_each(?13) WHERE instr(tags, ',' || value || ',')))
       AND (?14 = '' OR iif(json_valid(extra), extra ->> 'groupCategory', '') = ?14)
       AND (?15 = '' OR instr(lower(name), ?15) OR instr(lower(tags), ?15)
         OR instr(lower(iif(json_valid(extra), extra ->> 'groupDescription', '')), ?15))
     ORDER BY CASE ?16
         WHEN ${Sort.Lively} THEN -memberCount
         WHEN ${Sort.Near} THEN coalesce(far, 1e12)
         WHEN ${Sort.New} THEN 0
         -- a lively group is worth a longer way
         ELSE -memberCount / (1 + coalesce(far, 400) / 25.0)
       END, place DESC`,
    wanted.me,
    here?.longitude ?? null,
    here?.latitude ?? null,
    here ? (DEGREE * Math.cos((here.latitude * Math.PI) / 180)) ** 2 : null,
    yesNo(wanted.joined),
    yesNo(wanted.owned),
    wanted.entry,
    wanted.city,
    wanted.district,
    wanted.within,
    wanted.minAge,
    wanted.maxAge,
    JSON.stringify(wanted.tags),
    wanted.category,
    wanted.keyword,
    wanted.sort,
  )
  return {
    result: describe(
      db,
      wanted,
      result.map(({ gid }) => gid),
    ),
    total,
  }
}

type Row = Omit<FoundGroup, 'distance'> & { longitude: number | null; latitude: number | null }

function describe(db: Database, { me, here }: Conditions, gids: string[]): FoundGroup[] {
  const rows = all<Row>(
    db,
    `SELECT ${groupShown}, coalesce(location, '') AS location, longitude, latitude,
       EXISTS (SELECT 1 FROM member WHERE groupId = gid AND memberId = ?1) AS joined
     FROM ${listed} LEFT JOIN groupListing USING (gid) WHERE gid IN (SELECT value FROM json_each(?2))`,
    me,
    JSON.stringify(gids),
  )
  const byId = new Map(rows.map((row) => [row.gid, row]))
  return gids.map((gid) => {
    const { longitude, latitude, ...row } = byId.get(gid)!
    const place = longitude === null || latitude === null ? undefined : { longitude, latitude }
    // Never 0, which would read as unknown.
    const distance =
      here && place ? Math.max(Math.round(kilometres(here, place) * 1000), 10) / 1000 : undefined
    return { ...inYuanOf(row), joined: !!row.joined, distance }
  })
}
