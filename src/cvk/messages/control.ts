/*
 * Declares contents that carry signals and requests, such as typing, unread marks and deletions,
 * as tables of fields. contentOf makes encode, decode and a constructor from a table, the last
 * list being the order of the constructor's arguments. Methods are written out where a fixed
 * digest or an extra payload part is needed.
 */
import { contentOf, key, whole } from './fields'
import { MessageContentType } from './contentTypes'
import { decimal, long, number, packed, text } from './kinds'
import { MessageContentMediaType } from './media'

/** Another device of the same user marked a conversation as unread from this message on. */
export class MarkUnreadMessageContent extends contentOf(
  MessageContentType.Mark_Unread_Sync,
  { messageUid: key('u', long), timestamp: key('t', long) },
  ['messageUid', 'timestamp'],
) {}

export class EnterChannelChatMessageContent extends contentOf(
  MessageContentType.Enter_Channel_Chat,
  {},
  [],
) {}

export class LeaveChannelChatMessageContent extends contentOf(
  MessageContentType.Leave_Channel_Chat,
  {},
  [],
) {}

export class ChannelMenuEventMessageContent extends contentOf(
  MessageContentType.Channel_Menu_Event,
  {
    menu: whole('content', {
      initial: undefined as unknown,
      write: JSON.stringify,
      // An absent or empty content is passed through as it is, since JSON.parse would throw on it.
      read: (raw) => raw && JSON.parse(raw),
    }),
  },
  ['menu'],
) {}

/**
 * The uid fills binaryContent by itself, as bare digits and not under a key of a JSON object.
 */
export class DeleteMessageContent extends contentOf(
  MessageContentType.DeleteMessage_Notification,
  { operatorId: whole('content', text), messageUid: whole('binaryContent', packed(long)) },
  ['operatorId', 'messageUid'],
) {}

/**
 * The number travels as text, so TYPING_LOCATION is sent as '3'.
 */
export class TypingMessageContent extends contentOf(
  MessageContentType.Typing,
  { typingType: whole('content', decimal) },
  ['typingType'],
) {
  static TYPING_TEXT = 0
  static TYPING_VOICE = 1
  static TYPING_CAMERA = 2
  static TYPING_LOCATION = 3
  static TYPING_FILE = 4

  override digest() {
    return ''
  }
}

/**
 * The empty order means that the constructor takes no values; platform and sessionId are set
 * afterwards.
 */
export class PCLoginRequestMessageContent extends contentOf(
  MessageContentType.PC_Login_Request,
  { platform: key('p', number), sessionId: key('t', text) },
  [],
) {
  override digest() {
    return '[PC请求登录]'
  }

  override encode() {
    const payload = super.encode()
    // Not one of the fields, so it is added once they are written, and decode doesn't read it
    // back.
    payload.mediaType = MessageContentMediaType.File
    return payload
  }
}
