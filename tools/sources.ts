import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

/** The project's own code, by its place; what tests alone use is left out. */
export function sources(...folders: string[]): Map<string, string> {
  const files = folders.flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' }).map((file) => join(folder, file)),
  )
  const own = files.filter((file) => /\.(ts|vue)$/.test(file) && !/\.test\.ts$|\/test[A-Z]/.test(file))
  return new Map(own.map((file) => [file, readFileSync(join(root, file), 'utf8')]))
}
