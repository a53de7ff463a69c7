import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { firstScript } from '../tools/vite/compress'

test('the first list costs little script, however many features there are', () => {
  const kB = firstScript('dist')
  // What to do about it stands in docs/architecture.md, under "The first list".
  expect(kB).toBeGreaterThan(50)
  expect(kB).toBeLessThan(104)
})

test('what fetches scripts is the app’s own, and not vite’s, after which Safari never asks for a lost one again', () => {
  const [script] = /assets\/[^"]+\.js/.exec(readFileSync('dist/index.html', 'utf8'))!
  expect(readFileSync(`dist/${script}`, 'utf8')).not.toContain('vite:preloadError')
})
