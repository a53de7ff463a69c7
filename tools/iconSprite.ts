import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const file = 'static/icons.svg'
const list = new URL('../src/components/iconNames.ts', import.meta.url)
const icons = new URL('../node_modules/@tabler/icons/icons/', import.meta.url)

function drawing(name: string) {
  const solid = name.endsWith('-filled')
  return new URL(solid ? `filled/${name.slice(0, -7)}.svg` : `outline/${name}.svg`, icons)
}

/** Makes one picture of all icons that `iconNames.ts` lists, so that none of them weighs on the scripts. */
export function iconSprite(): Plugin {
  return {
    name: 'icon-sprite',
    configureServer(server) {
      server.middlewares.use(`/${file}`, (_, response) => {
        response.setHeader('content-type', 'image/svg+xml')
        response.end(sprite())
      })
    },
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: file, source: sprite() })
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
