import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { viewLater } from './viewLater'

test('a part that did not come is asked for again by a tap, with what it is told', async () => {
  const Panel = { props: ['name'], template: '<p>{{ name }}</p>' }
  const load = vi.fn().mockRejectedValueOnce(new Error('lost')).mockResolvedValue({ default: Panel })
  const page = mount(viewLater(load), { attrs: { name: '表情' } })
  await vi.waitFor(() => expect(page.text()).toContain('没能打开'))
  await page.get('button').trigger('click')
  await vi.waitFor(() => expect(page.text()).toBe('表情'))
})
