import type { Plugin } from 'vite'

/** `import { Cell } from 'vant'` brings the component's styles along. */
export function vantStyles(): Plugin {
  return {
    name: 'vant-styles',
    apply: () => !process.env.VITEST,
    transform(code, id) {
      if (id.includes('node_modules')) return
      const styles = [...code.matchAll(/import \{([^}]+)\} from ['"]vant['"]/g)]
        .flatMap(([, names = '']) => names.split(','))
        .map((name) => name.trim().split(' as ')[0]!)
        .filter((name) => /^[A-Z]/.test(name))
        .map((name) => name.replace(/\B[A-Z]/g, (letter) => `-${letter}`).toLowerCase())
        .map((name) => `;import 'vant/es/${name}/style/index'`)
      return styles.length ? { code: code + styles.join(''), map: null } : undefined
    },
  }
}
