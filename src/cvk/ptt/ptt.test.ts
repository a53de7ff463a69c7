import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { Config } from '@/base/config'
import { nativeEvents } from '@/host/events'
import { registerNativeModule } from '@/host/nativeModules'
import { Conversation, messageConfig } from '..'
import { pttClient } from './pttClient'
import { PttSoundMessageContent } from './PttSoundMessageContent'
import { talkingCallback } from './talkingCallback'

vi.mock('../proto/bridge', async (original) => ({ ...(await original<object>()), native: vi.fn() }))

const group = new Conversation(1, 'crew')
const module = {
  initClient: vi.fn(),
  requestTalk: vi.fn(),
  releaseTalking: vi.fn(),
  setSaveVoiceMessage: vi.fn(),
}

beforeAll(() => {
  Config.ENABLE_PTT = true
  expect(pttClient.isPttClientEnable()).toBe(false)
  registerNativeModule('ptt-client', module)
  pttClient.init()
})
afterAll(() => void (Config.ENABLE_PTT = false))

it('is there with its module and its switch alone', () => {
  expect(pttClient.isPttClientEnable()).toBe(true)
  Config.ENABLE_PTT = false
  expect(pttClient.isPttClientEnable()).toBe(false)
  Config.ENABLE_PTT = true
})

it('tells whoever asked for the floor what becomes of it', () => {
  const told: unknown[][] = []
  const tell =
    (name: string) =>
    (...values: unknown[]) =>
      void told.push([name, ...values])
  pttClient.requestTalk(group, 0, {
    ...talkingCallback,
    onStartTalking: tell('start'),
    onTalkingEnd: tell('end'),
    onRequestFail: tell('failed'),
    onAmplitudeUpdate: tell('loud'),
  })
  const [text, priority, ...handlers] = module.requestTalk.mock.calls[0]!
  expect([JSON.parse(text), priority]).toEqual([{ type: 1, target: 'crew', line: 0 }, 0])
  for (const handler of handlers) handler(['{}', 7])
  expect(told).toEqual([
    ['start', group],
    ['end', group],
    ['failed', group, 7],
    ['loud', group, 7],
  ])
})

it('changes a conversation’s rules, and says when the module doesn’t', () => {
  const failure = vi.fn()
  pttClient.setSendVoiceMessage(group, false, undefined, failure)
  const [text, value, success, failed] = module.setSaveVoiceMessage.mock.calls[0]!
  expect([JSON.parse(text).target, value]).toEqual(['crew', false])
  success('ignored')
  failed(3)
  expect(failure).toHaveBeenCalledWith(3)
})

it('passes on who talks, and reads what they said', () => {
  const heard = vi.fn()
  pttClient.eventEmitter.on('userAmplitudeUpdate', heard)
  const text = JSON.stringify({ type: 1, target: 'crew', line: 0 })
  nativeEvents.emit('cvk-ptt-event', { args: ['userAmplitudeUpdate', text, 'gu', 3] })
  expect(heard).toHaveBeenCalledWith(group, 'gu', 3)

  const content = new (messageConfig.getMessageContentClazz(23))() as PttSoundMessageContent
  content.decode(new PttSoundMessageContent('a.mp3', 4).encode() as never)
  expect([content.digest(), content.duration, content.type]).toEqual(['[对讲语音]', 4, 23])
})
