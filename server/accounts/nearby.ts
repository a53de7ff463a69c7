/*
 * Answers who has looked around near a place in the last seven days, and records the asker's own
 * position on the way. The table holds one coarse position for each user; a query narrows the
 * candidates by latitude, and the distance is then worked out in code. Deleting the position, by
 * request or on closing the account, takes the user out of the results.
 */
import type { Database } from 'libsql'
import type { NearbyPerson } from '../../src/api'
import { ok } from '../base/answers'
import { all, run } from '../base/sql'
import type { Feature } from '../context'
import { blockedIds, blockerIds } from '../im/rights'
import type { Spot } from '../places/places'
import { around, coarse, roughDistance } from '../places/searchPlace'

type Found = Omit<NearbyPerson, 'distance'> & { longitude: number; latitude: number }

/** People who looked around them lately, nearest first. Whoever looks can be found too. */
export const nearby: Feature = {
  name: 'nearby',
  tables: [
    `
    CREATE TABLE IF NOT EXISTS position (
      userId TEXT PRIMARY KEY, longitude REAL NOT NULL, latitude REAL NOT NULL, time INTEGER NOT NULL
    )`,
    `UPDATE position SET longitude = ${coarse('longitude')}, latitude = ${coarse('latitude')}`,
  ],

  serve(app, ctx) {
    app.get('/user/info/near', (request) => {
      const me = request.me
      const { here, within } = around(request)
      keepPosition(ctx.db, me, here)
      // A degree of latitude is about 111 km, so a radius of 11.1 gives a band of 0.1 degrees to
      // either side. Longitude isn't limited here; the filter on distance below does that. The ids
      // to leave out go in as one JSON list, whatever their number.
      const others = all<Found>(
        ctx.db,
        `SELECT userId, displayName, portrait AS avatar, gender, longitude, latitude,
         ifnull(profile ->> 'signature', '') AS need, ifnull(profile ->> 'tags', '') AS supply
       FROM position JOIN user ON user.id = userId
       WHERE userId NOT IN (SELECT value FROM json_each(?)) AND deleted = 0 AND time > ? AND latitude BETWEEN ? AND ?`,
        JSON.stringify([me, ...blockedIds(ctx.db, me), ...blockerIds(ctx.db, me)]),
        Date.now() - 7 * 24 * 3600_000,
        here.latitude - within / 111,
        here.latitude + within / 111,
      )
      // Taking the coordinates out of each row keeps them out of the answer, which tells only a
      // rough distance.
      const people = others
        .map(({ longitude: x, latitude: y, ...person }) => ({
          ...person,
          distance: roughDistance(here, { longitude: x, latitude: y }),
        }))
        .filter((person) => person.distance <= within)
        .sort((a, b) => a.distance - b.distance)
      return ok(people.slice(0, 200) satisfies NearbyPerson[])
    })

    /** Nobody finds the user any more, until they look around again. */
    app.delete('/user/info/near', (request) => {
      run(ctx.db, 'DELETE FROM position WHERE userId = ?', request.me)
      return ok()
    })
  },

  forget: (db, userId) => run(db, 'DELETE FROM position WHERE userId = ?', userId),
}

/**
 * The user's id is the primary key, so a new position replaces the old one and its time.
 */
export function keepPosition(db: Database, userId: string, { longitude, latitude }: Spot, time = Date.now()) {
  const sql = `INSERT OR REPLACE INTO position VALUES (?, ${coarse('?')}, ${coarse('?')}, ?)`
  run(db, sql, userId, longitude, latitude, time)
}
