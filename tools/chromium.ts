import { execFileSync } from 'node:child_process'
import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  writeFileSync,
} from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { brotliDecompressSync } from 'node:zlib'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const ON_A_MAC = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'

/** Brings Chromium and the libraries it needs inside a package. Later versions don't run on Node.js 20. */
const PACKAGE = '@sparticuz/chromium@147.0.0'
const cache = fileURLToPath(new URL('../node_modules/.cache/chromium', import.meta.url))

/**
 * What its address bar could show takes as much of the processor as the app. The others would ask the network for
 * something; the driver names them as well, and this list takes the place of its own.
 */
const WITHOUT = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'AimEnabled',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PreconnectToSearch',
]

/** What a test needs no browser to do: it talks to this machine alone. */
const args = [
  '--disable-gpu',
  `--disable-features=${WITHOUT}`,
  '--disable-quic',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  // a camera and a microphone that the browser plays
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
  // Two windows find each other without a network.
  '--allow-loopback-in-peer-connection',
]

/**
 * How to launch the Chromium that `CHROMIUM` names or that is installed; else one is installed for the tests
 * alone.
 */
export function findChromium() {
  const { env } = process
  const candidates = (env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
  const installed = env.CHROMIUM || [...candidates, ON_A_MAC].find(isExecutable)
  if (installed) return { executablePath: installed, args }
  const executablePath = join(cache, 'chromium')
  if (!existsSync(executablePath)) install(executablePath)
  return { executablePath, args, env: { ...env, LD_LIBRARY_PATH: join(cache, 'lib') } }
}

function isExecutable(path: string) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

function install(executablePath: string) {
  if (`${process.platform} ${process.arch}` !== 'linux x64') {
    throw new Error('No Chromium found. Name yours, as in CHROMIUM=/path/to/chrome npm test')
  }
  console.log('No Chromium found: installing one for the browser tests.')
  mkdirSync(cache, { recursive: true })
  execFileSync('npm', ['install', '--prefix', cache, '--no-audit', '--no-fund', PACKAGE], {
    stdio: 'inherit',
  })
  const packed = (name: string) =>
    brotliDecompressSync(readFileSync(join(cache, 'node_modules/@sparticuz/chromium/bin', name)))
  execFileSync('tar', ['-x', '-C', cache], { input: packed('al2023.tar.br') })
  // Under its name only when it is whole.
  writeFileSync(`${executablePath}.part`, packed('chromium.br'), { mode: 0o755 })
  renameSync(`${executablePath}.part`, executablePath)
}
