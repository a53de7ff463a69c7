import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import { useWhere } from './useWhere'

const here = { longitude: 116.4, latitude: 39.9 }
const park = { longitude: 116.3, latitude: 40, name: '香山公园', address: '' }
vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  getPosition: async () => here,
  permissions: { state: () => 'granted', ask: async () => ({ granted: [] }) },
  choosePlace: async () => park,
}))

test('a place that was chosen keeps its name when that of the phone’s place comes late', async () => {
  let answer!: (found: { data: { district: string } }) => void
  vi.spyOn(appServerApi, 'getFormattedAddress').mockReturnValue(
    new Promise((done) => (answer = done as never)),
  )
  const where = useWhere()
  void where.locate()
  await flushPromises()
  await where.choose()
  answer({ data: { district: '东城区' } })
  await flushPromises()
  expect([where.name.value, where.location.value]).toEqual(['香山公园', '116.3,40'])
})
