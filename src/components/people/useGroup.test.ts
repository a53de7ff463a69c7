import { defineComponent, h } from 'vue'
import { expect, test } from 'vitest'
import { CHAT_LIST } from '@/app/routes'
import { cvk, EventType } from '@/cvk'
import { onAskUnsaved } from '@/host'
import { topPage } from '@/host/pages'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '@/pages/openInPhone'
import { useGroup } from './useGroup'

test.each([
  ['is gone', 1, false, '该群已解散', true],
  ['has removed the user', 0, false, '你已不在这个群', true],
  ['has removed the user, who is writing', 0, true, '你已不在这个群', false],
])('a page about a group that %s', async (_, deleted, isUnsaved, words, closes) => {
  let isIn = true
  installImDouble({
    getUserId: () => 'lin',
    getConnectionStatus: () => 1,
    getGroupInfo: (target) => ({ target, deleted: isIn ? 0 : deleted }),
    getGroupMember: () => (isIn ? { memberId: 'lin', type: 0 } : null),
  })
  if (!cvk.isInitialized) cvk.init()
  const phone = await openInPhone(
    defineComponent(() => {
      useGroup('g')
      onAskUnsaved(() => isUnsaved)
      return () => h('p')
    }),
  )
  isIn = false
  cvk.eventEmitter.emit(EventType.GroupInfosUpdate, [])
  await phone.settled()
  expect(phone.screen.text()).toContain(words)
  expect(`/${topPage()!.route}` === CHAT_LIST).toBe(closes)
})
