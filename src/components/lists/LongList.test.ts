import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import LongList from './LongList.vue'

test('draws fifty rows, and more each time the reader gets near their end', async () => {
  let arrive = () => {}
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(seen: (entries: { isIntersecting: boolean }[]) => void) {
        arrive = () => seen([{ isIntersecting: true }])
      }
      observe() {}
      disconnect() {}
    },
  )
  const rows = Array.from({ length: 120 }, (_, i) => i)
  const list = mount(LongList, { props: { rows, rowKey: Number } })
  const drawn = [list.findAll('li').length]
  for (let i = 0; i < 3; i++) {
    arrive()
    await nextTick()
    drawn.push(list.findAll('li').length)
  }
  expect(drawn).toEqual([50, 100, 120, 120])
})
