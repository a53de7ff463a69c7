import { relative } from 'node:path'
import type { Plugin } from 'vite'

/** Writes file and line into each `__AT__`, so that a log line tells where it comes from. */
export function callSite(root: string): Plugin {
  return {
    name: 'call-site',
    enforce: 'pre',
    transform(code, id) {
      const path = relative(root, id)
      if (!code.includes('__AT__') || path.startsWith('..') || id.includes('?')) return
      const marked = code
        .split('\n')
        .map((line, i) => line.replaceAll('__AT__', JSON.stringify(`at ${path}:${i + 1}`)))
        .join('\n')
      return { code: marked, map: null }
    },
  }
}
