import { expect, it } from 'vitest'
import { progressOf, stackLook } from './stackLook'

it('lays cards over one another and goes round', () => {
  expect(stackLook(2, 5)).toEqual({ transform: 'translateY(132%) scale(0.8)', zIndex: 3, opacity: 0 })
  expect(stackLook(0.5, 5)).toMatchObject({ transform: 'translateY(30%) scale(0.95)', opacity: 1 })
  expect([0, 1, 2, 3, 4].map((index) => progressOf(index, 4, 5))).toEqual([1, 2, -2, -1, 0])
  expect([0, 1].map((index) => progressOf(index, 0, 2))).toEqual([0, 1])
})
