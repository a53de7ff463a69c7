import { beforeEach, expect, test } from 'vitest'
import { groups } from './groups'
import { testApp } from './testApp'

const people = ['own', 'man', 'mem', 'out']

let town: Awaited<ReturnType<typeof testApp>>
beforeEach(async () => {
  town = await testApp([groups], ...people)
  const { act } = town.ctx.im
  act('own').createGroup('g', 2, '徒步', '', '{"groupAnnouncement":"周六见"}', ['man', 'mem'], '')
  act('own').setGroupManager('g', true, ['man'])
})

const post =
  (path: string, fields: object = {}) =>
  async (who: string) =>
    (await town.ask(who, path, { gid: 'g', groupId: 'g', ...fields })).code === 200

const extra = (record: object) => () => town.ctx.im.act('own').modifyGroupInfo('g', 2, JSON.stringify(record))

test.each<[path: string, who: string, fields?: object]>([
  ['/group/del', 'own'],
  ['/group/price', 'own man', { price: '9.90', duration: 30 }],
  ['/group/editDescriotion', 'own man'],
  ['/put_group_announcement', 'own man', { text: '周日见' }],
  ['/group/editName', 'own man'],
  ['/group/editAvatar', 'own man'],
  ['/group/editCategory', 'own man'],
  ['/get_group_announcement', 'own man mem'],
])('%s is for: %s', async (path, who, fields = {}) => {
  const allowed = await Promise.all(people.map(async (id) => ((await post(path, fields)(id)) ? id : '')))
  expect(allowed.filter(Boolean).join(' ')).toBe(who)
})

test('the end of a group is told by whom it belonged to, once there is none', async () => {
  town.ctx.im.act('own').dismissGroup('g')
  expect([await post('/group/del')('own'), await post('/group/del')('man')]).toEqual([true, false])
})

test('a group may let all its members name it, which opens nothing else', async () => {
  extra({ limitChangeName: false })()
  expect(await post('/group/editName')('mem')).toBe(true)
  expect(await post('/group/editCategory')('mem')).toBe(true)
  expect(await post('/group/editName')('out')).toBe(false)
  expect(await post('/group/price', { price: '5', duration: 30 })('mem')).toBe(false)
  expect(await post('/group/editDescriotion')('mem')).toBe(false)
  extra({ limitChangeName: 'false' })()
  expect(await post('/group/editName')('mem')).toBe(false)
})

test.each([
  ['0', 0, [0, 0]],
  ['0', 90, [0, 0]],
  ['1', 30, [1, 30]],
  ['9.9', 0, [9.9, 0]],
  ['12.50', 45, [12.5, 45]],
  ['6000', 365, [6000, 365]],
  ['0.99', 30],
  ['6000.01', 30],
  ['12.345', 30],
  ['1e3', 30],
  ['-5', 30],
  ['', 30],
  ['5', 1.5],
  ['5', -30],
])('a fee of %j for %j days', async (price, duration, kept: number[] | undefined = undefined) => {
  expect(await post('/group/price', { price, duration })('man')).toBe(!!kept)
  const { data } = await town.ask('out', '/group/detail?groupId=g')
  expect([data.price, data.duration]).toEqual(kept ?? [0, 0])
})

test('an announcement written here is in the one record, and the members hear of it', async () => {
  extra({ groupCategory: '读书', groupAnnouncement: '周六见' })()
  await post('/put_group_announcement', { text: 'a < b\n\n<b>见</b>' })('man')
  const [group] = town.state('mem').groups
  expect(JSON.parse(group!.extra)).toEqual({ groupCategory: '读书', groupAnnouncement: 'a < b\n\n<b>见</b>' })
  expect((await town.ask('mem', '/get_group_announcement', { groupId: 'g' })).data).toEqual({
    text: 'a < b\n\n<b>见</b>',
  })
})
