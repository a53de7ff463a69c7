/*
 * Runs real Vite builds in temporary folders to see what the `whole` plugin makes of the output
 * folder. `project` gives a folder and a `make` that builds it with hooks of the test's choosing,
 * and the tests then compare names, contents and file times after several builds in a row, each
 * resting on what the one before left.
 */
import { mkdtempSync, readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, type Plugin } from 'vite'
import { expect, test } from 'vitest'
import { whole } from '../tools/vite/whole'

function project() {
  const root = mkdtempSync(join(tmpdir(), 'build-'))
  const outDir = join(root, 'dist')
  const make = (page: string, hooks: Partial<Plugin> = {}) => {
    writeFileSync(join(root, 'index.html'), page)
    const plugins = [{ name: 'last', ...hooks }, whole()]
    return build({ root, configFile: false, logLevel: 'silent', plugins, build: { outDir } })
  }
  return { root, outDir, make }
}

test('a build that is cut short leaves the app that was there, one that ends is as old as its beginning', async () => {
  const { root, outDir, make } = project()
  // Vite calls `writeBundle` when the files have been written, so this build fails as late as it
  // can. Neither a part of it nor a folder of its own may remain.
  const isFull = {
    writeBundle() {
      throw new Error('the disk is full')
    },
  }
  await expect(make('half', isFull)).rejects.toThrow('full')
  expect(readdirSync(root)).toEqual(['index.html'])
  await make('first')
  await expect(make('half', isFull)).rejects.toThrow('full')
  expect(readdirSync(root)).toEqual(['dist', 'index.html'])
  expect(readFileSync(join(outDir, 'index.html'), 'utf8')).toContain('first')
  // Saved while the app is built, it may not be in it.
  const source = join(root, 'source.ts')
  // Written as the build starts, the source must be newer than the finished page, so the page
  // can't carry the time at which the build ended.
  await make('second', { buildStart: () => writeFileSync(source, '') })
  expect(statSync(join(outDir, 'index.html')).mtimeMs).toBeLessThan(statSync(source).mtimeMs)
  expect(readFileSync(join(outDir, 'index.html'), 'utf8')).toContain('second')
})

test('what a build no longer has stays for a week, for windows that are still open', async () => {
  const { outDir, make } = project()
  const makeWith = (fileName: string) =>
    make('', {
      generateBundle() {
        this.emitFile({ type: 'asset', fileName: `assets/${fileName}`, source: '' })
      },
    })
  const age = (name: string, days: number) => {
    // `utimesSync` takes seconds, `Date.now()` gives milliseconds.
    const time = Date.now() / 1000 - days * 24 * 3600
    utimesSync(join(outDir, name), time, time)
  }
  await makeWith('first.js')
  await makeWith('second.js')
  expect(readdirSync(join(outDir, 'assets'))).toEqual(['first.js', 'second.js'])
  // Built long ago, the second one is replaced only now.
  age('assets/first.js', 10)
  age('index.html', 10)
  age('assets/second.js', 9)
  await makeWith('third.js')
  // The week counts from when a file was replaced. `first.js` was replaced ten days ago and goes.
  // `second.js` was in use until this build, so its nine days don't count, and it outlasts the
  // fourth build too.
  expect(readdirSync(join(outDir, 'assets'))).toEqual(['second.js', 'third.js'])
  await makeWith('fourth.js')
  expect(readdirSync(join(outDir, 'assets'))).toEqual(['fourth.js', 'second.js', 'third.js'])
})
