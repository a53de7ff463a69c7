import { expect, test } from 'vitest'
import { dealPeople } from './people'

test('people on the radar stand apart from one another and within the disc', () => {
  const people = dealPeople()
  expect(people.length).toBeGreaterThan(10)
  expect(people.length).toBeLessThanOrEqual(40)
  for (const [i, { x, y }] of people.entries()) {
    expect(Math.hypot(x, y)).toBeLessThanOrEqual(116.01)
    for (const other of people.slice(i + 1)) {
      expect(Math.hypot(x - other.x, y - other.y)).toBeGreaterThanOrEqual(34)
    }
  }
})
