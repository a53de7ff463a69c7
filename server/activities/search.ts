import type { Database } from 'libsql'
import { page } from '../base/paging'
import { first } from '../base/sql'
import { FAR, flatMap, type SearchPlace } from '../places/searchPlace'
import { type ActivityRow, REVIEW } from './reading'

const Sort = { Smart: 0, Hot: 1, Near: 2, New: 3, Soon: 4 } as const
const DAY = 86_400_000

interface Conditions extends SearchPlace {
  keyword: string
  /** 0 for any, also below */
  categoryId: number
  costType: number
  /** of the organiser */
  minAge: number
  maxAge: number
  /** the day on which it begins */
  from?: number
  isLongTerm?: boolean
  sort: number
}

/** What one can go to. It is found in an index that holds all but the words, and read afterwards. */
export function searchActivities(
  db: Database,
  asked: { pageNo: number; pageSize: number },
  wanted: Conditions,
  now = Date.now(),
) {
  const { result, total } = page<{ id: number }>(
    db,
    asked,
    `SELECT id FROM (SELECT id, createdAt, startAt, deadlineAt, maxParticipants, taken, views,
        ${FAR} AS far
      FROM activity ${wanted.keyword ? 'NOT INDEXED' : 'INDEXED BY activityFound'}
      WHERE closed = '' AND createdAt <= ?1 - ${REVIEW} AND coalesce(endAt, ?1 + 1) > ?1
        AND (?5 = 0 OR categoryId = ?5)
        AND (?6 = 0 OR costType = ?6)
        AND (?7 = 0 OR ifnull(ownerAge, ?7) >= ?7)
        AND (?8 = 0 OR ifnull(ownerAge, ?8) <= ?8)
        AND (?9 IS NULL OR startAt BETWEEN ?9 AND ?9 + ${DAY - 1})
        AND (?10 IS NULL OR (startAt IS NULL) = ?10)
        AND (?11 = '' OR city = ?11)
        AND (?12 = '' OR district = ?12)
        ${wanted.keyword ? 'AND instr(words, ?14)' : ''})
     WHERE (?13 = 0 OR far <= ?13 * ?13) AND ?14 IS NOT NULL
     ORDER BY CASE ?15
         WHEN ${Sort.Hot} THEN -taken * 20 - views
         WHEN ${Sort.Near} THEN coalesce(far, 0)
         WHEN ${Sort.New} THEN -createdAt
         -- what goes on already comes after what begins
         WHEN ${Sort.Soon} THEN iif(startAt > ?1, startAt, 1e15)
         -- soon and near, and first of all what one can still join
         ELSE (taken >= maxParticipants OR deadlineAt <= ?1) * 1e6
           + iif(startAt > ?1, (startAt - ?1) / ${DAY}.0, 10) + coalesce(far, 0) / 100
       END, id DESC`,
    now,
    ...flatMap(wanted.here),
    wanted.categoryId,
    wanted.costType,
    wanted.minAge,
    wanted.maxAge,
    wanted.from ?? null,
    wanted.isLongTerm === undefined ? null : Number(wanted.isLongTerm),
    wanted.city,
    wanted.district,
    wanted.within,
    wanted.keyword,
    wanted.sort,
  )
  const rows = result.map(({ id }) => first<ActivityRow>(db, 'SELECT * FROM activity WHERE id = ?', id)!)
  return { result: rows, total }
}
