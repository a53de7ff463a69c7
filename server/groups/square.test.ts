import { beforeEach, expect, test } from 'vitest'
import type { FoundGroup } from '../../src/api'
import { all } from '../base/sql'
import { groups } from '../groups'
import { testApp } from '../testApp'
import { openGroup } from './openGroup'
import { square } from './square'

let town: Awaited<ReturnType<typeof testApp>>
beforeEach(async () => {
  town = await testApp([groups, square], 'own', 'mem', 'out')
})

const BEIJING = '116.4,39.91'
/** A degree of latitude is 111 km. */
const north = (kilometres: number) => ({ longitude: 116.4, latitude: 39.91 + kilometres / 111.2 })

const form = {
  name: '读书会',
  creator: 'mem',
  avatar: '/static/image/icon/group.png',
  description: '每月一本',
  categoryId: 3,
  location: '国家图书馆',
  minAge: null,
  maxAge: null,
  tags: '小说,安静',
  searchable: 1,
  joinType: 0,
  ...north(1),
}

const open = (name: string, fields: object = {}) =>
  openGroup(town.ctx, 'own', { ...form, avatar: '', searchable: true, name, ...fields })

async function found(query: object, who = 'out') {
  const fields = new URLSearchParams({ pageNo: '1', pageSize: '20', ...query })
  const { data } = await town.ask(who, `/group/search?${fields}`)
  return data.result as FoundGroup[]
}
const names = async (query: object, who?: string) =>
  (await found(query, who)).map(({ name }) => name).join(' ')

test('a group that somebody publishes is theirs, whoever is named, and others find it', async () => {
  expect(await town.ask('own', '/group/create/pickup', { ...form, requestId: 'r' })).toEqual({
    code: 200,
    msg: 'success',
  })
  await town.ask('own', '/group/create/pickup', { ...form, requestId: 'r' })
  await town.ask('own', '/group/create/pickup', { ...form, name: '藏起来', searchable: '0' })
  expect(await found({ location: BEIJING })).toMatchObject([
    {
      name: '读书会',
      creator: 'own',
      avatar: '',
      categoryName: '读书',
      description: '每月一本',
      location: '国家图书馆',
      distance: 1.1,
      membersCount: 1,
      joined: false,
      price: 0,
    },
  ])
  for (const own of [{ joined: 1 }, { isCreator: true }]) {
    expect(await names(own, 'own')).toBe('藏起来 读书会')
  }
})

test.each([
  ['请先选择群组分类', { categoryId: null }],
  ['群组名称至少2个字符', { name: '读' }],
  ['最小年龄不能大于最大年龄', { minAge: 40, maxAge: 30 }],
  ['没有收到有效的位置', { longitude: 500 }],
  ['请先上传图片', { avatar: 'https://elsewhere.example/a.png' }],
])('"%s" keeps a group from being made', async (msg, fields) => {
  expect(await town.ask('own', '/group/create/pickup', { ...form, ...fields })).toMatchObject({
    code: 400,
    msg,
  })
  expect(town.state('own').groups).toEqual([])
})

test('groups from a chat stay private until they show themselves; then the place matters to nobody', async () => {
  const { act } = town.ctx.im
  act('own').createGroup('g', 2, '老友', '', 'no record', ['mem'], '')
  expect(await names({})).toBe('')
  expect(await names({ joined: 1 }, 'mem')).toBe('老友')
  act('own').modifyGroupInfo('g', 6, '1')
  expect(await names({ location: BEIJING, scope: 1 })).toBe('老友')
  expect(await names({ joined: 0 }, 'mem')).toBe('')
  act('own').transferGroup('g', 'mem')
  expect(await names({ joined: 1, isCreator: true }, 'mem')).toBe('老友')
  expect(await names({ joined: 1, isCreator: false }, 'own')).toBe('老友')
  act('mem').dismissGroup('g')
  expect(await names({})).toBe('')
})

