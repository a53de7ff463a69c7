import { expect, test, vi } from 'vitest'
import TextEditor from '@/components/forms/TextEditor.vue'
import { cvk, EventType } from '@/cvk'
import { topPage } from '@/host/pages'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import GroupAnnouncementEdit from './GroupAnnouncementEdit.vue'

test('tells whoever was removed while writing why nothing can be saved, and keeps the text', async () => {
  let isIn = true
  installImDouble({
    getUserId: () => 'lin',
    getConnectionStatus: () => 1,
    getGroupInfo: (target) => ({ target, extra: isIn ? '' : '{"groupAnnouncement":"新的"}' }),
    getGroupMember: () => (isIn ? { memberId: 'lin', type: 2 } : null),
  })
  if (!cvk.isInitialized) cvk.init()
  const phone = await openInPhone(GroupAnnouncementEdit, { groupId: 'g' })
  const editor = await vi.waitFor(() => phone.screen.getComponent(TextEditor))
  editor.vm.$emit('update:modelValue', '八点见')
  isIn = false
  cvk.eventEmitter.emit(EventType.GroupInfosUpdate, [])
  await phone.settled()
  await phone.tap('完成')
  expect(phone.screen.find('[role="dialog"]').exists()).toBe(false)
  expect(phone.screen.text()).toContain('你已不在这个群')
  expect(editor.props('modelValue')).toBe('八点见')
})

test('who puts the old text back after a lost answer has it saved', async () => {
  let extra = '{"groupAnnouncement":"七点见"}'
  const im = installImDouble({
    getUserId: () => 'lin',
    getConnectionStatus: () => 1,
    getGroupInfo: (target) => ({ target, extra }),
    getGroupMember: () => ({ memberId: 'lin', type: 2 }),
    modifyGroupInfo(...values) {
      extra = values[2]
      if (extra.includes('八')) values.at(-1)(1)
      else values.at(-2)()
    },
  })
  if (!cvk.isInitialized) cvk.init()
  const phone = await openInPhone(GroupAnnouncementEdit, { groupId: 'g' })
  const editor = await vi.waitFor(() => phone.screen.getComponent(TextEditor))
  for (const text of ['八点见', '七点见']) {
    editor.vm.$emit('update:modelValue', text)
    await phone.settled()
    expect(topPage()!.isUnsaved).toBe(true)
    await phone.tap('完成')
    cvk.eventEmitter.emit(EventType.GroupInfosUpdate, [])
  }
  expect(im.called('modifyGroupInfo')).toHaveLength(2)
  expect(extra).toContain('七点见')
})
