import { watch } from 'vue'
import { Config } from '@/base/config'
import {
  cvk,
  EventType,
  JoinCallRequestMessageContent,
  type Message,
  MultiCallOngoingMessageContent,
} from '@/cvk'
import { avengineKit, CallState } from '@/cvk/av'
import { call } from './runningCall'

const EVERY = 1000

/** While a group's call runs that this phone has begun, the group hears of it each second, and who asks is let in. */
export function announceGroupCalls() {
  let announcing: ReturnType<typeof setInterval> | undefined
  cvk.eventEmitter.on(EventType.ReceiveMessage, letIn)
  watch(isAnnouncer, (is) => {
    clearInterval(announcing)
    if (is) announcing = setInterval(announce, EVERY)
  })
}

/** A member asks to be let into the call that this phone announces. */
function letIn({ messageContent, from }: Message) {
  if (!(messageContent instanceof JoinCallRequestMessageContent) || !isAnnouncer()) return
  const { callId } = call.session!
  if (messageContent.callId === callId) avengineKit.inviteNewParticipant(callId, [from])
}

function isAnnouncer() {
  const { multiCall, state, initiator } = call.session ?? {}
  return (
    Config.ENABLE_MULTI_CALL_AUTO_JOIN &&
    !!multiCall &&
    state === CallState.Connected &&
    initiator === cvk.getUserId()
  )
}

/** Tells the group of the call, so that others can join. */
function announce() {
  const { callId, initiator, audioOnly, conversation } = call.session!
  const targets = call.people.filter(({ isSelf }) => !isSelf).map(({ userId }) => userId)
  const news = new MultiCallOngoingMessageContent(callId, initiator, audioOnly, targets)
  void cvk.sendConversationMessage(conversation, news)
}
