import { expect, test } from 'vitest'
import { compareNames, nameKey } from './initials'

test('names stand by initial, with "#" last, and surnames as they are read', () => {
  const names = [
    '曾小贤',
    '3号',
    '赵云',
    'Zoe',
    '阿强',
    '単',
    '单雄信',
    '张飞',
    'éclair',
    '😀',
    '区长',
    'bob',
    '柏林',
    '',
  ]
  const sorted = names.map((name) => ({ name, ...nameKey(name) })).sort(compareNames)
  expect(sorted.map(({ initial, name }) => initial + name).join(' ')).toBe(
    'a阿强 b柏林 bbob d単 eéclair o区长 s单雄信 z曾小贤 z张飞 z赵云 zZoe # #😀 #3号',
  )
})
