import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'
import { expect, test } from 'vitest'
import { whole } from '../tools/vite/whole'

test('a build that is cut short leaves the app that was there', async () => {
  const root = mkdtempSync(join(tmpdir(), 'build-'))
  const outDir = join(root, 'dist')
  const make = (page: string, writeBundle = () => {}) => {
    writeFileSync(join(root, 'index.html'), page)
    const plugins = [{ name: 'last', writeBundle }, whole()]
    return build({ root, configFile: false, logLevel: 'silent', plugins, build: { outDir } })
  }
  const isFull = () => {
    throw new Error('the disk is full')
  }
  await expect(make('half', isFull)).rejects.toThrow('full')
  expect(readdirSync(root)).toEqual(['index.html'])
  await make('first')
  await expect(make('half', isFull)).rejects.toThrow('full')
  expect(readdirSync(root)).toEqual(['dist', 'index.html'])
  expect(readFileSync(join(outDir, 'index.html'), 'utf8')).toContain('first')
  await make('second')
  expect(readFileSync(join(outDir, 'index.html'), 'utf8')).toContain('second')
})
