/*
 * Stores one frame, one effect and one guardian level for each user, and serves them to whoever
 * asks. A missing row is no error: it reads as nothing worn, or as no badge. The lists of ids
 * serve twice, as the choice shown to the app and as the check before a write. No route here
 * writes a badge level; that comes through the exported function, and the badge's name and picture
 * are worked out from the level when it is read.
 */
import type { Database } from 'libsql'
import type { Decorations, GuardianBadge } from '../src/api'
import { ok, Refusal } from './base/answers'
import { text } from './base/checks'
import { input } from './base/input'
import { first, run } from './base/sql'
import type { Feature } from './context'

/** What can be worn, by the ids that the app draws. */
const available = {
  frame: ['frame_gold', 'frame_silver', 'frame_rainbow', 'frame_heart'],
  effect: ['sparkle', 'glow', 'rainbow'],
}

/**
 * The index is the level, so level 3 reads 守护骑士. The empty first entry makes the names start at
 * level 1.
 */
const badgeNames = ['', '守护新星', '守护使者', '守护骑士', '守护之光', '守护传奇']

/** Frames and effects around portraits, and the badge that some people are given. */
export const decorations: Feature = {
  name: 'decorations',
  tables: [
    `CREATE TABLE decoration (
       userId TEXT PRIMARY KEY, frame TEXT NOT NULL DEFAULT '', effect TEXT NOT NULL DEFAULT ''
     );
     CREATE TABLE guardian (userId TEXT PRIMARY KEY, level INTEGER NOT NULL)`,
  ],

  serve(app, { db }) {
    app.get('/decorations/user', (request) => {
      const { userId } = input(request, { userId: text })
      const worn = first<{ frame: string; effect: string }>(
        db,
        'SELECT frame, effect FROM decoration WHERE userId = ?',
        userId,
      )
      const shown: Decorations = {
        currentAvatarFrame: worn?.frame ?? '',
        currentAvatarEffect: worn?.effect ?? '',
        availableFrames: available.frame,
        availableEffects: available.effect,
      }
      return ok(shown)
    })

    app.post('/decorations/equip', (request) => {
      const { decorationId, type } = input(request, { decorationId: text, type: text })
      // The type becomes a column name in the SQL below, where no placeholder can stand, so it has
      // to be one of these two words by then.
      if (type !== 'frame' && type !== 'effect') throw new Refusal(400, '没有这种装饰')
      // An empty id passes, because that is how a decoration is taken off.
      if (decorationId && !available[type].includes(decorationId)) throw new Refusal(400, '没有这件装饰')
      // Writes one column alone. A first row gets '' in the other column by default, and a later
      // write leaves the other as it was, so putting on a frame never takes off an effect.
      run(
        db,
        `INSERT INTO decoration (userId, ${type}) VALUES (?, ?)
         ON CONFLICT DO UPDATE SET ${type} = excluded.${type}`,
        request.me,
        decorationId,
      )
      return ok()
    })

    app.get('/decorations/guardian-badge', (request) => {
      const { userId } = input(request, { userId: text })
      const found = first<{ level: number }>(db, 'SELECT level FROM guardian WHERE userId = ?', userId)
      return ok(found && badge(found.level))
    })
  },

  forget(db, userId) {
    run(db, 'DELETE FROM decoration WHERE userId = ?', userId)
    run(db, 'DELETE FROM guardian WHERE userId = ?', userId)
  },
}

const badge = (level: number): GuardianBadge => ({
  level,
  icon: `/static/image/guardian-badges/${level}.png`,
  name: badgeNames[level]!,
  description: '感谢你一直守护身边的人',
})

/**
 * The user is the primary key, so a new level replaces the old one, even a higher one.
 */
export function giveGuardianBadge(db: Database, userId: string, level: number) {
  run(db, 'INSERT OR REPLACE INTO guardian VALUES (?, ?)', userId, level)
}
