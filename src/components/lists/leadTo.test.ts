import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h, shallowRef, withDirectives } from 'vue'
import { leadTo, vPlaceOf } from './leadTo'

test('a record that was read anew is found where the page shows it', async () => {
  const seen = vi.spyOn(Element.prototype, 'scrollIntoView').mockImplementation(() => {})
  const records = shallowRef([{ id: 1 }, { id: 2 }])
  const rows = () =>
    records.value.map((one) => withDirectives(h('li', { key: one.id }, one.id), [[vPlaceOf, one]]))
  mount(defineComponent({ setup: () => () => h('ul', rows()) }))
  records.value = records.value.map((one) => ({ ...one }))
  expect((await leadTo(records.value[1]!))?.textContent).toBe('2')
  expect(seen).toHaveBeenCalledOnce()
})
