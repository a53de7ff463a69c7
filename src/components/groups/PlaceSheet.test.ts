import { flushPromises, mount } from '@vue/test-utils'
import { Picker } from 'vant'
import { expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import { NoAnswer } from '@/base/errors'
import PlaceSheet from './PlaceSheet.vue'
import { anyPlace, Scope } from './searchPlace'

const distances = [{ id: 1, value: 1, valueStr: '1km', sort: 1 }]

test('a district counts no more in another city', async () => {
  const ask = vi.spyOn(appServerApi, 'getFilterOptions').mockImplementation(async (longitude) => {
    const name = longitude === 116 ? '朝阳区' : '黄浦区'
    return { code: 200, msg: '', data: { distances, districts: [{ name, code: name }] } }
  })
  const sheet = mount(PlaceSheet, {
    props: { open: true, spot: { longitude: 116, latitude: 40 } },
    global: { stubs: { PickerSheet: { setup: (_, { slots }) => slots.default } } },
  })
  await flushPromises()
  const picker = sheet.getComponent(Picker)
  picker.vm.$emit('update:modelValue', [Scope.District, '朝阳区'])
  picker.vm.$emit('confirm', { selectedOptions: [{ text: '选择商区' }, { text: '朝阳区' }] })
  await sheet.setProps({ spot: { longitude: 116, latitude: 39 } })
  await flushPromises()
  expect(sheet.emitted('pick')).toHaveLength(1)
  // The first answer gets lost.
  ask.mockRejectedValueOnce(new NoAnswer())
  await sheet.setProps({ open: false, spot: { longitude: 121, latitude: 31 } })
  await sheet.setProps({ open: true })
  await flushPromises()
  expect(sheet.emitted('pick')!.slice(1)).toEqual([[anyPlace(), '']])
})
