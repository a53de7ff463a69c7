import { Config } from '@/base/config'
import { Emitter } from '@/base/emitter'
import { logAt } from '@/base/log'
import { nativeEvents } from '@/host/events'
import { requireNativeModule } from '@/host/nativeModules'
import { cvk } from '../client'
import { PersistFlag } from '../messages'
import { Conversation } from '../model/Conversation'
import { PttSoundMessageContent } from './PttSoundMessageContent'
import type { TalkingCallback } from './talkingCallback'

/** The push-to-talk module. Conversations cross to it as JSON text. */
interface NativePtt {
  initClient(settings: Record<string, number | boolean>): void
  requestTalk(conversation: string, priority: number, ...told: ((values: any[]) => void)[]): void
  releaseTalking(conversation: string): void
  getMaxSpeakCount(conversation: string): number
  getMaxSpeakTime(conversation: string): number
  setSaveVoiceMessage: Setter<boolean>
  setConversationMaxSpeakTime: Setter<number>
  setConversationMaxSpeakerCount: Setter<number>
  setConversationPttSilent: Setter<boolean>
  isConversationPttSilent(conversation: string): boolean
  getTalkingStartTime(): number
  /** JSON text */
  getTalkingMembers(conversation: string): string
  getTalkingMemberCount(conversation: string): number
  setEnablePtt(conversation: string, enable: boolean): void
}

type Setter<Value> = (
  conversation: string,
  value: Value,
  success: () => void,
  failure: (code: number) => void,
) => void

/** What the module says of those who talk, with the conversation and then its own values. */
export interface PttEvents {
  userStartTalking: [conversation: Conversation, userId: string]
  userEndTalking: [conversation: Conversation, userId: string]
  receiveData: [conversation: Conversation, userId: string, data: unknown]
  userAmplitudeUpdate: [conversation: Conversation, userId: string, amplitude: number]
}

const settings = {
  singleChatMaxSpeakerCount: 1,
  groupChatMaxSpeakerCount: 3,
  singleChatSaveVoiceMessage: true,
  groupChatSaveVoiceMessage: true,
  /** in seconds */
  singleChatMaxSpeakTime: 60,
  groupChatMaxSpeakTime: 60,
  enablePriorityMode: false,
  enableGlobalPtt: true,
  enableFullDuplex: false,
}

const find = () => (Config.ENABLE_PTT ? requireNativeModule<NativePtt>('ptt-client') : undefined)

function client() {
  const found = find()
  if (!found) throw new Error('This phone has no push-to-talk')
  return found
}

/** The callbacks of the setters may be missing. */
const setter =
  <Value>(set: (module: NativePtt) => Setter<Value>) =>
  (conversation: Conversation, value: Value, success = () => {}, failure = (_code: number) => {}) =>
    set(client()).call(client(), textOf(conversation), value, () => success(), failure)

const textOf = ({ type, target, line }: Conversation) => JSON.stringify({ type, target, line })

/** Push-to-talk: while somebody holds a button, the others in the conversation hear them. */
export const pttClient = {
  eventEmitter: new Emitter<PttEvents>(),

  /** Whatever the switch says, without the module there is none. */
  isPttClientEnable: () => !!find(),

  init() {
    client().initClient(settings)
    nativeEvents.on('cvk-ptt-event', pttClient._handleNativeEvent)
    const { TYPE } = PttSoundMessageContent
    cvk.registerMessageContent('pttSoundMessage', PersistFlag.Persist_And_Count, TYPE, PttSoundMessageContent)
  },

  // The module has nothing behind these.
  uninit() {},
  isSendVoiceMessage(_conversation: Conversation) {},
  getTalkingConversation() {},

  /** Asks for the floor. */
  requestTalk(conversation: Conversation, priority: number, callback?: TalkingCallback) {
    client().requestTalk(
      textOf(conversation),
      priority,
      () => callback?.onStartTalking(conversation),
      () => callback?.onTalkingEnd(conversation),
      ([, reason]) => callback?.onRequestFail(conversation, reason),
      ([, amplitude]) => callback?.onAmplitudeUpdate(conversation, amplitude),
    )
  },

  releaseTalking: (conversation: Conversation) => client().releaseTalking(textOf(conversation)),

  getMaxSpeakCount: (conversation: Conversation) => client().getMaxSpeakCount(textOf(conversation)),
  getMaxSpeakTime: (conversation: Conversation) => client().getMaxSpeakTime(textOf(conversation)),
  setSendVoiceMessage: setter((module) => module.setSaveVoiceMessage),
  setConversationMaxSpeakTime: setter((module) => module.setConversationMaxSpeakTime),
  setConversationMaxSpeakerCount: setter((module) => module.setConversationMaxSpeakerCount),
  setConversationPttSilent: setter((module) => module.setConversationPttSilent),
  isConversationPttSilent: (conversation: Conversation) =>
    client().isConversationPttSilent(textOf(conversation)),
  getTalkingStartTime: () => client().getTalkingStartTime(),
  getTalkingMembers: (conversation: Conversation): unknown =>
    JSON.parse(client().getTalkingMembers(textOf(conversation))),
  getTalkingMemberCount: (conversation: Conversation) => client().getTalkingMemberCount(textOf(conversation)),
  setEnablePtt: (conversation: Conversation, enable: boolean) =>
    client().setEnablePtt(textOf(conversation), enable),

  _handleNativeEvent({ args }: { args: [keyof PttEvents, string, ...any[]] }) {
    logAt('log', __AT__, 'native ptt event', args)
    const [name, text, ...values] = args
    const { type, target, line } = JSON.parse(text)
    pttClient.eventEmitter.emit(name, new Conversation(type, target, line), ...(values as [any, any]))
  },
}
