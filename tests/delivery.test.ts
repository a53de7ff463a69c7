import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { startServer } from '../server/app'

it('hands the built app over compressed; a browser keeps what never changes and asks again for the rest', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'tessaly-'))
  const { url, close } = await startServer({ port: 0, dataDir, scene: 'empty' })
  const load = async (path: string) => {
    const { headers } = await fetch(url + path, { headers: { 'accept-encoding': 'gzip, deflate, br' } })
    return [headers.get('content-encoding'), headers.get('cache-control')]
  }
  const html = await (await fetch(url)).text()
  const script = /src="(\/assets\/[^"]+\.js)"/.exec(html)![1]!
  expect(await load('/')).toEqual(['br', 'no-cache'])
  expect(await load(script)).toEqual(['br', 'public, max-age=31536000, immutable'])
  expect(await load('/static/logo.png')).toEqual([null, 'public, max-age=3600'])
  await close()
  rmSync(dataDir, { recursive: true })
})
