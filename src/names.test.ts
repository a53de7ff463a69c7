// @vitest-environment node
import { existsSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, it } from 'vitest'
import { sources } from '../tools/sources'
import { routes } from './app/routes'
import { services } from './pages/discovery/services'

/** What the compiler can't follow: names in texts. A wrong one would be found by whoever taps there first. */
const app = sources('src')
const server = sources('server')
app.delete('src/app/routes.ts')

interface Found {
  file: string
  parts: string[]
}

const find = (files: Map<string, string>, pattern: RegExp): Found[] =>
  [...files].flatMap(([file, text]) => [...text.matchAll(pattern)].map(([, ...parts]) => ({ file, parts })))

const tell = ({ file, parts }: Found) => `${file}: ${parts.filter(Boolean).join(' ')}`

it('leads to pages that are in the route table', () => {
  const addresses = find(new Map([...app, ...server]), /['"`]\/?(pages\/[\w/]*)(\$\{)?/g)
  const nowhere = addresses.filter(({ parts: [path, goesOn] }) => {
    const isBeginning = goesOn || path.endsWith('/')
    return !routes.some((route) => (isBeginning ? route.path.startsWith(path) : route.path === path))
  })
  expect(nowhere.map(tell)).toEqual([])
})

it('has a view for every page in the route table', () => {
  const shared = Object.keys(services).map((name) => `pages/discovery/${name}`)
  const missing = routes.filter(({ path }) => !existsSync(`src/${path}.vue`) && !shared.includes(path))
  expect(missing.map(({ path }) => path)).toEqual([])
})

it('switches to tabs, and opens everything else', () => {
  const ways = find(app, /\b(switchTab|openPage|redirectTo)\(\s*(?:pageUrl\(\s*)?'\/(pages\/[\w/]+)/g)
  const tabs = routes.flatMap(({ path, tab }) => (tab === undefined ? [] : [path]))
  expect(
    ways.filter(({ parts: [way, path] }) => (way === 'switchTab') !== tabs.includes(path)).map(tell),
  ).toEqual([])
})

it('has every view of the pages in the route table or in another view', () => {
  const imported = new Set(find(app, /\/(\w+\.vue)'/g).map(({ parts }) => parts[0]))
  const views = [...app.keys()].filter((file) => /^src\/pages\/.*\.vue$/.test(file))
  const unused = views.filter(
    (file) =>
      !routes.some(({ path }) => file === `src/${path}.vue`) &&
      !imported.has(file.slice(file.lastIndexOf('/') + 1)),
  )
  expect(unused).toEqual([])
})

it('has every feature of the server in use', () => {
  const imported = find(server, /\bimport \{([^}]*)\} from '(\..+?)'/g).flatMap(
    ({ file, parts: [names, from] }) =>
      names.split(',').map((name) => `${join(dirname(file), from)} ${name.trim().split(' as ')[0]}`),
  )
  const features = find(server, /export const (\w+): Feature\b/g)
  const unused = features.filter(
    ({ file, parts: [name] }) => !imported.includes(`${file.replace(/(\/index)?\.ts$/, '')} ${name}`),
  )
  expect(unused.map(tell)).toEqual([])
})

/** Features whose tables outlast an account: others keep what was written to them, or a neighbour forgets it. */
const lasting = [
  'server/activities/messages.ts',
  'server/articles.ts',
  'server/bars/floors.ts',
  'server/bars/privacy.ts',
  'server/bars/sections.ts',
  'server/bars/topics.ts',
  'server/cards/comments.ts',
  'server/cards/walls.ts',
  'server/groups.ts',
  'server/groups/identities.ts',
  'server/groups/square.ts',
  'server/moments/comments.ts',
  'server/receipts/index.ts',
  'server/reviews.ts',
  'server/wallet/goldStore.ts',
  'server/wallet/withdrawals.ts',
]

it('forgets who closes the account, wherever a feature keeps something', () => {
  const features = [...server].filter(
    ([, text]) => /: Feature = \{/.test(text) && /^ {2}tables\b/m.test(text),
  )
  const keeping = features.filter(([, text]) => !/^ {2}forget\b/m.test(text)).map(([file]) => file)
  expect(keeping.filter((file) => !lasting.includes(file))).toEqual([])
})

/** The server of a deployment may know these; the local one refuses them, and no page asks. */
const elsewhere = `
  /bbs/search /bbs/topic/search /group/card/page /group/card/save /fav/list
  /activity/order/create /activity/order/pay /decorations/purchase /decorations/shop
  /conference/get_my_id /conference/put_info /conference/recording/*
  /invite/overview/qrcode /invite/relation/count /invite/code/generate /invite/code/validate /invite/code/my
  /commission/invitation/* /commission/invitation/link/*/stats /commission/invitation/poster
  /commission/invitation/reward-config /commission/upgrade/level /commission/upgrade/manual
  /commission/upgrade/stats /commission/upgrade/conditions /commission/upgrade/records
  /commission/upgrade/benefits /leaderboard/stats /commission/detail/* /commission/report/monthly/*
  /commission/report/yearly/* /commission/export/records /commission/rules /commission/calculation-rules
  /commission/faq /commission/feedback /commission/notification/settings /commission/withdrawal/validate
  /commission/withdrawal/* /commission/withdrawal/*/cancel /commission/banks /commission/bank/bind
  /commission/bank/cards /commission/bank/*/unbind /commission/alipay/binding-status /commission/alipay/bind
  /commission/wechat/binding-status /commission/wechat/bind
  /api/relationship/employee /api/organization/employees /api/organization/batch_employees
  /api/employee/query /api/employee/query_ex /api/employee/query_list /api/employee/search`

it('asks the server for what it serves', () => {
  const plain = (path: string) => path.replace(/\$\{.*?\}|:\w+/g, '*').replace(/\?.*/, '')
  const served = find(server, /\bapp\.(get|post|delete)(?:<[^(]*>)?\(\s*'(.+?)'/g)
  const known = new Set(served.map(({ parts: [way, path] }) => `${way} ${plain(path)}`))
  const asked = find(app, /\b_(get|post|delete)(?:<[^(]*>)?\(\s*['`](\/.+?)['`]/g)
  const unknown = asked.filter(({ parts: [way, path] }) => !known.has(`${way} ${plain(path)}`))
  const paths = elsewhere.split(/\s+/)
  expect(unknown.filter(({ parts: [, path] }) => !paths.includes(plain(path))).map(tell)).toEqual([])
})

it('shows pictures and plays sounds that are there', () => {
  const files = find(app, /['"`(](\/static\/[^'"`)$]+)['"`)]/g)
  expect(files.filter(({ parts: [path] }) => !existsSync(`public${path}`)).map(tell)).toEqual([])
})

it('draws with colours and sizes that somebody defines', () => {
  const styles = new Map([...app, ['src/theme.css', readFileSync('src/theme.css', 'utf8')]])
  const defined = new Set(find(styles, /(--[\w-]+)['"]?(?:\s*:|,|\])/g).map(({ parts }) => parts[0]))
  const used = find(styles, /var\((--[\w-]+)/g)
  expect(used.filter(({ parts: [name] }) => !defined.has(name)).map(tell)).toEqual([])
})
