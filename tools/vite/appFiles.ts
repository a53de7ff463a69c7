import { readdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin, Rolldown } from 'vite'

/** Has each `import()` go through the app's own `importWhole`, and lists beside the first script what else there is. */
export function appFiles(src: string): Plugin {
  let publicDir: string
  return {
    name: 'app-files',
    apply: 'build',
    enforce: 'pre',
    config: () => ({ build: { modulePreload: { polyfill: false, resolveDependencies } } }),
    configResolved: (config) => void ({ publicDir } = config),
    load(id) {
      if (id !== '\0vite/preload-helper.js') return
      return `export { importWhole as __vitePreload, importThen as __vitePreloadThunk } from '${src}/base/appFiles'`
    },
    generateBundle(_, bundle) {
      const first = Object.values(bundle).find((file) => file.type === 'chunk' && file.isEntry)!
      const others = Object.values(bundle)
        .filter((file) => /\.(js|css)$/.test(file.fileName) && file !== first)
        .map((file) => ({ name: file.fileName, size: sizeOf(file) }))
      const fileName = first.fileName.replace(/js$/, 'json')
      const source = JSON.stringify(inParts([...others, ...pictures(publicDir)]))
      this.emitFile({ type: 'asset', fileName, source })
    },
  }
}

interface File {
  name: string
  size: number
}

/** On a bad line each request costs more than a small file: some come at once, and leave room for what is tapped. */
const AT_ONCE = 4
const PART = 32_000

/** The small ones come first, and with them most pages. */
function inParts(files: File[]) {
  const parts: string[][] = []
  let room = 0
  for (const { name, size } of files.sort((a, b) => a.size - b.size)) {
    if (size > room || parts.at(-1)!.length === AT_ONCE) {
      parts.push([])
      room = PART
    }
    parts.at(-1)!.push(name)
    room -= size
  }
  return parts
}

/** What pages are drawn with. */
const pictures = (publicDir: string): File[] =>
  readdirSync(join(publicDir, 'static'), { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(png|svg|gif)$/.test(file))
    .map((file) => ({ name: `static/${file}`, size: statSync(join(publicDir, 'static', file)).size }))

const sizeOf = (file: Rolldown.OutputChunk | Rolldown.OutputAsset) =>
  (file.type === 'chunk' ? file.code : file.source).length

/** Vite names a file only where it needs others, too. */
const resolveDependencies = (file: string, others: string[], { hostType }: { hostType: 'html' | 'js' }) =>
  others.length || hostType === 'html' ? others : [file]
