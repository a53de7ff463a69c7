import { expect, test } from 'vitest'
import { firstScript } from '../tools/vite/compress'

test('the first list costs little script, however many features there are', () => {
  const kB = firstScript('dist')
  // What to do about it stands in docs/architecture.md, under "The first list".
  expect(kB).toBeGreaterThan(50)
  expect(kB).toBeLessThan(104)
})
