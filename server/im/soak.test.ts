import { expect, test } from 'vitest'
import { soak } from '../../tools/soak/soak'

test.concurrent.each([
  ['two clients', false],
  ['a client and one without the IM module', true],
])('%s lose and double nothing over cut lines, a killed server and a reload', async (_, overHttp) =>
  expect(await soak(20, overHttp, console.log)).toEqual([]),
)
