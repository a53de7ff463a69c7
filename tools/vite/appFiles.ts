import type { Plugin, Rolldown } from 'vite'

/** Has each `import()` go through the app's own `importWhole`, and lists beside the first script what else there is. */
export function appFiles(src: string): Plugin {
  return {
    name: 'app-files',
    apply: 'build',
    enforce: 'pre',
    config: () => ({ build: { modulePreload: { polyfill: false, resolveDependencies } } }),
    load(id) {
      if (id !== '\0vite/preload-helper.js') return
      return `export { importWhole as __vitePreload, importThen as __vitePreloadThunk } from '${src}/base/appFiles'`
    },
    generateBundle(_, bundle) {
      const first = Object.values(bundle).find((file) => file.type === 'chunk' && file.isEntry)!
      // The small ones come first, and with them most pages.
      const others = Object.values(bundle)
        .filter((file) => /\.(js|css)$/.test(file.fileName) && file !== first)
        .sort((a, b) => size(a) - size(b))
        .map(({ fileName }) => fileName)
      const fileName = first.fileName.replace(/js$/, 'json')
      this.emitFile({ type: 'asset', fileName, source: JSON.stringify(others) })
    },
  }
}

const size = (file: Rolldown.OutputChunk | Rolldown.OutputAsset) =>
  (file.type === 'chunk' ? file.code : file.source).length

/** Vite names a file only where it needs others, too. */
const resolveDependencies = (file: string, others: string[], { hostType }: { hostType: 'html' | 'js' }) =>
  others.length || hostType === 'html' ? others : [file]
