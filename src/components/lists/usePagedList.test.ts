import { effectScope, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { once } from '@/api/once'
import { AppError } from '@/base/errors'
import { ConnectionStatus } from '@/cvk'
import { reLaunch } from '@/host'
import { topPage } from '@/host/pages'
import { mountPhone } from '@/host/testPhone'
import { store } from '@/store'
import { onConnected } from '../onConnected'
import { useAnswer } from './useAnswer'
import { usePagedList } from './usePagedList'

mountPhone({ routes: [{ path: 'page', title: '' }], load: async () => ({ render: () => null }) })
await reLaunch('/page')

/** Each question waits until the test answers it. */
function setUp(pageSize = 3) {
  const asked: { query: any; answer(rows: string, total: number): Promise<void>; fail(): Promise<void> }[] =
    []
  const kind = ref('new')
  const settled = () => new Promise<void>((done) => setTimeout(done))
  const ask = (query: object) =>
    new Promise<{ data: { result: { id: string; from: object }[]; total: number } }>((done, failed) => {
      asked.push({
        query,
        answer(rows, total) {
          done({ data: { result: [...rows].map((id) => ({ id, from: query })), total } })
          return settled()
        },
        fail() {
          failed(new AppError(0, '网络错误'))
          return settled()
        },
      })
    })
  const scope = effectScope()
  const list = scope.run(() => usePagedList(ask, () => ({ kind: kind.value }), { pageSize }))!
  return { asked, kind, list, scope, shown: () => list.rows.map(({ id }) => id).join('') }
}

test('pages follow one another, and are read once more together: rows may have changed places, and none moves now', async () => {
  const { asked, list, shown } = setUp()
  await asked[0]!.answer('abc', 5)
  void list.more()
  void list.more()
  expect(asked.map(({ query }) => query)).toEqual([
    { kind: 'new', pageNo: 1, pageSize: 3 },
    { kind: 'new', pageNo: 2, pageSize: 3 },
  ])
  await asked[1]!.answer('cde', 6)
  expect([shown(), list.total, list.hasMore]).toEqual(['abcde', 6, false])
  void list.more()
  expect(asked[2]!.query).toMatchObject({ pageNo: 1, pageSize: 6 })
  await asked[2]!.answer('eabxcd', 6)
  expect([shown(), asked.length]).toEqual(['abxcde', 3])
  void list.reload()
  await asked[3]!.answer('eabxcd', 6)
  expect(shown()).toBe('eabxcd')
})

test('the newest conditions win, and what was asked before counts no more', async () => {
  const { asked, kind, list, shown } = setUp()
  kind.value = 'best'
  await nextTick()
  await asked[1]!.answer('xyz', 9)
  await asked[0]!.answer('abc', 9)
  expect([shown(), list.state]).toEqual(['xyz', 'ready'])
  kind.value = 'old'
  await nextTick()
  expect([shown(), list.state, list.total]).toEqual(['', 'loading', undefined])
  expect(asked[2]!.query).toMatchObject({ kind: 'old', pageNo: 1 })
})

test('a page that failed takes nothing away and can be asked for again', async () => {
  const { asked, list, shown } = setUp()
  await asked[0]!.answer('abc', 5)
  void list.more()
  await asked[1]!.fail()
  expect([shown(), list.state, list.problem]).toEqual(['abc', 'failed', '网络错误'])
  void list.more()
  expect(asked).toHaveLength(2)
  void list.retry()
  await asked[2]!.answer('de', 5)
  expect([shown(), list.hasMore]).toEqual(['abcde', false])

  void list.reload()
  expect(shown()).toBe('abcde')
  await asked[4]!.answer('f', 1)
  expect(shown()).toBe('f')
})

test('a list that is asked for again stays as long as it was, and goes on from there', async () => {
  const { asked, list, shown } = setUp()
  await asked[0]!.answer('abc', 9)
  void list.more()
  await asked[1]!.answer('def', 9)
  void list.reload()
  expect(asked[2]!.query).toMatchObject({ pageNo: 1, pageSize: 6 })
  await asked[2]!.answer('bcdefg', 8)
  expect([shown(), list.hasMore]).toEqual(['bcdefg', true])
  void list.more()
  expect(asked[3]!.query).toMatchObject({ pageNo: 3, pageSize: 3 })
})

test('a list is longer by what has come above it meanwhile, and by no more', async () => {
  const { asked, list, shown } = setUp()
  await asked[0]!.answer('abc', 9)
  void list.more()
  await asked[1]!.answer('def', 9)
  topPage()!.run('renew')
  await asked[2]!.answer('wxyzab', 13)
  expect([shown(), asked[3]!.query]).toEqual(['abcdef', { kind: 'new', pageNo: 2, pageSize: 6 }])
  await asked[3]!.answer('cdefgh', 13)
  expect(shown()).toBe('wxyzabcdef')
  void list.more()
  expect(asked[4]!.query).toMatchObject({ pageNo: 4, pageSize: 3 })
  await asked[4]!.answer('fgh', 13)
  expect([shown(), list.hasMore]).toEqual(['wxyzabcdefgh', true])
})

test.each([
  ['has it last', 'abcdefn', 'nabcd', 'nabcdef'],
  ['has newer ones', 'xynabcdef', 'nxyabc', 'nxyabcdef'],
  ['has it no more', 'abcdef', 'nabcd', 'abcdef'],
])('one’s own row stays first when the server %s', async (_, order, then, all) => {
  const { asked, list, shown } = setUp()
  const answer = () => {
    const { query, answer } = asked.at(-1)!
    const from = (query.pageNo - 1) * query.pageSize
    return answer(order.slice(from, from + query.pageSize), order.length)
  }
  await asked[0]!.answer('abc', 6)
  list.add({ id: 'n', from: {} }, true)
  topPage()!.run('renew')
  await answer()
  expect(shown()).toBe(then)
  while (list.hasMore) {
    void list.more()
    await answer()
  }
  topPage()!.run('renew')
  await answer()
  expect(shown()).toBe(all)
})

test('one’s own row that was there before all others stays before them', async () => {
  const { asked, list, shown } = setUp()
  list.add({ id: 'n', from: {} }, true)
  await asked[0]!.answer('abc', 5)
  expect(shown()).toBe('nabc')
  void list.reload()
  await asked[1]!.answer('xnabc', 5)
  expect(shown()).toBe('nxab')
})

test('one’s own row that stood first on the server goes once somebody has deleted it', async () => {
  const { asked, list, shown } = setUp()
  await asked[0]!.answer('abc', 6)
  list.add({ id: 'n', from: {} })
  void list.reload()
  await asked[1]!.answer('abcdef', 6)
  expect(shown()).toBe('abcd')
})

test('an answer from before a like is asked for again, and takes nothing back', async () => {
  const { asked, shown } = setUp()
  await asked[0]!.answer('abc', 3)
  topPage()!.run('renew')
  await once(async () => {})({})
  await asked[1]!.answer('old', 3)
  expect(shown()).toBe('abc')
  await asked[2]!.answer('new', 3)
  expect(shown()).toBe('new')
})

test('when one comes back, what is shown stays until the answer, and its next page waits for that', async () => {
  const { asked, list, shown } = setUp()
  await asked[0]!.answer('abc', 9)
  topPage()!.run('renew')
  expect([shown(), list.state]).toEqual(['abc', 'ready'])
  void list.more()
  expect(asked).toHaveLength(2)
  await asked[1]!.answer('xab', 9)
  expect([shown(), list.state]).toEqual(['xab', 'ready'])
  void list.more()
  expect(asked[2]!.query).toMatchObject({ pageNo: 2, pageSize: 3 })
})

test('a list that is longer than an answer can be stays as long as it was, too', async () => {
  const { asked, list, shown } = setUp(30)
  const rows = String.fromCharCode(...Array.from({ length: 130 }, (_, i) => 0x4e00 + i))
  const answer = (from: number, to: number) => asked.at(-1)!.answer(rows.slice(from, to), 130)
  await answer(0, 30)
  for (const from of [30, 60, 90]) {
    void list.more()
    await answer(from, from + 30)
  }
  void list.reload()
  for (const pageNo of [1, 2]) {
    expect(shown()).toBe(rows.slice(0, 120))
    expect(asked.at(-1)!.query).toMatchObject({ pageNo, pageSize: 100 })
    await answer((pageNo - 1) * 100, pageNo * 100)
  }
  expect(shown()).toBe(rows.slice(0, 120))
  void list.more()
  await answer(120, 130)
  expect(shown()).toBe(rows)
})

type List = ReturnType<typeof setUp>['list']

test.each<[string, change: (list: List) => void, before: number, now: number, pages: string, all: string]>([
  ['added by others', () => {}, 5, 6, 'cde', 'abcde'],
  ['deleted by others', () => {}, 7, 6, 'efg acd efg', 'acdefg'],
  ['deleted by others, so that the next page is empty,', () => {}, 4, 3, ' acd', 'acd'],
  ['added here', (list) => list.add({ id: 'n', from: {} }), 5, 6, 'cde', 'nabcde'],
  [
    'added here, and sent again,',
    (list) => ['n', 'n'].forEach((id) => list.add({ id, from: {} })),
    5,
    6,
    'cde',
    'nabcde',
  ],
  ['deleted here', (list) => list.remove(({ id }) => id === 'b'), 6, 5, 'acd ef', 'acdef'],
])(
  'no row is missed or doubled when one is %s between two pages',
  async (_, change, before, now, pages, all) => {
    const { asked, list, shown } = setUp()
    await asked[0]!.answer('abc', before)
    change(list)
    for (const rows of pages.split(' ')) {
      void list.more()
      await asked.at(-1)!.answer(rows, now)
    }
    expect([shown(), list.hasMore]).toEqual([all, false])
  },
)

test('a row that is read anew keeps what its reader has fetched of it, as long as there is no more', async () => {
  const newest = { id: 1, count: 3, replies: ['a'] }
  const list = usePagedList(async () => ({ data: [{ ...newest }] }), undefined, {
    keeps: ({ replies, count }, now) => (now.count === count ? { replies } : {}),
  })
  await vi.waitFor(() => expect(list.rows).toHaveLength(1))
  list.rows[0]!.replies = ['a', 'b', 'c']
  await list.reload()
  expect(list.rows[0]!.replies).toEqual(['a', 'b', 'c'])
  newest.count = 4
  await list.reload()
  expect(list.rows[0]!.replies).toEqual(['a'])
})

test('a list that was left changes no more', async () => {
  const { asked, scope, shown } = setUp()
  scope.stop()
  await asked[0]!.answer('abc', 3)
  expect(shown()).toBe('')
})

test('an answer without pages is asked for once', async () => {
  const ask = vi.fn(async () => ({ data: Array.from({ length: 25 }, (_, id) => ({ id })) }))
  const list = effectScope().run(() => usePagedList(ask))!
  await vi.waitFor(() => expect(list.rows).toHaveLength(25))
  void list.more()
  expect(ask).toHaveBeenCalledOnce()
})

test('what has failed is asked for again once the line is back, and only that', async () => {
  const [whole, broken, fresh] = [setUp(), setUp(), setUp()]
  fresh.scope.run(() => onConnected(fresh.list.reload))
  await fresh.asked[0]!.fail()
  const ask = vi.fn(async (): Promise<{ data: string }> => Promise.reject(new AppError(0, '网络错误')))
  const answer = effectScope().run(() => useAnswer(ask))!
  await whole.asked[0]!.answer('abc', 5)
  await broken.asked[0]!.answer('abc', 5)
  void broken.list.more()
  await broken.asked[1]!.fail()
  ask.mockResolvedValue({ data: '早' })
  store.state.misc.connectionStatus = ConnectionStatus.ConnectionStatusConnected
  await nextTick()
  await broken.asked[2]!.answer('de', 5)
  expect([broken.shown(), answer.data]).toEqual(['abcde', '早'])
  expect([whole, fresh].map(({ asked }) => asked.length)).toEqual([1, 2])

  ask.mockResolvedValue({ data: '晚' })
  topPage()!.run('renew')
  await vi.waitFor(() => expect(answer.data).toBe('晚'))
})

test('what was asked before the line was lost, and fails once it is back, is asked once more', async () => {
  const { misc } = store.state
  misc.connectionStatus = ConnectionStatus.ConnectionStatusUnconnected
  await nextTick()
  const { asked, list, shown } = setUp()
  misc.connectionStatus = ConnectionStatus.ConnectionStatusConnected
  await nextTick()
  await asked[0]!.fail()
  await asked[1]!.answer('abc', 5)
  expect(shown()).toBe('abc')
  void list.more()
  await asked[2]!.fail()
  expect([list.state, asked.length]).toEqual(['failed', 3])
})
