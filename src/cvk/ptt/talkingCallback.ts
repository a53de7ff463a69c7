import { logAt } from '@/base/log'
import type { Conversation } from '../model/Conversation'

/** What push-to-talk tells of a talk. Whoever asks for the floor puts its own operations over these. */
export const talkingCallback = {
  talkingPriority(conversation: Conversation) {
    logAt('log', __AT__, 'talkingPriority', conversation)
    return 0
  },
  onStartTalking(conversation: Conversation) {
    logAt('log', __AT__, 'onStartTalking', conversation)
  },
  onTalkingEnd(conversation: Conversation, reason?: number) {
    logAt('log', __AT__, 'onTalkingEnd', conversation, reason)
  },
  onRequestFail(conversation: Conversation, reason: number) {
    logAt('log', __AT__, 'onRequestFail', conversation, reason)
  },
  onAmplitudeUpdate(conversation: Conversation, amplitude: number) {
    logAt('log', __AT__, 'onAmplitudeUpdate', conversation, amplitude)
  },
}

export type TalkingCallback = typeof talkingCallback
