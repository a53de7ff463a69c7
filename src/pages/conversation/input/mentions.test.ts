import { expect, test } from 'vitest'
import { callsSomebody, EVERYBODY, mentionedIn } from './mentions'

const lin = { uid: 'lin', displayName: '林晓雨' }
const zhang = { uid: 'z1', displayName: '张 三' }
const otherZhang = { uid: 'z2', displayName: '张 三' }
const zhangSan = { uid: 'z3', displayName: '张' }
const everybody = { uid: EVERYBODY, displayName: '所有人' }

test.each([
  ['one of two is deleted again', '@林晓雨 你好', [lin, zhang], 1, ['lin']],
  ['names with blanks', '问一下@张 三 和@林晓雨', [zhang, lin], 1, ['z1', 'lin']],
  ['two people of one name', '@张 三 @张 三 ', [zhang, otherZhang], 1, ['z1', 'z2']],
  ['one name left of two picks', '@张 三 ', [zhang, otherZhang], 1, ['z1']],
  ['a name that begins another one', '@张 三 @张 ', [zhangSan, zhang], 1, ['z1', 'z3']],
  ['everybody', '@所有人 @林晓雨 ', [everybody, lin], 2, ['lin']],
  ['typed by hand', '@所有人 @林晓雨 ', [], 0, []],
  ['written on without a blank', '@林晓雨你好', [lin], 0, []],
])('%s', (_, text, picked, mentionedType, mentionedTargets) => {
  expect(mentionedIn(text, picked)).toEqual({ mentionedType, mentionedTargets })
})

test.each([
  ['@', true],
  ['你好@', true],
  ['你好 @', true],
  ['@林晓雨 @', true],
  ['lin@', false],
  ['é@', false],
  ['13800000001@', false],
  ['@你好', false],
])('%s', (text, calls) => expect(callsSomebody(text, text.length)).toBe(calls))
