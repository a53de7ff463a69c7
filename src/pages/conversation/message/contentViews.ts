import type { Component } from 'vue'
import {
  type CountedContentType,
  CustomMessageContentType,
  type MessageContent,
  MessageContentType,
} from '@/cvk'
import LinkMessageContentView from './LinkMessageContentView.vue'
import StreamingTextMessageContentView from './StreamingTextMessageContentView.vue'
import TextMessageContentView from './TextMessageContentView.vue'
import UnknownMessageContentView from './UnknownMessageContentView.vue'
import UnsupportMessageContentView from './UnsupportMessageContentView.vue'

const { MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST, MESSAGE_CONTENT_TYPE_GIFT } = CustomMessageContentType

const views: Record<CountedContentType, Component> & Record<number, Component> = {
  [MessageContentType.Text]: TextMessageContentView,
  [MessageContentType.P_Text]: TextMessageContentView,
  [MessageContentType.Streaming_Text_Generating]: StreamingTextMessageContentView,
  [MessageContentType.Streaming_Text_Generated]: StreamingTextMessageContentView,
  [MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST]: TextMessageContentView,
  [MessageContentType.Voice]: UnsupportMessageContentView,
  [MessageContentType.Image]: UnsupportMessageContentView,
  [MessageContentType.Location]: UnsupportMessageContentView,
  [MessageContentType.File]: UnsupportMessageContentView,
  [MessageContentType.Video]: UnsupportMessageContentView,
  [MessageContentType.Sticker]: UnsupportMessageContentView,
  [MessageContentType.Link]: LinkMessageContentView,
  [MessageContentType.UserCard]: UnsupportMessageContentView,
  [MessageContentType.Composite_Message]: UnsupportMessageContentView,
  [MessageContentType.Rich_Notification]: UnsupportMessageContentView,
  [MessageContentType.Articles]: UnsupportMessageContentView,
  [MessageContentType.StartSecretChat_Notification]: UnsupportMessageContentView,
  [MessageContentType.VOIP_CONTENT_TYPE_START]: UnsupportMessageContentView,
  [MessageContentType.CONFERENCE_CONTENT_TYPE_INVITE]: UnsupportMessageContentView,
  [MESSAGE_CONTENT_TYPE_GIFT]: UnsupportMessageContentView,
}

/** What draws a content inside its bubble. */
export const viewOf = ({ type }: MessageContent) => views[type] ?? UnknownMessageContentView
