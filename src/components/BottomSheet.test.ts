import { expect, test } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { openInPhone } from '@/pages/openInPhone'
import BottomSheet from './BottomSheet.vue'
import PickerSheet from './forms/PickerSheet.vue'

test.each([
  ['a sheet', BottomSheet, 'visible'],
  ['one with wheels', PickerSheet, 'open'],
])('%s takes the focus, so that Escape closes it, also one that comes open', async (_, Sheet, model) => {
  const isOpen = ref(true)
  const Page = defineComponent(() => () => {
    const shown = { [model]: isOpen.value, [`onUpdate:${model}`]: (is: boolean) => (isOpen.value = is) }
    return h(Sheet as never, { title: '礼物', ...shown })
  })
  const phone = await openInPhone(Page)
  for (const _ of [1, 2]) {
    expect(document.activeElement?.getAttribute('aria-label')).toBe('礼物')
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
    expect(isOpen.value).toBe(false)
    await phone.settled()
    isOpen.value = true
    await phone.settled()
  }
})
