import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

/** `import { Cell } from 'vant'` brings the component's styles along. */
export function vantStyles(): Plugin {
  return {
    name: 'vant-styles',
    apply: () => !process.env.VITEST,
    transform(code, id) {
      if (id.includes('node_modules')) return
      const names = [...code.matchAll(/import \{([^}]+)\} from ['"]vant['"]/g)]
        .flatMap(([, list = '']) => list.split(','))
        .map((name) => name.trim().split(' as ')[0]!)
        .filter((name) => /^[A-Z]/.test(name))
      const styles = new Set(names.flatMap(stylesOf))
      return styles.size ? { code: code + [...styles].join(''), map: null } : undefined
    },
  }
}

/** Vant lists them by the component's folder, its own parts' included. */
function stylesOf(component: string) {
  const folder = component.replace(/\B[A-Z]/g, (letter) => `-${letter}`).toLowerCase()
  const list = new URL(`../../node_modules/vant/es/${folder}/style/index.mjs`, import.meta.url)
  return [...readFileSync(list, 'utf8').matchAll(/"(.+\.css)"/g)].map(
    ([, file = '']) => `;import '${new URL(file, `http://x/vant/es/${folder}/style/`).pathname.slice(1)}'`,
  )
}
