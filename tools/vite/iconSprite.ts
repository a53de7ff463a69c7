import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const inDevelopment = '/static/icons.svg'
const moduleName = 'virtual:icon-sprite'
const list = new URL('../../src/components/iconNames.ts', import.meta.url)
const icons = new URL('../../node_modules/@tabler/icons/icons/', import.meta.url)

function drawing(name: string) {
  const solid = name.endsWith('-filled')
  return new URL(solid ? `filled/${name.slice(0, -7)}.svg` : `outline/${name}.svg`, icons)
}

/**
 * Makes one picture of all icons that `iconNames.ts` lists, so that none of them weighs on the scripts. The module
 * `virtual:icon-sprite` tells its address, which changes with the icons: phones keep it without asking again.
 */
export function iconSprite(): Plugin {
  let isBuild = false
  return {
    name: 'icon-sprite',
    configResolved(config) {
      isBuild = config.command === 'build'
    },
    configureServer(server) {
      server.middlewares.use(inDevelopment, (_, response) => {
        response.setHeader('content-type', 'image/svg+xml')
        response.end(sprite())
      })
    },
    resolveId: (id) => (id === moduleName ? id : undefined),
    load(id) {
      if (id !== moduleName) return
      if (!isBuild) return `export default '${inDevelopment}'`
      const file = this.emitFile({ type: 'asset', name: 'icons.svg', source: sprite() })
      return `export default import.meta.ROLLUP_FILE_URL_${file}`
    },
  }
}

function sprite() {
  const names = [...readFileSync(list, 'utf8').matchAll(/'([\w-]+)'/g)].map(([, name]) => name!)
  const symbols = names.map((name) => {
    const [, shapes = ''] = /<svg[^>]*>([\s\S]*)<\/svg>/.exec(readFileSync(drawing(name), 'utf8')) ?? []
    const drawn = shapes.replace(/<path stroke="none" d="M0 0h24v24H0z"[^>]*>/, '').replace(/\s*\n\s*/g, '')
    return `<symbol id="${name}" viewBox="0 0 24 24">${drawn}</symbol>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg">${symbols.join('')}</svg>`
}
