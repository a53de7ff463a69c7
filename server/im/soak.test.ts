import { expect, test } from 'vitest'
import { soak } from '../../tools/soak/soak'

test('two clients lose and double nothing over cut lines, a killed server and a reload', async () => {
  expect(await soak(20, console.log)).toEqual([])
}, 60_000)
