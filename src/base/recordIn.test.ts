import { expect, it } from 'vitest'
import { recordIn } from './recordIn'

it('reads a record, and nothing from what holds none', () => {
  expect(recordIn('{"a":1}')).toEqual({ a: 1 })
  for (const text of ['', undefined, null, 'null', '[1]', '7', '"a"', '{"a"'])
    expect(recordIn(text)).toEqual({})
})
