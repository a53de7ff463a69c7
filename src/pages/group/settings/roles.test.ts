/*
 * Runs the role lists over one group of five: own and man run it, guide carries identity 7, sweep
 * carries 8 and mem has nothing.
 */
import { expect, test } from 'vitest'
import { belongs, canCarry, roleListOf, type Standing } from './roles'

const people = ['own', 'man', 'guide', 'sweep', 'mem']
const standing: Standing = {
  me: 'own',
  types: new Map([
    ['own', 2],
    ['man', 1],
    ['guide', 0],
    ['sweep', 0],
    ['mem', 0],
  ]),
  carried: new Map([
    ['guide', 7],
    ['sweep', 8],
  ]),
}

// The id admin occurs twice because the name decides: 设置管理员 offers those who don't run the group.
// With the id 7 that name changes nothing.
test.each([
  ['transfer', '选择新群主', 'man guide sweep mem'],
  ['admin', '设置管理员', 'guide sweep mem'],
  ['admin', '群主/群管理', 'own man'],
  ['member', '成员', 'mem'],
  ['7', '领队', 'guide'],
  ['7', '设置管理员', 'guide'],
  ['9', '收队', ''],
])('the list "%s" named %s shows: %s', (roleId, roleName, shown) => {
  const list = roleListOf(roleId, roleName)
  expect(people.filter((uid) => belongs(list, uid, standing)).join(' ')).toBe(shown)
})

test('an identity is for members without another one', () => {
  // guide may be given 7 again, while sweep is out because it holds 8.
  expect(people.filter((uid) => canCarry(7, uid, standing))).toEqual(['guide', 'mem'])
})
