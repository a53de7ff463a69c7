import { execFileSync } from 'node:child_process'
import { existsSync, readdirSync, renameSync, rmSync, statSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
const HOUR = 3600_000
const sources = ['index.html', 'package-lock.json', 'public', 'src', 'tools', 'vite.config.ts']

/** Builds the app unless what was built last is newer than all that it is made of. */
export function buildWhenStale() {
  const built = statSync(`${root}dist/index.html`, { throwIfNoEntry: false })?.mtimeMs ?? 0
  if (sources.every((source) => newest(root + source) < built)) return
  console.log('正在构建应用…')
  vite('production')
}

/** A process of its own: what the caller's is for, such as tests, changes nothing in the app. */
function vite(NODE_ENV: string, ...options: string[]) {
  const command = [`${root}node_modules/vite/bin/vite.js`, 'build', root, '--logLevel', 'warn', ...options]
  execFileSync(process.execPath, command, { env: { ...process.env, VITEST: '', NODE_ENV }, stdio: 'inherit' })
}

/**
 * The folder of an app to look at: built within a second or two, neither small nor compressed, and with Vue's
 * warnings. Each state of the sources has its own, so that nobody waits for it twice or loses it to somebody else.
 */
export function buildToLook(): string {
  const all = `${root}node_modules/.cache/look`
  const folder = `${all}/${Math.max(...sources.map((source) => newest(root + source)))}`
  if (existsSync(folder)) return folder
  const outDir = `${folder}-${process.pid}`
  vite('development', '--mode', 'look', '--minify', 'false', '--outDir', outDir)
  if (existsSync(folder)) rmSync(outDir, { recursive: true })
  else renameSync(outDir, folder)
  for (const name of readdirSync(all)) {
    const old = `${all}/${name}`
    if (statSync(old).mtimeMs < Date.now() - HOUR) rmSync(old, { recursive: true, force: true })
  }
  return folder
}

/** Folders count too: their time changes when a file in them goes. Tests don't. */
function newest(path: string): number {
  if (path.endsWith('.test.ts')) return 0
  const stat = statSync(path, { throwIfNoEntry: false })
  if (!stat) return 0
  if (!stat.isDirectory()) return stat.mtimeMs
  return Math.max(stat.mtimeMs, ...readdirSync(path).map((name) => newest(`${path}/${name}`)))
}
