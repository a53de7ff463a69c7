import { expect, it } from 'vitest'
import { h } from 'vue'
import { Conversation, Message, MessageStatus, TextMessageContent, UserInfo } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import type { ListedMessage } from '@/store'
import { openInPhone } from '../../openInPhone'
import NormalOutMessageContentContainerView from './NormalOutMessageContentContainerView.vue'

it('sends a message that failed again to those alone for whom it was meant', async () => {
  const im = installImDouble()
  const message = new Message(new Conversation(1, 'g'), new TextMessageContent('只给你')) as ListedMessage
  Object.assign(message, { status: MessageStatus.SendFailure, to: ['lin'], _from: new UserInfo() })
  const phone = await openInPhone(() =>
    h(NormalOutMessageContentContainerView, { message, continues: false }),
  )
  await phone.tap('发送失败，点此重发')
  await phone.tap('发送')
  await phone.settled()
  expect(im.called('sendMessage').map(([, , receivers]) => receivers)).toEqual([['lin']])
})
