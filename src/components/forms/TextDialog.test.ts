import { defineComponent, h, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { openPage } from '@/host'
import { openInPhone } from '@/pages/openInPhone'
import TextDialog from './TextDialog.vue'

const save = vi.fn()

/** A dialog for a group's name, which another manager changes once it is open. */
async function open() {
  const isOpen = ref(false)
  const value = ref('读书会')
  save.mockClear()
  const phone = await openInPhone(
    defineComponent(() => () => {
      const update = (is: boolean) => (isOpen.value = is)
      const props = { open: isOpen.value, 'onUpdate:open': update, value: value.value, save }
      return h(TextDialog, { title: '群聊名称', placeholder: '', ...props })
    }),
  )
  isOpen.value = true
  await phone.settled()
  value.value = '读书会 2'
  return { phone, isOpen, field: phone.screen.get('input') }
}

test('saves what was typed, and nothing for somebody who changed nothing', async () => {
  const { phone, isOpen } = await open()
  await phone.tap('确定')
  expect([isOpen.value, save.mock.calls]).toEqual([false, []])

  const { field } = await open()
  await field.setValue('夜读')
  await phone.tap('确定')
  expect(save).toHaveBeenCalledExactlyOnceWith('夜读')
})

test('keeps what was typed while a call covers its page', async () => {
  const { phone, isOpen, field } = await open()
  await field.setValue('夜读')
  await openPage('/pages/settings/AboutUs')
  await phone.settled()
  await phone.tap('返回')
  expect([isOpen.value, field.element.value]).toEqual([true, '夜读'])
})

test('closes by Escape', async () => {
  const { isOpen, field } = await open()
  await field.trigger('keydown', { key: 'Escape' })
  expect(isOpen.value).toBe(false)
})
