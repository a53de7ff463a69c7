import { readdirSync } from 'node:fs'
import { readFile, stat, writeFile } from 'node:fs/promises'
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
    async writeBundle({ dir = 'dist' }, bundle) {
      const files = readdirSync(dir, { recursive: true, encoding: 'utf8' })
      const texts = files
        .filter((file) => /\.(js|css|html|svg|json)$/.test(file))
        .map((file) => join(dir, file))
      await Promise.all(texts.map(compressed))

      const first = new Set<string>()
      const add = (name: string) => {
        const chunk = bundle[name]
        if (chunk?.type !== 'chunk' || first.has(name)) return
        first.add(name)
        chunk.imports.forEach(add)
      }
      for (const chunk of Object.values(bundle)) {
        if (chunk.type !== 'chunk') continue
        const opensWithApp = chunk.isEntry || chunk.facadeModuleId?.endsWith('/pages/chat/index.vue')
        if (opensWithApp) add(chunk.fileName)
      }
      const sizes = await Promise.all(
        [...first].map(async (name) => (await stat(join(dir, `${name}.gz`))).size),
      )
      const total = sizes.reduce((sum, size) => sum + size, 0)
      logger.info(`first screen: ${(total / 1000).toFixed(1)} kB of compressed script`)
    },
  }
}

async function compressed(file: string) {
  const data = await readFile(file)
  const [small, older] = await Promise.all([
    promisify(brotliCompress)(data),
    promisify(gzip)(data, { level: 9 }),
  ])
  await Promise.all([writeFile(`${file}.br`, small), writeFile(`${file}.gz`, older)])
}
