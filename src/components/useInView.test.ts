import { expect, test, vi } from 'vitest'
import { h, useTemplateRef } from 'vue'
import { goBack, openPage } from '@/host'
import { openInPhone } from '@/pages/openInPhone'
import { useInView } from './useInView'

test('what a page shows is still in view when one comes back to it', async () => {
  let look = (_isIntersecting: boolean) => {}
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(seen: (entries: { isIntersecting: boolean }[]) => void) {
        look = (isIntersecting) => seen([{ isIntersecting }])
      }
      observe() {}
      disconnect() {}
    },
  )
  const phone = await openInPhone({
    setup() {
      const isInView = useInView(useTemplateRef<Element>('mark'))
      return () => h('p', { ref: 'mark' }, isInView.value ? '看得见' : '看不见')
    },
  })
  const hide = look
  await openPage('/pages/settings/AboutUs')
  hide(false)
  goBack()
  await phone.settled()
  expect(phone.top().text()).toContain('看得见')
  hide(false)
  await phone.settled()
  expect(phone.top().text()).toContain('看不见')
})
