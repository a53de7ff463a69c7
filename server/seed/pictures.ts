import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Context } from '../context'
import { uploadsFolder } from '../uploads'

/** Puts a drawn picture among the uploads and answers its address. */
export function addPicture({ dataDir }: Pick<Context, 'dataDir'>, name: string, svg: string) {
  const folder = uploadsFolder(dataDir)
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, name), svg)
  return `/files/${name}`
}
