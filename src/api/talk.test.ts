import { expect, test } from 'vitest'
import { withRest } from './talk'

const said = (ids: string) => [...ids].map((id) => ({ id }))

test.each([
  ['nobody has said more', 'abc', 6, 'abcdef', 'abcdef'],
  ['some are new', 'xya', 8, 'abcdef', 'xyabcdef'],
  ['more are new than come with it', 'xyz', 10, 'abcdef', 'abcdef'],
  ['more are new, and no more had been read', 'xyz', 10, 'abc', 'xyz'],
  ['some of what was read is gone', 'abc', 5, 'abcdef', 'abc'],
])('what was read of a talk stays as far as it is true: %s', (_, first, total, read, all) => {
  expect(withRest(said(first), total, said(read))).toEqual(said(all))
})
