import { contentOf, maybeKey, whole } from './fields'
import { MessageContentType } from './contentTypes'
import { type Kind, number, optional, text, truth } from './kinds'

/** A yes or no written as 1 or 0; any larger number counts as yes too. */
const positive: Kind<boolean> = { initial: false, write: Number, read: (raw) => Number(raw) > 0 }

export class ConferenceInviteMessageContent extends contentOf(
  MessageContentType.CONFERENCE_CONTENT_TYPE_INVITE,
  {
    /** the conference's id */
    callId: whole('content', text),
    host: maybeKey('h', text),
    startTime: maybeKey('s', optional(number)),
    title: maybeKey('t', text),
    desc: maybeKey('d', optional(text)),
    /** to join as one of the audience */
    audience: maybeKey('audience', positive),
    advanced: maybeKey('advanced', positive),
    audioOnly: maybeKey('a', positive),
    pin: maybeKey('p', optional(text)),
  },
  ['callId', 'host', 'title', 'desc', 'startTime', 'audioOnly', 'audience', 'advanced', 'pin'],
) {
  override digest() {
    return '[会议邀请]'
  }

  override encode() {
    const payload = super.encode()
    payload.pushContent = '会议邀请'
    return payload
  }
}

export class ConferenceChangeModeContent extends contentOf(
  MessageContentType.CONFERENCE_CONTENT_TYPE_CHANGE_MODE,
  { callId: whole('content', text), audience: maybeKey('a', truth) },
  ['callId', 'audience'],
) {}

export class ConferenceKickoffMemberContent extends contentOf(
  MessageContentType.CONFERENCE_CONTENT_TYPE_KICKOFF_MEMBER,
  { callId: whole('content', text) },
  ['callId'],
) {}

/** What a host asks of the members, and they of the host. */
export enum ConferenceCommandType {
  MUTE_ALL_AUDIO = 0,
  CANCEL_MUTE_ALL_AUDIO = 1,
  REQUEST_MUTE_AUDIO = 2,
  REJECT_UNMUTE_AUDIO_REQUEST = 3,
  APPLY_UNMUTE_AUDIO = 4,
  APPROVE_UNMUTE_AUDIO = 5,
  APPROVE_ALL_UNMUTE_AUDIO = 6,
  HANDUP = 7,
  PUT_HAND_DOWN = 8,
  PUT_ALL_HAND_DOWN = 9,
  RECORDING = 10,
  FOCUS = 11,
  CANCEL_FOCUS = 12,
  MUTE_ALL_VIDEO = 13,
  CANCEL_MUTE_ALL_VIDEO = 14,
  REQUEST_MUTE_VIDEO = 15,
  REJECT_UNMUTE_VIDEO_REQUEST = 16,
  APPLY_UNMUTE_VIDEO = 17,
  APPROVE_UNMUTE_VIDEO = 18,
  APPROVE_ALL_UNMUTE_VIDEO = 19,
}

export class ConferenceCommandMessageContent extends contentOf(
  MessageContentType.CONFERENCE_CONTENT_TYPE_COMMAND,
  {
    conferenceId: whole('content', text),
    commandType: maybeKey('t', number as Kind<ConferenceCommandType>),
    /** null in JSON when the command concerns everybody */
    targetUserId: maybeKey('u', { ...text, write: (id) => id || null }),
    boolValue: maybeKey('b', { ...truth, write: (yes) => yes || undefined }),
  },
  ['conferenceId', 'commandType', 'targetUserId', 'boolValue'],
) {
  static ConferenceCommandType = ConferenceCommandType
}
