import { conferenceApi } from '@/api'
import { call } from '@/app/runningCall'
import { logAt } from '@/base/log'
import {
  ConferenceCommandMessageContent,
  ConferenceCommandType as Command,
  ConversationType,
  cvk,
  lookUps,
  type Message,
} from '@/cvk'
import { confirm, toast } from '@/host'
import { enable, kindOf, meeting } from './meeting'

interface Received {
  from: string
  /** whom it is for; empty when it is for all */
  target: string
  value: boolean
}

type Obey = (command: Received) => void

/** What members say to the host. Everything else counts only from the host. */
const fromMembers: Command[] = [Command.APPLY_UNMUTE_AUDIO, Command.APPLY_UNMUTE_VIDEO, Command.HANDUP]

const words = {
  Audio: {
    mutedAll: '管理员将全体成员静音了',
    unmutedAll: '管理员取消了全体成员静音',
    askAfterAll: '主持人关闭了全员静音，是否要打开麦克风',
    muted: '管理员关闭了你的发言',
    invited: '主持人邀请你发言',
    applies: '请求发言',
    approved: '主持人已同意了你的发言请求',
    refused: '主持人拒绝了你的发言请求',
  },
  Video: {
    mutedAll: '管理员关闭了所有人的摄像头',
    unmutedAll: '管理员取消了全体成员关闭摄像',
    askAfterAll: '管理员取消了全体成员关闭摄像头，是否打开摄像头',
    muted: '管理员关闭了你的摄像头',
    invited: '主持人邀请你打开摄像头',
    applies: '请求打开摄像头',
    approved: '主持人已同意了你的打开摄像头请求',
    refused: '主持人拒绝了你的打开摄像头请求',
  },
}

const without = (list: string[], userId: string) => list.filter((id) => id !== userId)
export const withOne = (list: string[], userId: string) => (list.includes(userId) ? list : [...list, userId])

/** The host has changed the rules. */
async function reload() {
  const { conferenceId } = meeting.conferenceInfo!
  const info = await conferenceApi.queryConferenceInfo(conferenceId).catch((error) => {
    logAt('error', __AT__, 'queryConferenceInfo error', error)
  })
  if (info && meeting.conferenceInfo?.conferenceId === conferenceId) meeting.conferenceInfo = info
}

/** Asks before a microphone or a camera goes on. */
async function offer(content: string, confirmText: string, audio: boolean) {
  const { callId } = call.session!
  const yes = await confirm({ content, confirmText })
  if (yes && call.session?.callId === callId) enable(audio, true)
}

/** The same commands exist for the microphone and for the camera. */
function about(audio: boolean) {
  const kind = kindOf(audio)
  const say = words[kind]
  const applying = `isApplyingUnmute${kind}` as const
  const applicants = `applyingUnmute${kind}Members` as const
  const refuse = () => {
    meeting[applying] = false
    toast(say.refused)
  }
  return {
    muteAll({ value }: Received) {
      void reload()
      enable(audio, false)
      toast(say.mutedAll)
      meeting[`allowUnmute${kind}`] = value
    },
    cancelMuteAll({ value }: Received) {
      void reload()
      if (value && call.session?.audience) void offer(say.askAfterAll, '打开', audio)
      toast(say.unmutedAll)
    },
    request({ value: mute }: Received) {
      if (!mute) return void offer(say.invited, '接受', audio)
      enable(audio, false)
      toast(say.muted)
    },
    refuse,
    apply({ from, value: isWithdrawn }: Received) {
      const list = meeting[applicants]
      meeting[applicants] = isWithdrawn ? without(list, from) : withOne(list, from)
      if (!isWithdrawn) toast(lookUps.userName(from) + say.applies)
    },
    approve({ value }: Received) {
      if (!meeting[applying]) return
      if (!value) return refuse()
      meeting[applying] = false
      enable(audio, true)
      toast(say.approved)
    },
  }
}

const audio = about(true)
const video = about(false)

function putHandDown() {
  if (!meeting.isHandUp) return
  meeting.isHandUp = false
  toast('主持人放下了你的举手')
}

/** Marks an entry that concerns its target alone. */
const forTarget =
  (obey: Obey): Obey =>
  (command) =>
    command.target === cvk.getUserId() && obey(command)

const commands: Record<Command, Obey> = {
  [Command.MUTE_ALL_AUDIO]: audio.muteAll,
  [Command.CANCEL_MUTE_ALL_AUDIO]: audio.cancelMuteAll,
  [Command.REQUEST_MUTE_AUDIO]: forTarget(audio.request),
  [Command.REJECT_UNMUTE_AUDIO_REQUEST]: forTarget(audio.refuse),
  [Command.APPLY_UNMUTE_AUDIO]: audio.apply,
  [Command.APPROVE_UNMUTE_AUDIO]: forTarget(audio.approve),
  [Command.APPROVE_ALL_UNMUTE_AUDIO]: audio.approve,
  [Command.HANDUP]({ from, value }) {
    const list = meeting.handUpMembers
    meeting.handUpMembers = value ? withOne(list, from) : without(list, from)
    toast(lookUps.userName(from) + (value ? '举手' : '放下举手'))
  },
  [Command.PUT_HAND_DOWN]: forTarget(putHandDown),
  [Command.PUT_ALL_HAND_DOWN]: putHandDown,
  [Command.RECORDING]({ value }) {
    meeting.conferenceInfo!.recording = value
    toast(value ? '主持人开始录制' : '主持人结束录制')
  },
  [Command.FOCUS]({ target }) {
    meeting.conferenceInfo!.focus = target
    toast('主持人锁定焦点用户')
  },
  [Command.CANCEL_FOCUS]() {
    meeting.conferenceInfo!.focus = null
    toast('主持人取消锁定焦点用户')
  },
  [Command.MUTE_ALL_VIDEO]: video.muteAll,
  [Command.CANCEL_MUTE_ALL_VIDEO]: video.cancelMuteAll,
  [Command.REQUEST_MUTE_VIDEO]: forTarget(video.request),
  [Command.REJECT_UNMUTE_VIDEO_REQUEST]: forTarget(video.refuse),
  [Command.APPLY_UNMUTE_VIDEO]: video.apply,
  [Command.APPROVE_UNMUTE_VIDEO]: forTarget(video.approve),
  [Command.APPROVE_ALL_UNMUTE_VIDEO]: video.approve,
}

/** Obeys what is said in the meeting's own chat room. */
export function onReceiveMessage({ conversation, messageContent, from }: Message) {
  const { conferenceInfo } = meeting
  if (!(messageContent instanceof ConferenceCommandMessageContent) || !conferenceInfo) return
  const { conferenceId, commandType, targetUserId: target, boolValue: value } = messageContent
  const { type, target: room } = conversation
  if (type !== ConversationType.ChatRoom || room !== conferenceId) return
  if (conferenceId !== conferenceInfo.conferenceId) return
  const { owner, managers } = conferenceInfo
  const counts = fromMembers.includes(commandType) || from === owner || managers.includes(from)
  if (counts) commands[commandType]?.({ from, target, value })
}
