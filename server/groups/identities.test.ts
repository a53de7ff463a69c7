import { beforeEach, expect, test } from 'vitest'
import type { GroupIdentity, IdentityKind } from '../../src/api'
import { groups } from '../groups'
import { testApp } from '../testApp'
import { identities } from './identities'

let town: Awaited<ReturnType<typeof testApp>>
let guide: number
beforeEach(async () => {
  town = await testApp([groups, identities], 'own', 'man', 'mem', 'out')
  const { act } = town.ctx.im
  act('own').createGroup('g', 2, '徒步', '', '', ['man', 'mem'], '')
  act('own').setGroupManager('g', true, ['man'])
  await create('领队')
  guide = (await kinds())[0]!.id
})

const create = (identity: string, who = 'own') => town.ask(who, '/group/identity', { groupId: 'g', identity })
const kinds = async () => (await town.ask('mem', '/group/identity/g')).data as IdentityKind[]
const give = (who: string, identity: number, ...memberIds: string[]) =>
  town.ask(who, '/group/member/identity/add', { groupId: 'g', identity, memberIds, override: true })
const carried = async () =>
  ((await town.ask('mem', '/group/member/identity?groupId=g')).data as GroupIdentity[])
    .map(({ memberId, identityName }) => `${memberId} ${identityName}`)
    .join()

test.each<[string, string, () => object | undefined]>([
  ['/group/identity/g', 'own man mem', () => undefined],
  ['/group/member/identity?groupId=g', 'own man mem', () => undefined],
  ['/group/identity', 'own man', () => ({ groupId: 'g', identity: `新${Math.random()}`.slice(0, 6) })],
  ['/group/identity/update', 'own man', () => ({ id: guide, groupId: 'g', identity: '向导' })],
  [
    '/group/member/identity/add',
    'own man',
    () => ({ groupId: 'g', identity: guide, memberIds: ['mem'], override: true }),
  ],
  ['/group/member/identity/del', 'own man', () => ({ groupId: 'g', identity: guide, memberIds: ['mem'] })],
])('%s is for: %s', async (path, who, body) => {
  const people = ['out', 'mem', 'man', 'own']
  const allowed = []
  for (const id of people) if ((await town.ask(id, path, body())).code === 200) allowed.unshift(id)
  expect(allowed.join(' ')).toBe(who)
})

test('a name is free for one identity alone, and never one of the roles', async () => {
  for (const taken of ['领队', ' 领队 ', '群主', '管理员', '成员', '群主/群管理', '群\u200b主']) {
    expect(await create(taken)).toMatchObject({ code: 409, msg: '该身份名称已存在' })
  }
  expect((await create('七个字的身份名')).code).toBe(400)
  expect((await create(' ')).code).toBe(400)
  await create('收队')
  const rename = (identity: string) =>
    town.ask('own', '/group/identity/update', { id: guide, groupId: 'g', identity })
  expect((await rename('收队')).code).toBe(409)
  expect((await rename('群主')).code).toBe(409)
  expect((await rename('领队')).code).toBe(200)
})

test('an identity whose answer was lost is no taken name for the next try', async () => {
  const again = () =>
    town.ask('own', '/group/identity', { groupId: 'g', identity: '收队', requestId: 'once' })
  expect([(await again()).code, (await again()).code]).toEqual([200, 200])
  expect((await kinds()).map(({ identity }) => identity)).toEqual(['领队', '收队'])
})

test('everybody carries one identity; it ends with the membership, with a role, and with the identity', async () => {
  const { act } = town.ctx.im
  await create('收队')
  const sweep = (await kinds())[1]!.id
  await give('own', guide, 'mem')
  await give('man', sweep, 'mem')
  expect(await carried()).toBe('mem 收队')
  expect(await give('own', guide, 'mem', 'man')).toMatchObject({ code: 409 })
  expect(await give('own', guide, 'out')).toMatchObject({ code: 404 })

  act('own').setGroupManager('g', true, ['mem'])
  act('own').setGroupManager('g', false, ['mem'])
  expect(await carried()).toBe('')
  await give('own', sweep, 'mem')
  act('own').kickoffMembers('g', ['mem'])
  act('own').addMembers('g', ['mem'], '')
  expect(await carried()).toBe('')
  await give('own', sweep, 'mem')
  expect((await town.ask('mem', `/group/identity/delete/${sweep}`, {})).code).toBe(403)
  expect((await town.ask('man', `/group/identity/delete/${sweep}`, {})).code).toBe(200)
  expect(await carried()).toBe('')
  expect(await kinds()).toEqual([{ id: guide, identity: '领队' }])
})

test('the members hear that somebody is called something else', async () => {
  const version = () => town.state('man').members.find(({ memberId }) => memberId === 'mem')!.v
  let before = version()
  const isNews = () => before < (before = version())
  await give('own', guide, 'mem')
  expect(isNews()).toBe(true)
  await town.ask('own', '/group/identity/update', { id: guide, groupId: 'g', identity: '向导' })
  expect(isNews()).toBe(true)
  await town.ask('own', '/group/member/identity/del', { groupId: 'g', identity: guide, memberIds: ['mem'] })
  expect(isNews()).toBe(true)
})
