import { expect, test } from 'vitest'
import { renewed } from './renewed'

test.each<[what: string, shown: number[], first: number[], expected: number[] | undefined]>([
  ['nothing new', [6, 5, 4, 3, 2], [6, 5, 4], [6, 5, 4, 3, 2]],
  ['new ones', [6, 5, 4, 3, 2], [8, 7, 6], [8, 7, 6, 5, 4, 3, 2]],
  ['one deleted', [6, 5, 4, 3, 2], [6, 4, 3], [6, 4, 3, 2]],
  ['the last of the page deleted, where no more was shown', [6, 5, 4], [6, 5, 3], [6, 5, 3]],
  ['an old one that one may read now', [6, 4, 2, 1], [6, 5, 4], [6, 5, 4, 2, 1]],
  ['so many new ones that they don’t touch', [6, 5, 4], [12, 11, 10], undefined],
  ['the first time', [], [3, 2, 1], undefined],
])('%s', (_, shown, first, expected) => {
  expect(renewed(shown, first, false)).toEqual(expected)
})

test('a page that isn’t full is all there is', () => {
  expect(renewed([6, 5, 4, 3], [7], true)).toEqual([7])
  expect(renewed([6, 5], [], true)).toEqual([])
})

test('posts that the user has just published hide no gap below them', () => {
  expect(renewed([13, 12, 6, 5, 4], [13, 12, 11], false, [12, 13])).toBeUndefined()
  expect(renewed([13, 12, 11, 10], [13, 12, 11], false, [13])).toEqual([13, 12, 11, 10])
})
