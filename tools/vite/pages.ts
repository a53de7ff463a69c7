import { existsSync } from 'node:fs'
import type { Plugin } from 'vite'
import { routes } from '../../src/app/routes.ts'

const name = 'virtual:pages'
const id = `\0${name}`

/** Finds the file of each route, so that pages need no registering and load one by one. */
export function pages(src: string): Plugin {
  return {
    name: 'pages',
    resolveId: (wanted) => (wanted === name ? id : undefined),
    load(wanted) {
      if (wanted !== id) return
      // The first page comes with the app itself.
      const there = routes.slice(1).filter(({ path }) => existsSync(`${src}/${path}.vue`))
      return `export default {${there.map(({ path }) => `'${path}': () => import('/src/${path}.vue')`).join()}}`
    },
    configureServer(server) {
      const changed = (file: string) => {
        const module = server.moduleGraph.getModuleById(id)
        if (module && file.startsWith(`${src}/pages/`)) server.reloadModule(module)
      }
      server.watcher.on('add', changed).on('unlink', changed)
    },
  }
}
