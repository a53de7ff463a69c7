import { readdirSync, statSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
const sources = ['index.html', 'package-lock.json', 'public', 'src', 'tools', 'vite.config.ts']

/** Builds the app unless what was built last is newer than all that it is made of. */
export async function buildWhenStale() {
  const built = statSync(`${root}dist/index.html`, { throwIfNoEntry: false })?.mtimeMs ?? 0
  if (sources.every((source) => newest(root + source) < built)) return
  console.log('正在构建应用…')
  const { build } = await import('vite')
  await build({ root, logLevel: 'warn' })
}

/** Folders count too: their time changes when a file in them goes. */
function newest(path: string): number {
  const stat = statSync(path, { throwIfNoEntry: false })
  if (!stat) return 0
  if (!stat.isDirectory()) return stat.mtimeMs
  return Math.max(stat.mtimeMs, ...readdirSync(path).map((name) => newest(`${path}/${name}`)))
}
