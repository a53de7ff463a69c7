// @vitest-environment node
import { dirname, join } from 'node:path'
import { expect, it } from 'vitest'
import { sources } from '../tools/sources'

/** From the top down: what stands in one line imports neither the others there nor what stands above. */
const order = [
  ['pages'],
  ['components'],
  ['app'],
  ['store'],
  ['services'],
  ['im', 'api'],
  ['cvk'],
  ['native'],
]
const floors = [...order, ['host'], ['base']]
const floorOf = (file: string) => floors.findIndex((rooms) => rooms.includes(file.split('/')[1]!))

/** What the server runs of the app's code. Of `src/api` it takes the types of its answers. */
const shared = [
  'src/base/complaintReasons.ts',
  'src/base/isolated.ts',
  'src/base/longFields.ts',
  'src/base/mergedList.ts',
  'src/base/pictureSize.ts',
  'src/base/recordIn.ts',
  'src/base/stickers.ts',
  'src/base/version.ts',
  'src/base/withdrawalFee.ts',
  'src/cvk/messages/conferenceCommands.ts',
  'src/cvk/messages/contentTypes.ts',
  'src/im/publicRooms.ts',
  'src/native/calls/protocol.ts',
  'src/native/im/keepBoth.ts',
  'src/native/im/mergedSetting.ts',
  'src/native/im/protocol.ts',
  'src/services/letterPortrait.ts',
]

interface Import {
  from: string
  to: string
  /** gone when the code runs */
  isType: boolean
  /** only when it is needed, so that it closes no circle */
  isLater: boolean
}

const pattern = /^\s*(?:import|export)\s+(type\s)?(?:[^'"`;]*?\sfrom\s+)?'([^']+)'|\bimport\('([^']+)'\)/gm

const files = sources('src', 'server')
const imports = [...files].flatMap(([from, text]) =>
  [...text.matchAll(pattern)].map(([, type, now, later]): Import => {
    return { from, to: resolve(from, now ?? later!), isType: !!type, isLater: !now }
  }),
)

/** A file of ours by its place, a package by its name. */
function resolve(from: string, name: string) {
  if (!/^(@|\.\.?)(\/|$)/.test(name)) return name
  const path = name.startsWith('@/') ? join('src', name.slice(2)) : join(dirname(from), name)
  return [path, `${path}.ts`, join(path, 'index.ts')].find((one) => files.has(one)) ?? path
}

const tell = ({ from, to }: Import) => `${from} → ${to}`

it('runs downwards', () => {
  const upwards = imports.filter(({ from, to }) => {
    if (!from.startsWith('src/') || !to.startsWith('src/')) return false
    const [here, there] = [floorOf(from), floorOf(to)]
    return here >= 0 && (there < here || (there === here && from.split('/')[1] !== to.split('/')[1]))
  })
  expect(upwards.map(tell)).toEqual([])
})

it('goes in no circle', () => {
  const next = new Map([...files.keys()].map((file) => [file, [] as string[]]))
  for (const { from, to, isType, isLater } of imports) if (!isType && !isLater) next.get(from)!.push(to)
  const circles: string[] = []
  const done = new Set<string>()
  const visit = (file: string, way: string[]) => {
    const at = way.indexOf(file)
    if (at >= 0) circles.push([...way.slice(at), file].join(' → '))
    if (at >= 0 || done.has(file)) return
    for (const to of next.get(file) ?? []) visit(to, [...way, file])
    done.add(file)
  }
  for (const file of next.keys()) visit(file, [])
  expect(circles).toEqual([])
})

it('keeps Vue out of what speaks with the IM server', () => {
  const views = imports.filter(
    ({ from, to }) => /^src\/(cvk|im|native)\//.test(from) && /^vue\b|\.vue$/.test(to),
  )
  expect(views.map(tell)).toEqual([])
})

it('shares with the server what is listed here, and nothing else', () => {
  const running = imports.filter(({ isType }) => !isType)
  const taken = running.filter(({ from, to }) => from.startsWith('server/') && to.startsWith('src/'))
  const behind = running.filter(({ from }) => shared.includes(from))
  const unlisted = [...taken, ...behind].filter(({ to }) => to.startsWith('src/') && !shared.includes(to))
  const back = imports.filter(({ from, to }) => from.startsWith('src/') && to.startsWith('server/'))
  expect([...unlisted, ...back].map(tell)).toEqual([])
})

it('has every file of the server in use', () => {
  const used = new Set(['server/main.ts', ...imports.map(({ to }) => to)])
  const server = [...files.keys()].filter((file) => file.startsWith('server/'))
  expect(server.filter((file) => !used.has(file))).toEqual([])
})
