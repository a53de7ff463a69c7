import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { Conversation, GiftMessageContent, Message, toLong } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { notificationUtils } from '@/services/notificationUtils'
import type { ListedMessage } from '@/store'
import GiftCustomMessageContentView from './GiftCustomMessageContentView.vue'

it('a gift is heard once, never from somebody whom the user has blocked, and names people as their messages do', () => {
  installImDouble({
    getUserId: () => 'me',
    getUserInfo: (uid, _, groupId) => ({ uid, displayName: '林晓雨', groupAlias: groupId && '小雨' }),
    isBlackListed: (id) => id === 'pest',
  })
  const heard = vi.spyOn(notificationUtils, 'playGiftNotification').mockReturnValue()
  const show = (uid: number, from: string) => {
    const message = new Message(new Conversation(1, 'crew'), new GiftMessageContent(1, 1, 'me'))
    const props = { message: Object.assign(message, { messageUid: toLong(uid), from }) as ListedMessage }
    expect(mount(GiftCustomMessageContentView, { props }).get('.to').text()).toBe('To:小雨')
    return heard.mock.calls.length
  }
  expect([show(1, 'pest'), show(2, 'gu'), show(2, 'gu')]).toEqual([0, 1, 1])
})
