import type { Context } from '../context'
import { transaction } from '../base/database'
import { readAsFarAsKnown } from '../receipts/readings'
import { empty } from './empty'
import { friends } from './friends'
import { many } from './many'

/** What a new data file begins with. */
const scenes = { friends, many, empty }

export type SceneName = keyof typeof scenes

export const sceneNames = Object.keys(scenes)

export const isScene = (name: string): name is SceneName => Object.hasOwn(scenes, name)

/** Fills a new database; one that was filled before is left as its users made it, and the answer is false. */
export function seed(ctx: Context, name: SceneName): boolean {
  const [{ user_version: filled }] = ctx.db.pragma('user_version') as [{ user_version: number }]
  if (filled) return false
  transaction(ctx.db, () => {
    scenes[name](ctx)
    readAsFarAsKnown(ctx.db)
    ctx.db.pragma('user_version = 1')
  })
  return true
}
