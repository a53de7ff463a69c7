import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { Conversation, GiftMessageContent, Message, toLong } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { notificationUtils } from '@/services/notificationUtils'
import type { ListedMessage } from '@/store'
import GiftCustomMessageContentView from './GiftCustomMessageContentView.vue'

it('a gift is heard once, and never from somebody whom the user has blocked', () => {
  installImDouble({ getUserId: () => 'me', getUserInfos: () => [], isBlackListed: (id) => id === 'pest' })
  const heard = vi.spyOn(notificationUtils, 'playGiftNotification').mockReturnValue()
  const show = (uid: number, from: string) => {
    const message = new Message(new Conversation(1, 'crew'), new GiftMessageContent(1, 1, 'me'))
    const props = { message: Object.assign(message, { messageUid: toLong(uid), from }) as ListedMessage }
    mount(GiftCustomMessageContentView, { props })
    return heard.mock.calls.length
  }
  expect([show(1, 'pest'), show(2, 'gu'), show(2, 'gu')]).toEqual([0, 1, 1])
})
