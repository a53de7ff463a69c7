import { mkdtempSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, type Plugin } from 'vite'
import { expect, test } from 'vitest'
import { whole } from '../tools/vite/whole'

test('a build that is cut short leaves the app that was there, one that ends is as old as its beginning', async () => {
  const root = mkdtempSync(join(tmpdir(), 'build-'))
  const outDir = join(root, 'dist')
  const make = (page: string, hooks: Partial<Plugin> = {}) => {
    writeFileSync(join(root, 'index.html'), page)
    const plugins = [{ name: 'last', ...hooks }, whole()]
    return build({ root, configFile: false, logLevel: 'silent', plugins, build: { outDir } })
  }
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
  await make('second', { buildStart: () => writeFileSync(source, '') })
  expect(statSync(join(outDir, 'index.html')).mtimeMs).toBeLessThan(statSync(source).mtimeMs)
  expect(readFileSync(join(outDir, 'index.html'), 'utf8')).toContain('second')
})
