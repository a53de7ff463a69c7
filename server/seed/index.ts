import type { Context } from '../context'
import { setVersion, transaction, versionOf } from '../base/database'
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
  if (versionOf(ctx.db)) return
  transaction(ctx.db, () => {
    scenes[name](ctx)
    setVersion(ctx.db)
  })
}
