import { flushPromises, mount } from '@vue/test-utils'
import { Picker } from 'vant'
import { expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import PlaceSheet from './PlaceSheet.vue'
import { anyPlace, Scope } from './searchPlace'

test('a district counts no more in another city', async () => {
  vi.spyOn(appServerApi, 'getFilterOptions').mockImplementation(async (longitude) => {
    const name = longitude === 116 ? '朝阳区' : '黄浦区'
    return { code: 200, msg: '', data: { distances: [], districts: [{ name, code: name }] } }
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
  await sheet.setProps({ spot: { longitude: 121, latitude: 31 } })
  await flushPromises()
  expect(sheet.emitted('pick')!.slice(1)).toEqual([[anyPlace(), '']])
})
