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
  neverQuoted?: true
  neverForwarded?: true
  /** needs the chat around it, as a player or a call does: chat records don't show it */
  onlyInChats?: true
}

const looks: Record<CountedContentType, ContentLook> & Record<number, ContentLook> = {
  [MessageContentType.Text]: { view: TextMessageContentView },
  [MessageContentType.P_Text]: { view: TextMessageContentView },
  [MessageContentType.Streaming_Text_Generating]: { view: StreamingTextMessageContentView },
  [MessageContentType.Streaming_Text_Generated]: { view: StreamingTextMessageContentView },
  [MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST]: { view: TextMessageContentView },
  [MessageContentType.Voice]: {
    view: AudioMessageContentView,
    neverQuoted: true,
    neverForwarded: true,
    onlyInChats: true,
  },
  [PttSoundMessageContent.TYPE]: { view: AudioMessageContentView, neverQuoted: true, neverForwarded: true },
  [MessageContentType.Image]: { view: ImageMessageContentView },
  [MessageContentType.Location]: { view: LocationMessageContentView },
  [MessageContentType.File]: { view: FileMessageContentView },
  [MessageContentType.Video]: { view: VideoMessageContentView, neverQuoted: true },
  [MessageContentType.Sticker]: { view: StickerMessageContentView },
  [MessageContentType.Link]: { view: LinkMessageContentView },
  [MessageContentType.UserCard]: { view: UserCardMessageContentView, onlyInChats: true },
  [MessageContentType.Composite_Message]: { view: CompositeMessageContentView, neverQuoted: true },
  [MessageContentType.Rich_Notification]: { view: RichNotificationMessageContentView },
  [MessageContentType.Articles]: { view: ArticlesMessageContentView },
  [MessageContentType.StartSecretChat_Notification]: { view: UnsupportMessageContentView },
  [MessageContentType.VOIP_CONTENT_TYPE_START]: {
    view: CallStartMessageContentView,
    neverQuoted: true,
    onlyInChats: true,
  },
  [MessageContentType.CONFERENCE_CONTENT_TYPE_INVITE]: {
    view: ConferenceInviteMessageContentView,
    neverQuoted: true,
    onlyInChats: true,
  },
  [MESSAGE_CONTENT_TYPE_GIFT]: {
    view: GiftCustomMessageContentView,
    neverForwarded: true,
    onlyInChats: true,
  },
}

const unknown: ContentLook = { view: UnknownMessageContentView }

export const lookOf = ({ type }: MessageContent) => looks[type] ?? unknown
