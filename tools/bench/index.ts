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

/** Measures the built app as its users see it. `--slowdown 4`: on phones with a processor four times slower. */
const { values } = parseArgs({ options: { slowdown: { type: 'string', default: '1' } } })
const slowdown = Number(values.slowdown)

buildWhenStale()
const dataDir = mkdtempSync(join(tmpdir(), 'bench-'))
const server = await startServer({ port: 0, dataDir, scene: 'many' })
try {
  const { jsKB, cssKB, ...times } = await starts(server.url, slowdown)
  const figures = {
    ...times,
    ...(await badLine(server.url, slowdown)),
    ...(await talk(server.url, slowdown)),
    ...(await overHttp(server.url, slowdown)),
    ...(await search(server.url, slowdown)),
    ...(await photos(server.url, slowdown)),
    ...(await bars(server.url, slowdown)),
    ...(await feed(server.url, slowdown)),
    ...(await groupPage(server.url, dataDir, slowdown)),
    ...(await longLists(server.url, dataDir, slowdown)),
    ...(await manyChats(slowdown)),
    ...(await company(server.url, dataDir, slowdown)),
    ...(await commissionFigures()),
  }
  console.log(JSON.stringify({ ...figures, jsKB, cssKB }))
} finally {
  await server.close()
  rmSync(dataDir, { recursive: true })
}
