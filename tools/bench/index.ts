import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { startServer } from '../../server/app'
import { buildWhenStale } from '../build'
import { badLine } from './badLine'
import { bars } from './bars'
import { commissionFigures } from './commissions'
import { company } from './company'
import { feed } from './feed'
import { groupPage } from './groupPage'
import { longLists } from './longLists'
import { manyChats } from './manyChats'
import { overHttp } from './overHttp'
import { photos } from './photos'
import { search } from './search'
import { starts } from './starts'
import { talk } from './talk'

/**
 * Measures the built app as its users see it: all, or what is named, as in `npm run bench -- starts talk`.
 * `--slowdown 4`: on phones with a processor four times slower.
 */
const { values, positionals: named } = parseArgs({
  options: { slowdown: { type: 'string', default: '1' } },
  allowPositionals: true,
})
const slowdown = Number(values.slowdown)

const dataDir = mkdtempSync(join(tmpdir(), 'bench-'))
const measures: Record<string, (url: string) => Promise<object>> = {
  starts: (url) => starts(url, slowdown),
  badLine: (url) => badLine(url, slowdown),
  talk: (url) => talk(url, slowdown),
  overHttp: (url) => overHttp(url, slowdown),
  search: (url) => search(url, slowdown),
  photos: (url) => photos(url, slowdown),
  bars: (url) => bars(url, slowdown),
  feed: (url) => feed(url, slowdown),
  groupPage: (url) => groupPage(url, dataDir, slowdown),
  longLists: (url) => longLists(url, dataDir, slowdown),
  manyChats: () => manyChats(slowdown),
  company: (url) => company(url, dataDir, slowdown),
  commissions: commissionFigures,
}
const names = Object.keys(measures)
const unknown = named.filter((name) => !names.includes(name))
if (unknown.length) {
  console.error(`There is no ${unknown.join(', ')}. What can be measured: ${names.join(' ')}`)
  process.exit(1)
}

buildWhenStale()
const server = await startServer({ port: 0, dataDir, scene: 'many' })
try {
  for (const name of named.length ? named : names) {
    console.log(name, JSON.stringify(await measures[name]!(server.url)))
  }
} finally {
  await server.close()
  rmSync(dataDir, { recursive: true })
}