test.each([
  [{}, '甲 乙 丙 丁'],
  [{ location: BEIJING }, '甲 乙 丙'],
  [{ location: BEIJING, scope: 2, filterOptionId: 2 }, '甲 乙'],
  [{ location: BEIJING, scope: 3, districtCode: '北京市东城区' }, '甲 乙'],
  [{ scope: 2, filterOptionId: 2 }, '甲 乙 丙 丁'],
  [{ categoryId: 2 }, '乙'],
  [{ minAge: 18, maxAge: 25 }, '甲 丙 丁'],
  [{ minAge: 46, maxAge: 100 }, '甲 乙 丁'],
  [{ tags: '狗，登山' }, '丙'],
  [{ tags: 'jazz' }, '丙'],
  [{ tags: '山' }, ''],
  [{ keyword: ' NOVEL ' }, '甲'],
  [{ keyword: '%' }, ''],
  [{ keyword: 'ＡＢ' }, '丙'],
  [{ joinType: 0 }, '甲 丙 丁'],
  [{ joinType: 2 }, '乙'],
])('a search for %j finds: %s', async (query, result) => {
  open('甲组', { description: '每月一本 Novel' })
  const fee = open('乙组', { ...north(2), categoryId: 2, minAge: 30 })
  open('丙组', { ...north(40), maxAge: 30, tags: '登山,狗,Jazz', description: 'ＡＢ型' })
  open('丁组', { longitude: 121.49, latitude: 31.24 })
  await town.ask('own', '/group/price', { gid: fee, price: '9.90', duration: 30 })
  const all = (await names(query)).replaceAll('组', '').split(' ')
  expect(all.sort((a, b) => '甲乙丙丁'.indexOf(a) - '甲乙丙丁'.indexOf(b)).join(' ')).toBe(result)
})

test('nobody measures where the founder of a group lives', async () => {
  open('甲组', { longitude: 116.4013, latitude: 39.9088 })
  open('乙组', { longitude: 116.3989, latitude: 39.9112 })
  for (const location of ['116.4013,39.9088', '116.38,39.92', '116.41,39.9']) {
    const [one, other] = await found({ location })
    expect(one!.distance).toBe(other!.distance)
  }
})

test('every order holds from page to page, also among equals', async () => {
  for (let i = 0; i < 45; i++) open(`第${i}组`, north(i % 3))
  for (const sortType of [0, 1, 2, 3]) {
    const pages = await Promise.all(
      [1, 2, 3].map((pageNo) => found({ location: BEIJING, sortType, pageNo: `${pageNo}` })),
    )
    expect(pages.map((page) => page.length)).toEqual([20, 20, 5])
    expect(new Set(pages.flat().map(({ gid }) => gid)).size).toBe(45)
    if (sortType === 2) {
      const distances = pages.flat().map(({ distance }) => distance!)
      expect(distances).toEqual([...distances].sort((a, b) => a - b))
    }
  }
})

test('among 10,000 groups the nearest are found at once', async () => {
  open('第一组')
  const copies = (table: string, id: string, columns: string) =>
    town.ctx.db.exec(`INSERT INTO ${table} (${id}, ${columns})
      SELECT ${id} || value, ${columns.replace('latitude', 'latitude + (value * 7919 % 300) / 1112.0')}
      FROM ${table}, (WITH RECURSIVE n(value) AS (SELECT 1 UNION ALL SELECT value + 1 FROM n WHERE value < 9999)
        SELECT value FROM n)`)
  copies(
    'grp',
    'target',
    'name, portrait, owner, type, memberCount, extra, updateDt, memberDt, joinType, searchable, v',
  )
  copies('groupListing', 'gid', 'location, longitude, latitude, city, district, minAge, maxAge, tags')
  /** In the quickest of many tries, which a busy machine delays least. */
  async function takes(work: () => unknown) {
    let best = Infinity
    for (let i = 0; i < 15; i++) {
      const start = performance.now()
      await work()
      best = Math.min(best, performance.now() - start)
    }
    return best
  }
  const nearest = { location: BEIJING, scope: 2, filterOptionId: 4, sortType: 2 }
  expect(await found(nearest)).toHaveLength(20)
  const lookAtEach = 'SELECT sum(latitude) FROM grp JOIN groupListing ON gid = target'
  const once = await takes(() => all(town.ctx.db, lookAtEach))
  expect(await takes(() => found(nearest))).toBeLessThan(25 * once)
})
