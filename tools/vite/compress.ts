import { readdirSync, readFileSync, statSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, gzip } from 'node:zlib'
import type { Logger, Plugin } from 'vite'

/** Puts compressed copies beside the built files, and tells how much script the first screen loads. */
export function compress(): Plugin {
  let logger: Logger
  return {
    name: 'compress',
    apply: (_, { command, mode }) => command === 'build' && mode === 'production',
    configResolved: (config) => void (logger = config.logger),
    async writeBundle({ dir = 'dist' }) {
      const files = readdirSync(dir, { recursive: true, encoding: 'utf8' })
      const texts = files
        // A deployment changes its settings, and a compressed copy of them would stay as it was.
        .filter((file) => /\.(js|css|html|svg|json)$/.test(file) && file !== 'settings.js')
        .map((file) => join(dir, file))
      await Promise.all(texts.map(compressed))
      logger.info(`first list: ${firstScript(dir)} kB of compressed script`)
    },
  }
}

/** How many kB of script the built app loads before it shows its first list. */
export function firstScript(dir: string) {
  const scripts = readFileSync(join(dir, 'index.html'), 'utf8').match(/assets\/[^"]+\.js/g) ?? []
  const bytes = scripts.reduce((sum, name) => sum + statSync(join(dir, `${name}.br`)).size, 0)
  return Math.round(bytes / 100) / 10
}

async function compressed(file: string) {
  const data = await readFile(file)
  const [small, older] = await Promise.all([
    promisify(brotliCompress)(data),
    promisify(gzip)(data, { level: 9 }),
  ])
  await Promise.all([writeFile(`${file}.br`, small), writeFile(`${file}.gz`, older)])
}
