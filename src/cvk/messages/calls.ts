/*
 * Defines the messages that start, steer and end audio and video calls, and the lines a chat shows
 * about them. Each class hands a table of fields to contentOf, which supplies encoding and
 * decoding; the overrides add what a table can't express, such as push texts, digests and a
 * fallback from a list of targets to a single one. Messages between call engines extend
 * SignalContent and have an empty digest, while notices extend NotificationMessageContent, whose
 * digest calls formatNotification.
 */
import { fromBase64 } from '../base64'
import type { Message } from '../model/Message'
import type { ReceivedPayload } from '../model/MessagePayload'
import { contentOf, extraKey, key, whole } from './fields'
import { MessageContentType } from './contentTypes'
import { bit, list, long, number, optional, packed, text, truth } from './kinds'
import { MessageContent, NotificationMessageContent } from './MessageContent'
import { lookUps } from '../lookUps'

/**
 * One field definition shared by the call messages below, so the call's id sits in the payload's
 * content for each of them.
 */
const callId = whole('content', text)

/** The record of a call in the chat. */
export class CallStartMessageContent extends contentOf(
  MessageContentType.VOIP_CONTENT_TYPE_START,
  {
    callId,
    connectTime: key('c', optional(number)),
    endTime: key('e', optional(number)),
    /** 0 not answered, 1 under way */
    status: key('s', number),
    audioOnly: key('a', bit),
    targetIds: key('ts', list()),
    /** for peers that know one target only */
    targetId: key('t', optional(text)),
    pin: key('p', optional(text)),
    sdkType: key('ty', number),
  },
  [],
) {
  override digest() {
    return this.audioOnly ? '[语音通话]' : '[视频通话]'
  }

  /**
   * targetId is overwritten from the list before super.encode() runs, because the fields are
   * written there: with targetIds ['a', 'b'] a peer that reads only t gets 'a'. An empty list
   * leaves it undefined.
   */
  override encode() {
    this.targetId = this.targetIds[0]
    const payload = super.encode()
    payload.pushContent = '音视频通话邀请'
    const { callId, audioOnly, targetIds: participants } = this
    // The targets go out under the name participants here, not targetIds.
    payload.pushData = JSON.stringify({ callId, audioOnly, participants })
    return payload
  }

  override decode(payload: ReceivedPayload) {
    super.decode(payload)
    // The way back for senders that fill only t: no ts and a targetId of 'a' give ['a']. A list
    // that isn't empty wins over t.
    if (!this.targetIds.length && this.targetId) this.targetIds = [this.targetId]
  }
}

/** What the engines of a call say to each other; nobody sees it. */
class SignalContent extends MessageContent {
  override digest() {
    return ''
  }
}

/** "1" or "0" */
const audioOnly = whole('binaryContent', packed(bit))

export class CallAnswerMessageContent extends contentOf(
  MessageContentType.VOIP_CONTENT_TYPE_ACCEPT,
  { callId, audioOnly, inviteMessageUid: extraKey('u', long) },
  [],
  SignalContent,
) {}

/**
 * Differs from CallAnswerMessageContent in two ways: it has no uid of the invitation, and
 * contentHandling flags it Transparent where the other is No_Persist.
 */
export class CallAnswerTMessageContent extends contentOf(
  MessageContentType.VOIP_CONTENT_TYPE_ACCEPT_T,
  { callId, audioOnly },
  [],
  SignalContent,
) {}

export class CallModifyMessageContent extends contentOf(
  MessageContentType.VOIP_CONTENT_TYPE_MODIFY,
  { callId, audioOnly },
  [],
  SignalContent,
) {}

export class CallSignalMessageContent extends contentOf(
  MessageContentType.VOIP_CONTENT_TYPE_SIGNAL,
  { callId, payload: whole('binaryContent', packed(text)) },
  [],
  SignalContent,
) {}

export class CallByeMessageContent extends contentOf(
  MessageContentType.VOIP_CONTENT_TYPE_END,
  { callId, reason: key('r', optional(number)), inviteMsgUid: key('u', long) },
  [],
  SignalContent,
) {
  override encode() {
    const payload = super.encode()
    // pushData is the decoded text of binaryContent, so super.encode() has to fill that first.
    payload.pushData = fromBase64(payload.binaryContent!)
    return payload
  }
}

export class CallAddParticipantMessageContent extends contentOf(
  MessageContentType.VOIP_CONTENT_TYPE_ADD_PARTICIPANT,
  {
    callId,
    initiator: key('initiator', text),
    audioOnly: key('audioOnly', bit),
    pin: key('pin', optional(text)),
    participants: key('participants', list()),
    existParticipants: key('existParticipants', list<{ userId: string }>()),
    autoAnswer: key('autoAnswer', truth),
    clientId: key('clientId', optional(text)),
  },
  [],
  NotificationMessageContent,
) {
  override encode() {
    const payload = super.encode()
    const { callId, audioOnly, participants } = this
    // The field holds objects, the push data bare ids: [{ userId: 'a' }] becomes ['a'].
    const existParticipants = this.existParticipants.map((participant) => participant.userId)
    payload.pushData = JSON.stringify({ callId, audioOnly, participants, existParticipants })
    return payload
  }

  /**
   * The signed-in user appears as 您: as the inviter by fromSelf, which is set after decoding, and
   * as an invitee by comparing ids with myId. If X invites the user and B, the line reads "X邀请 您 B
   * 加入了通话". An error thrown by a look-up is caught in the inherited digest, which then gives an
   * empty line.
   */
  override formatNotification({ conversation }: Message) {
    const name = (id: string) => lookUps.memberName(conversation.target, id)
    const me = lookUps.myId()
    const added = this.participants.map((id) => ` ${id === me ? '您' : name(id)}`)
    return `${this.fromSelf ? '您' : name(this.initiator)}邀请${added.join('')} 加入了通话`
  }
}

export class CallMuteVideoMessageContent extends contentOf(
  MessageContentType.VOIP_CONTENT_TYPE_MUTE_VIDEO,
  {
    callId,
    existParticipants: key('existParticipants', list<{ userId: string }>()),
    videoMuted: key('videoMuted', truth),
  },
  [],
  NotificationMessageContent,
) {
  override formatNotification() {
    return 'mute video'
  }
}

/** Tells a group again and again that a call is going on. */
export class MultiCallOngoingMessageContent extends contentOf(
  MessageContentType.VOIP_Multi_Call_Ongoing,
  {
    callId,
    initiator: key('initiator', text),
    audioOnly: key('audioOnly', bit),
    /** who takes part, the sender left out */
    targets: key('targets', list()),
  },
  ['callId', 'initiator', 'audioOnly', 'targets'],
) {
  override digest({ conversation }: Message) {
    // Until the client has put in its own look-ups, the initiator shows as an id in angle
    // brackets.
    return `${lookUps.memberName(conversation.target, this.initiator)} 发起的通话`
  }
}

export class JoinCallRequestMessageContent extends contentOf(
  MessageContentType.VOIP_Join_Call_Request,
  { callId, clientId: key('clientId', text) },
  ['callId', 'clientId'],
  SignalContent,
) {}
