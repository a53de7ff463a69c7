import type { Database } from 'libsql'
import type { FoundGroup, Page } from '../../src/api'
import { page } from '../base/paging'
import { all } from '../base/sql'
import { groupShown, inYuanOf, listed } from '../groups'
import { FAR, flatMap, roughDistance, type SearchPlace } from '../places/searchPlace'

export const Sort = { Smart: 0, Lively: 1, Near: 2, New: 3 } as const

interface Conditions extends SearchPlace {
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
  within: 0,
  sort: Sort.Smart,
}

/** Finds the groups first and then reads what the page shows of them. */
export function search(
  db: Database,
  asked: { pageNo: number; pageSize: number },
  wanted: Conditions,
): Page<FoundGroup> {
  const yesNo = (value?: boolean) => (value === undefined ? null : Number(value))
  const { result, total } = page<{ gid: string }>(
    db,
    asked,
    `SELECT target AS gid
     FROM (SELECT *, grp.rowid AS place,
         ${FAR} AS far,
         target IN (SELECT groupId FROM member WHERE memberId = ?1) AS joined
       FROM grp LEFT JOIN groupListing ON gid = target WHERE deleted = 0)
     WHERE CASE ?5 WHEN 1 THEN joined WHEN 0 THEN searchable AND NOT joined ELSE searchable END
       AND (?6 IS NULL OR (owner = ?1) = ?6)
       AND (?7 < 0 OR entry = ?7)
       -- who names no place may be anywhere
       AND (?8 = '' OR coalesce(city, '') IN ('', ?8))
       AND (?9 = '' OR district = ?9)
       AND (?10 = 0 OR far <= ?10 * ?10)
       AND (?11 = 0 OR coalesce(maxAge, ?11) >= ?11)
       AND (?12 = 0 OR coalesce(minAge, ?12) <= ?12)
       AND (?13 = '[]' OR EXISTS (SELECT 1 FROM json_each(?13) WHERE instr(lower(tags), ',' || lower(value) || ',')))
       AND (?14 = '' OR iif(json_valid(extra), extra ->> 'groupCategory', '') = ?14)
       AND (?15 = '' OR instr(lower(name), lower(?15)) OR instr(lower(tags), lower(?15))
         OR instr(lower(iif(json_valid(extra), extra ->> 'groupDescription', '')), lower(?15)))
     ORDER BY CASE ?16
         WHEN ${Sort.Lively} THEN -memberCount
         WHEN ${Sort.Near} THEN coalesce(far, 1e12)
         WHEN ${Sort.New} THEN 0
         -- a lively group is worth a longer way
         ELSE -memberCount / (1 + coalesce(far, 400) / 25.0)
       END, place DESC`,
    wanted.me,
    ...flatMap(wanted.here),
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
    const distance = here && place && roughDistance(here, place)
    return { ...inYuanOf(row), joined: !!row.joined, distance }
  })
}
