import { ok } from '../base/answers'
import { type Check, decimal, flag, Malformed, name, text, upTo, whole } from '../base/checks'
import { input } from '../base/input'
import { ownPicture } from '../base/ownPicture'
import { paging } from '../base/paging'
import type { Feature } from '../context'
import { categories } from '../groups'
import { memberType } from '../im/rights'
import { around, coarse, placeAsked, placeOf } from '../places/searchPlace'
import { reachesOthers } from '../reachesOthers'
import { once } from '../repeats'
import { openGroup, tagsIn } from './openGroup'
import { anywhere, search, Sort } from './search'

/** What the app sends for a group without a picture of its own. */
const NO_PICTURE = '/static/image/icon/group.png'

/** Groups that people find without knowing anybody in them. */
export const square: Feature = {
  name: 'square',
  tables: [
    `CREATE TABLE groupListing (
      gid TEXT PRIMARY KEY,
      -- the place's name, and roughly where it is: most start a group where they live
      location TEXT NOT NULL,
      longitude REAL,
      latitude REAL,
      city TEXT NOT NULL,
      district TEXT NOT NULL,
      minAge INTEGER,
      maxAge INTEGER,
      -- with a comma before and after each
      tags TEXT NOT NULL
    ) WITHOUT ROWID`,
    `UPDATE groupListing SET longitude = ${coarse('longitude')}, latitude = ${coarse('latitude')}`,
  ],

  serve(app, ctx) {
    app.get('/group/search', (request) => {
      const asked = input(request, {
        joined: choice,
        isCreator: choice,
        keyword: upTo(100),
        categoryId: text,
        tags: upTo(200),
        minAge: whole,
        maxAge: whole,
        joinType: text,
        sortType: whole,
        ...placeAsked,
        ...paging,
      })
      // What somebody has made is among their own.
      const joined = asked.joined ?? (asked.isCreator || undefined)
      const place = placeOf(asked)
      const found = search(ctx.db, asked, {
        me: request.me,
        joined,
        owned: joined ? asked.isCreator : undefined,
        keyword: asked.keyword.trim(),
        category: categories.find(({ id }) => String(id) === asked.categoryId)?.name ?? '',
        tags: tagsIn(asked.tags),
        minAge: asked.minAge,
        maxAge: asked.maxAge,
        entry: asked.joinType === '' ? -1 : whole(asked.joinType),
        ...place,
        // One's own groups are wherever they are.
        city: joined ? '' : place.city,
        sort: joined ? Sort.New : asked.sortType,
      })
      return ok(found)
    })

    /** The nearest 100 that have a place. */
    app.get('/group/near', (request) => {
      const conditions = { ...anywhere, ...around(request), me: request.me, sort: Sort.Near }
      return ok(search(ctx.db, { pageNo: 1, pageSize: 100 }, conditions).result)
    })

    app.post('/group/create/pickup', reachesOthers, (request) => {
      const group = input(request, {
        name: name(20),
        avatar: (value) => (value === NO_PICTURE ? '' : ownPicture(value)),
        description: upTo(200),
        categoryId: whole,
        longitude: degrees,
        latitude: degrees,
        location: upTo(100),
        minAge: age,
        maxAge: age,
        tags: upTo(200),
        searchable: flag,
      })
      const isThere = (gid: string) => memberType(ctx.db, gid, request.me) !== undefined
      once(ctx.db, request, () => openGroup(ctx, request.me, group), isThere)
      return ok()
    })
  },
}

/** Yes, no, or not said. */
const choice: Check<boolean | undefined> = (value) =>
  value === undefined || value === '' ? undefined : flag(value)

const degrees: Check<number | null> = (value) => {
  if (value === undefined || value === null || value === '') return null
  const given = decimal(value)
  if (!Number.isFinite(given)) throw new Malformed('没有收到有效的位置')
  return given
}

const age: Check<number | null> = (value) => {
  const years = whole(value)
  if (years < 0 || years > 150) throw new Malformed('请输入有效的年龄')
  return years || null
}
