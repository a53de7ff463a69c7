import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { phone } from '../phone'
import PlacePicker from './PlacePicker.vue'

const park = { name: '香山公园', address: '买卖街40号', longitude: 116.19, latitude: 39.99 }
const findPlaces = vi.hoisted(() => vi.fn())
vi.mock('./maps', () => ({ findPlaces, mapPicture: () => '' }))

test('who keeps the position private searches the whole country for a place, and tells nobody where they are', async () => {
  vi.useFakeTimers()
  phone.permissions = { ACCESS_FINE_LOCATION: 'never' }
  findPlaces.mockResolvedValue([park])
  const picker = mount(PlacePicker)
  expect(picker.text()).not.toMatch('当前位置')
  expect(picker.findAll('.done')).toEqual([])
  await flushPromises()
  await picker.get('input').setValue('香山')
  expect(picker.text()).not.toMatch('没有找到')
  vi.runAllTimers()
  await flushPromises()
  await picker.get('li button').trigger('click')
  await picker.get('.done').trigger('click')
  expect(findPlaces.mock.calls).toEqual([[undefined, '香山', expect.anything()]])
  expect(picker.emitted('end')).toEqual([[park]])
  vi.useRealTimers()
})

test('a place that is far from the phone is found, too', async () => {
  vi.useFakeTimers()
  phone.permissions = { ACCESS_FINE_LOCATION: 'granted' }
  findPlaces.mockImplementation(async (around) => (around ? [] : [park]))
  const picker = mount(PlacePicker)
  await picker.get('input').setValue('香山')
  await vi.runAllTimersAsync()
  expect(picker.get('li').text()).toContain('香山公园')
  vi.useRealTimers()
})
