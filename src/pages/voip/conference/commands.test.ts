import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ConferenceInfo } from '@/api'
import { call } from '@/app/runningCall'
import {
  ConferenceCommandMessageContent,
  ConferenceCommandType as Command,
  Conversation,
  cvk,
  Message,
} from '@/cvk'
import { CallSession } from '@/cvk/av'
import { dismissQuestions } from '@/host'
import { dialogs } from '@/host/dialogs'
import { registerNativeModule } from '@/host/nativeModules'
import { onReceiveMessage } from './commands'
import { forgetMeeting, meeting } from './meeting'

const { conferenceApi } = vi.hoisted(() => ({
  conferenceApi: { queryConferenceInfo: vi.fn(async () => undefined) },
}))
vi.mock('@/api', async (original) => ({ ...(await original<object>()), conferenceApi }))

/** What the user's own microphone and camera were told. */
let done: string[] = []
const note = (name: string) => (_: string, value: boolean) => !!done.push(`${name} ${value}`)
registerNativeModule('av-engine', {
  muteAudio: note('muteAudio'),
  muteVideo: note('muteVideo'),
  switchAudience: note('audience'),
})

const ROOM = '123456789'

beforeEach(() => {
  done = []
  vi.spyOn(cvk, 'getUserId').mockReturnValue('me')
  vi.spyOn(cvk, 'getUserDisplayName').mockImplementation((id) => id)
  const about = { callId: ROOM, conference: true, audience: true, audioMuted: true, videoMuted: true }
  call.session = Object.assign(new CallSession(), about)
  forgetMeeting()
  const info: Partial<ConferenceInfo> = { conferenceId: ROOM, owner: 'host', managers: [] }
  meeting.conferenceInfo = info as ConferenceInfo
  dialogs.toast = undefined
})
afterEach(() => {
  dismissQuestions()
  vi.restoreAllMocks()
})

function say(from: string, command: Command, target = '', value = false, room = ROOM) {
  const content = new ConferenceCommandMessageContent(ROOM, command, target, value)
  const message = new Message(new Conversation(2, room), content)
  message.from = from
  onReceiveMessage(message)
}

const speak = ['audience false', 'muteAudio false']
const show = ['audience false', 'muteVideo false']

it.each<[command: Command, value: boolean, toast: string, done: string[], asked?: string]>([
  [Command.MUTE_ALL_AUDIO, true, '管理员将全体成员静音了', ['muteAudio true']],
  [
    Command.CANCEL_MUTE_ALL_AUDIO,
    true,
    '管理员取消了全体成员静音',
    [],
    '主持人关闭了全员静音，是否要打开麦克风',
  ],
  [Command.REQUEST_MUTE_AUDIO, true, '管理员关闭了你的发言', ['muteAudio true']],
  [Command.REQUEST_MUTE_AUDIO, false, '', [], '主持人邀请你发言'],
  [Command.REJECT_UNMUTE_AUDIO_REQUEST, false, '主持人拒绝了你的发言请求', []],
  [Command.APPLY_UNMUTE_AUDIO, false, 'host请求发言', []],
  [Command.APPROVE_UNMUTE_AUDIO, true, '主持人已同意了你的发言请求', speak],
  [Command.APPROVE_UNMUTE_AUDIO, false, '主持人拒绝了你的发言请求', []],
  [Command.APPROVE_ALL_UNMUTE_AUDIO, true, '主持人已同意了你的发言请求', speak],
  [Command.HANDUP, true, 'host举手', []],
  [Command.PUT_HAND_DOWN, false, '主持人放下了你的举手', []],
  [Command.PUT_ALL_HAND_DOWN, false, '主持人放下了你的举手', []],
  [Command.RECORDING, true, '主持人开始录制', []],
  [Command.FOCUS, false, '主持人锁定焦点用户', []],
  [Command.CANCEL_FOCUS, false, '主持人取消锁定焦点用户', []],
  [Command.MUTE_ALL_VIDEO, true, '管理员关闭了所有人的摄像头', ['muteVideo true']],
  [
    Command.CANCEL_MUTE_ALL_VIDEO,
    true,
    '管理员取消了全体成员关闭摄像',
    [],
    '管理员取消了全体成员关闭摄像头，是否打开摄像头',
  ],
  [Command.REQUEST_MUTE_VIDEO, false, '', [], '主持人邀请你打开摄像头'],
  [Command.REJECT_UNMUTE_VIDEO_REQUEST, false, '主持人拒绝了你的打开摄像头请求', []],
  [Command.APPLY_UNMUTE_VIDEO, false, 'host请求打开摄像头', []],
  [Command.APPROVE_UNMUTE_VIDEO, true, '主持人已同意了你的打开摄像头请求', show],
  [Command.APPROVE_ALL_UNMUTE_VIDEO, true, '主持人已同意了你的打开摄像头请求', show],
])('obeys command %i with %s', (command, value, toast, expected, asked) => {
  Object.assign(meeting, { isApplyingUnmuteAudio: true, isApplyingUnmuteVideo: true, isHandUp: true })
  say('host', command, 'me', value)
  expect(dialogs.toast?.text ?? '').toBe(toast)
  expect(done).toEqual(expected)
  expect(dialogs.questions[0]?.content).toBe(asked)
})

it('lets nobody speak for whom the host’s word wasn’t, or who hasn’t asked', () => {
  meeting.isApplyingUnmuteAudio = true
  for (const command of [
    Command.APPROVE_UNMUTE_AUDIO,
    Command.REQUEST_MUTE_AUDIO,
    Command.REJECT_UNMUTE_AUDIO_REQUEST,
  ]) {
    say('host', command, 'other', true)
  }
  expect(meeting.isApplyingUnmuteAudio).toBe(true)
  meeting.isApplyingUnmuteAudio = false
  say('host', Command.APPROVE_ALL_UNMUTE_AUDIO, '', true)
  expect(done).toEqual([])
})

it('obeys the host alone, and only in the meeting’s own chat room', () => {
  say('somebody', Command.MUTE_ALL_AUDIO)
  say('host', Command.MUTE_ALL_AUDIO, '', false, 'another room')
  expect(done).toEqual([])
})

it('keeps hands and applications in their order, each once, until they are taken back', () => {
  for (const who of ['a', 'b', 'a']) {
    say(who, Command.HANDUP, '', true)
    say(who, Command.APPLY_UNMUTE_VIDEO)
  }
  expect(meeting.handUpMembers).toEqual(['a', 'b'])
  say('a', Command.HANDUP, '', false)
  say('b', Command.APPLY_UNMUTE_VIDEO, '', true)
  expect([meeting.handUpMembers, meeting.applyingUnmuteVideoMembers]).toEqual([['b'], ['a']])
})
