import type { Context } from '../context'
import { transaction } from '../database'
import { first } from '../sql'
import { empty } from './empty'
import { friends } from './friends'
import { many } from './many'

/** What a new data file begins with. */
const scenes = { friends, many, empty }

export type SceneName = keyof typeof scenes

export const sceneNames = Object.keys(scenes)

export const isScene = (name: string): name is SceneName => Object.hasOwn(scenes, name)

/** Fills a new database; one that was filled before is left as its users made it. */
export function seed(ctx: Context, name: SceneName) {
  if (first<{ user_version: number }>(ctx.db, 'PRAGMA user_version')!.user_version) return
  transaction(ctx.db, () => {
    scenes[name](ctx)
    ctx.db.exec('PRAGMA user_version = 1')
  })
}
