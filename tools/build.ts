import { execFileSync } from 'node:child_process'
import { existsSync, readdirSync, statSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { CannotStart } from '../server/base/cannotStart'
import { removeOld } from './vite/whole'

const root = fileURLToPath(new URL('..', import.meta.url))
const sources = [
  'index.html',
  'package.json',
  'package-lock.json',
  'public',
  'src',
  'tools',
  'vite.config.ts',
]

/** Builds the app unless all that it is made of is older than the beginning of the last build. */
export function buildWhenStale() {
  const built = statSync(`${root}dist/index.html`, { throwIfNoEntry: false })?.mtimeMs ?? 0
  if (sources.every((source) => newest(root + source) < built)) return
  console.log('正在构建应用…')
  vite('production')
}

/** A process of its own: what the caller's is for, such as tests, changes nothing in the app. */
function vite(NODE_ENV: string, ...options: string[]) {
  // The usual loader writes into `node_modules`, where a start with sudo would leave what nobody else can change.
  const native = ['--import', 'tsx', 'node_modules/vite/bin/vite.js', 'build', '--configLoader', 'native']
  const env = { ...process.env, VITEST: '', NODE_ENV }
  try {
    // Vite would refuse a second build meanwhile, but each has a folder of its own (`whole`).
    execFileSync(process.execPath, [...native, '--bypass-lock', '--logLevel', 'warn', ...options], {
      cwd: root,
      env,
      stdio: 'inherit',
    })
  } catch (error) {
    // Somebody pressed Ctrl-C.
    if ((error as { signal?: string }).signal === 'SIGINT') process.exit(130)
    throw new CannotStart('应用没有构建成功，原因见上。')
  }
}

/**
 * The folder of an app to look at: built within a second or two, neither small nor compressed, and with Vue's
 * warnings. Each state of the sources has its own, so that nobody waits for it twice or loses it to somebody else.
 */
export function buildToLook(): string {
  const all = `${root}node_modules/.cache/look`
  const folder = `${all}/${Math.max(...sources.map((source) => newest(root + source)))}`
  if (existsSync(folder)) return folder
  vite('development', '--mode', 'look', '--minify', 'false', '--outDir', folder)
  removeOld(all)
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
