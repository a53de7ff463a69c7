/*
 * Defines the messages that invite to a conference, switch the audience setting, remove a member
 * and carry commands between host and members. Each class is a table of fields handed to
 * contentOf, which supplies encoding and decoding. The conference's id travels as the payload's
 * content, and the other fields have short keys of their own.
 */
import { ConferenceCommandType } from './conferenceCommands'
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
    // The table has no field for pushContent, so it is added once the inherited encode has built
    // the payload.
    payload.pushContent = '会议邀请'
    return payload
  }
}

/**
 * The key a holds audience here but audioOnly in the invitation, and it is read by truth instead
 * of positive.
 */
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

/**
 * A false boolValue is written as undefined, which JSON text leaves out, so a missing b and a no
 * are the same thing.
 */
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
  /**
   * Lets code that has only the class reach the codes, as in
   * ConferenceCommandMessageContent.ConferenceCommandType.FOCUS.
   */
  static ConferenceCommandType = ConferenceCommandType
}
