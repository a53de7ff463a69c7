import { beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { appServerApi } from '@/api'
import { Conversation, cvk, Message, TextMessageContent, toLong } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { type ListedMessage, store } from '@/store'
import { openInPhone } from '../../openInPhone'
import MessageMultiSelectionActionView from './MessageMultiSelectionActionView.vue'

/** As the chat page shows it. */
const Foot = () =>
  store.state.conversation.enableMessageMultiSelection ? h(MessageMultiSelectionActionView) : h('p')

beforeEach(() => {
  installImDouble({ getUserId: () => 'lin' })
  if (!cvk.isInitialized) cvk.init()
})

const said = Object.assign(new Message(new Conversation(1, 'crew'), new TextMessageContent('好')), {
  messageUid: toLong(1),
}) as ListedMessage

it.each([
  ['ends the selection when the messages are kept', false],
  ['begins no new one when the user has ended it before that', true],
])('%s', async (_, isEnded) => {
  let kept = (_answer: { id: number }) => {}
  vi.spyOn(appServerApi, 'favMessage').mockReturnValue(new Promise((done) => (kept = done)))
  store.toggleMessageMultiSelection(said)
  const phone = await openInPhone(Foot)
  await phone.tap('收藏')
  if (isEnded) await phone.tap('取消多选')
  kept({ id: 1 })
  await phone.settled()
  expect(store.state.conversation.enableMessageMultiSelection).toBe(false)
})
