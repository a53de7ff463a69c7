import type { Plugin } from 'vite'

/** With this as its first line, which vite would put another one above, browsers compile a script while it loads. */
const HINT = '//# allFunctionsCalledOnLoad\n'

export const compileEarly = (): Plugin => ({
  name: 'compile-early',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle)) if (file.type === 'chunk') file.code = HINT + file.code
    },
  },
})
