import type { Component } from 'vue'
import {
  type CountedContentType,
  CustomMessageContentType,
  type MessageContent,
  MessageContentType,
} from '@/cvk'
import { PttSoundMessageContent } from '@/cvk/ptt/PttSoundMessageContent'
import ArticlesMessageContentView from './ArticlesMessageContentView.vue'
import AudioMessageContentView from './AudioMessageContentView.vue'
import CallStartMessageContentView from './CallStartMessageContentView.vue'
import CompositeMessageContentView from './CompositeMessageContentView.vue'
import ConferenceInviteMessageContentView from './ConferenceInviteMessageContentView.vue'
import FileMessageContentView from './FileMessageContentView.vue'
import GiftCustomMessageContentView from './GiftCustomMessageContentView.vue'
import ImageMessageContentView from './ImageMessageContentView.vue'
import LinkMessageContentView from './LinkMessageContentView.vue'
import LocationMessageContentView from './LocationMessageContentView.vue'
import RichNotificationMessageContentView from './RichNotificationMessageContentView.vue'
import StickerMessageContentView from './StickerMessageContentView.vue'
import StreamingTextMessageContentView from './StreamingTextMessageContentView.vue'
import TextMessageContentView from './TextMessageContentView.vue'
import UnknownMessageContentView from './UnknownMessageContentView.vue'
import UnsupportMessageContentView from './UnsupportMessageContentView.vue'
import UserCardMessageContentView from './UserCardMessageContentView.vue'
import VideoMessageContentView from './VideoMessageContentView.vue'

const { MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST, MESSAGE_CONTENT_TYPE_GIFT } = CustomMessageContentType

/** What the chat does with a kind of message. */
interface ContentLook {
  /** draws it inside its bubble */
  view: Component
  canQuote: boolean
  canForward: boolean
  /** needs the chat around it, as a player or a call does: chat records don't show it */
  onlyInChats?: true
}

const looks: Record<CountedContentType, ContentLook> & Record<number, ContentLook> = {
  [MessageContentType.Text]: { view: TextMessageContentView, canQuote: true, canForward: true },
  [MessageContentType.P_Text]: { view: TextMessageContentView, canQuote: true, canForward: true },
  [MessageContentType.Streaming_Text_Generating]: {
    view: StreamingTextMessageContentView,
    canQuote: true,
    canForward: true,
  },
  [MessageContentType.Streaming_Text_Generated]: {
    view: StreamingTextMessageContentView,
    canQuote: true,
    canForward: true,
  },
  [MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST]: {
    view: TextMessageContentView,
    canQuote: true,
    canForward: true,
  },
  [MessageContentType.Voice]: {
    view: AudioMessageContentView,
    canQuote: false,
    canForward: false,
    onlyInChats: true,
  },
  [PttSoundMessageContent.TYPE]: { view: AudioMessageContentView, canQuote: false, canForward: false },
  [MessageContentType.Image]: { view: ImageMessageContentView, canQuote: true, canForward: true },
  [MessageContentType.Location]: { view: LocationMessageContentView, canQuote: true, canForward: true },
  [MessageContentType.File]: { view: FileMessageContentView, canQuote: true, canForward: true },
  [MessageContentType.Video]: { view: VideoMessageContentView, canQuote: false, canForward: true },
  [MessageContentType.Sticker]: { view: StickerMessageContentView, canQuote: true, canForward: true },
  [MessageContentType.Link]: { view: LinkMessageContentView, canQuote: true, canForward: true },
  [MessageContentType.UserCard]: {
    view: UserCardMessageContentView,
    canQuote: true,
    canForward: true,
    onlyInChats: true,
  },
  [MessageContentType.Composite_Message]: {
    view: CompositeMessageContentView,
    canQuote: false,
    canForward: true,
  },
  [MessageContentType.Rich_Notification]: {
    view: RichNotificationMessageContentView,
    canQuote: true,
    canForward: true,
  },
  [MessageContentType.Articles]: { view: ArticlesMessageContentView, canQuote: true, canForward: true },
  [MessageContentType.StartSecretChat_Notification]: {
    view: UnsupportMessageContentView,
    canQuote: true,
    canForward: true,
  },
  [MessageContentType.VOIP_CONTENT_TYPE_START]: {
    view: CallStartMessageContentView,
    canQuote: false,
    canForward: true,
    onlyInChats: true,
  },
  [MessageContentType.CONFERENCE_CONTENT_TYPE_INVITE]: {
    view: ConferenceInviteMessageContentView,
    canQuote: false,
    canForward: true,
    onlyInChats: true,
  },
  [MESSAGE_CONTENT_TYPE_GIFT]: {
    view: GiftCustomMessageContentView,
    canQuote: true,
    canForward: false,
    onlyInChats: true,
  },
}

const unknown: ContentLook = { view: UnknownMessageContentView, canQuote: true, canForward: true }

export const lookOf = ({ type }: MessageContent) => looks[type] ?? unknown
