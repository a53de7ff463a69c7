import type { Database } from 'libsql'
import type { BarPrivacy } from '../../src/api'
import { ok } from '../base/answers'
import { type Check, flag } from '../base/checks'
import { input } from '../base/input'
import { first, run } from '../base/sql'
import type { Feature } from '../context'

const open: BarPrivacy = {
  profilePublic: true,
  followedBarsPublic: true,
  postsPublic: true,
  followingPublic: true,
}

/** What others may see of somebody's life in the bars. */
export const barPrivacy: Feature = {
  name: 'barPrivacy',
  tables: ['CREATE TABLE barPrivacy (userId TEXT PRIMARY KEY, settings TEXT NOT NULL) WITHOUT ROWID'],

  serve(app, { db }) {
    app.get('/bbs/user/settings', (request) => ok(privacyOf(db, request.me)))

    app.post('/bbs/user/settings', (request) => {
      const now = privacyOf(db, request.me)
      const kept = (name: keyof BarPrivacy): Check<boolean> => {
        return (value) => (value === undefined ? now[name] : flag(value))
      }
      const settings = input(request, {
        profilePublic: kept('profilePublic'),
        followedBarsPublic: kept('followedBarsPublic'),
        postsPublic: kept('postsPublic'),
        followingPublic: kept('followingPublic'),
      })
      run(db, 'INSERT OR REPLACE INTO barPrivacy VALUES (?, ?)', request.me, JSON.stringify(settings))
      return ok(settings)
    })
  },
}

function privacyOf(db: Database, userId: string): BarPrivacy {
  const row = first<{ settings: string }>(db, 'SELECT settings FROM barPrivacy WHERE userId = ?', userId)
  return { ...open, ...(row && JSON.parse(row.settings)) }
}

/** Whether `reader` may see this of somebody; nothing, where the whole profile is private. */
export function isPublic(db: Database, reader: string, userId: string, what: keyof BarPrivacy) {
  const settings = reader === userId ? open : privacyOf(db, userId)
  return settings.profilePublic && settings[what]
}
