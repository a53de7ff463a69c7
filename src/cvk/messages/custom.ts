/*
 * Defines the app's own kinds of messages and lists them for registration. The contents are built
 * by contentOf like the built-in ones, but loading this module registers nothing:
 * registerCustomMessages has to be called with a registry first.
 */
import { contentOf, contentKey, whole } from './fields'
import { contentHandling, CustomMessageContentType } from './contentTypes'
import { optional, scalar, text } from './kinds'
import { NotificationMessageContent } from './MessageContent'
import type { AnyContentClass, messageConfig } from './registry'

const {
  MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST: TEST,
  MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST_NOTIFICATION: TEST_NOTIFICATION,
  MESSAGE_CONTENT_TYPE_GIFT: GIFT,
} = CustomMessageContentType

export class TestCustomMessageContent extends contentOf(TEST, { content: whole('searchableContent', text) }, [
  'content',
]) {
  override digest() {
    return this.content
  }
}

/**
 * Built on NotificationMessageContent, so it supplies formatNotification where the other two
 * classes override digest.
 */
export class TestCustomNotificationMessageContent extends contentOf(
  TEST_NOTIFICATION,
  { tip: whole('content', text) },
  ['tip'],
  NotificationMessageContent,
) {
  override formatNotification() {
    return this.tip
  }
}

/**
 * The three fields share one JSON object in content. Without a receiver its key is left out, so a
 * gift made with 7 and 3 is sent as {"id":7,"num":3}.
 */
export class GiftMessageContent extends contentOf(
  GIFT,
  {
    id: contentKey('id', scalar),
    num: contentKey('num', scalar),
    /** absent when the gift is for the peer of a single chat */
    receiveUid: contentKey('receiveUid', optional(text)),
  },
  ['id', 'num', 'receiveUid'],
) {
  override digest() {
    return '赞赏消息'
  }
}

/**
 * Takes the flag from contentHandling, so a custom type needs an entry there before it can have a
 * row.
 */
const row = (name: string, type: CustomMessageContentType, contentClazz: AnyContentClass) => ({
  name,
  flag: contentHandling[type].flag,
  type,
  contentClazz,
})

/** The app's own kinds of messages, which the client registers when it starts. */
export const CustomMessageConfig = {
  CustomMessageContents: [
    row('testCustomMessage', TEST, TestCustomMessageContent),
    row('testCustomNotificationMessage', TEST_NOTIFICATION, TestCustomNotificationMessageContent),
    row('giftCustomMessage', GIFT, GiftMessageContent),
  ],

  registerCustomMessages(client: Pick<typeof messageConfig, 'registerMessageContent'>) {
    // Reads the list through the constant and not through this, so the function also works when it
    // is passed around detached.
    for (const { name, flag, type, contentClazz } of CustomMessageConfig.CustomMessageContents) {
      client.registerMessageContent(name, flag, type, contentClazz)
    }
  },
}
