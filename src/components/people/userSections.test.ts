import { expect, it } from 'vitest'
import type { Person } from '@/store'
import { groupedUsers } from './userSections'

/** "a陈" is 陈 with the category "a". */
const people = (names: string) =>
  names.split(' ').map((name) => ({ uid: name.slice(1), _category: name[0] }) as Person)

it.each([
  ['☆陈 a安 a艾 c陈 #1', true, '☆:陈 A:安,艾 C:陈 #:1'],
  ['a安 b白 a艾', true, 'A:安 B:白 A:艾'],
  ['☆陈 a安 c陈', false, ':陈,安'],
])('%s', (users, labels, sections) => {
  const found = groupedUsers(people(users), labels)
  expect(found.map(({ name, rows }) => `${name}:${rows.map(({ uid }) => uid)}`).join(' ')).toBe(sections)
})
