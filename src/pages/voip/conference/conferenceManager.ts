import { watch } from 'vue'
import { type ConferenceInfo, conferenceApi } from '@/api'
import { call, isConnected, refresh } from '@/app/runningCall'
import { logAt } from '@/base/log'
import {
  ConferenceCommandMessageContent,
  ConferenceCommandType as Command,
  Conversation,
  ConversationType,
  cvk,
  EventType,
} from '@/cvk'
import { avengineKit } from '@/cvk/av'
import { toast } from '@/host'
import { isOpen } from '@/store/conversations'
import { setCurrentConversationInfo } from '@/store/openConversation'
import { onReceiveMessage, withOne } from './commands'
import { addHistory } from './history'
import { forgetMeeting, kindOf, meeting } from './meeting'

/** What the user does in a meeting, and what its host asks of the others. Commands travel through its chat room. */
export const conferenceManager = {
  join(info: ConferenceInfo, muteAudio: boolean, muteVideo: boolean) {
    if (!avengineKit.isAVEngineKitEnable()) return false
    const { conferenceId, pin, owner, conferenceTitle, advance } = info
    const audience = muteAudio && muteVideo
    const session = avengineKit.joinConference(
      conferenceId,
      false,
      pin,
      owner,
      conferenceTitle,
      '',
      audience,
      advance,
      muteAudio,
      muteVideo,
    )
    if (!session) return false
    forgetMeeting()
    meeting.conferenceInfo = info
    refresh()
    return true
  },

  applyUnmute(audio: boolean) {
    const isApplying = `isApplyingUnmute${kindOf(audio)}` as const
    meeting[isApplying] = true
    const undo = () => (meeting[isApplying] = false)
    send(audio ? Command.APPLY_UNMUTE_AUDIO : Command.APPLY_UNMUTE_VIDEO, '', false, undo)
    toast('已申请，请等待主持人同意')
  },

  handUp(up: boolean) {
    meeting.isHandUp = up
    send(Command.HANDUP, '', up, () => (meeting.isHandUp = !up))
    toast(up ? '已举手，等待管理员处理' : '已放下举手')
  },

  approveUnmute(userId: string, audio: boolean, agree: boolean) {
    const list = `applyingUnmute${kindOf(audio)}Members` as const
    meeting[list] = meeting[list].filter((id) => id !== userId)
    const undo = () => (meeting[list] = withOne(meeting[list], userId))
    send(audio ? Command.APPROVE_UNMUTE_AUDIO : Command.APPROVE_UNMUTE_VIDEO, userId, agree, undo)
  },
  approveAllUnmute(audio: boolean, agree: boolean) {
    meeting[`applyingUnmute${kindOf(audio)}Members`] = []
    send(audio ? Command.APPROVE_ALL_UNMUTE_AUDIO : Command.APPROVE_ALL_UNMUTE_VIDEO, '', agree)
  },

  /** `mute`: false invites the member to speak or to be seen. */
  requestMemberMute(userId: string, audio: boolean, mute: boolean) {
    send(audio ? Command.REQUEST_MUTE_AUDIO : Command.REQUEST_MUTE_VIDEO, userId, mute)
  },

  putMemberHandDown(userId: string) {
    meeting.handUpMembers = meeting.handUpMembers.filter((id) => id !== userId)
    send(Command.PUT_HAND_DOWN, userId, false)
  },
  putAllHandDown() {
    meeting.handUpMembers = []
    send(Command.PUT_ALL_HAND_DOWN, '', false)
  },

  /** Everybody sees this member first; nobody in particular without one. */
  async requestFocus(userId = '') {
    const info = meeting.conferenceInfo!
    await conferenceApi.setConferenceFocusUserId(info.conferenceId, userId)
    info.focus = userId || null
    send(userId ? Command.FOCUS : Command.CANCEL_FOCUS, userId, false)
  },
}

const roomOf = ({ conferenceId }: ConferenceInfo) => new Conversation(ConversationType.ChatRoom, conferenceId)

function send(command: Command, userId: string, value: boolean, undo: () => unknown = () => {}) {
  const { conferenceId } = meeting.conferenceInfo!
  const content = new ConferenceCommandMessageContent(conferenceId, command, userId, value)
  const failed = () => {
    undo()
    toast('没有送达，请检查网络后再试')
  }
  void cvk.sendConversationMessage(roomOf(meeting.conferenceInfo!), content, [], null, null, null, failed)
}

cvk.eventEmitter.on(EventType.ReceiveMessage, onReceiveMessage)

// Nobody waits for an answer who has left.
watch(
  () => call.people.map(({ userId }) => userId),
  (people) => {
    for (const list of [
      'applyingUnmuteAudioMembers',
      'applyingUnmuteVideoMembers',
      'handUpMembers',
    ] as const) {
      meeting[list] = meeting[list].filter((userId) => people.includes(userId))
    }
  },
)

// The chat room is for those in the meeting.
watch(isConnected, (is) => {
  const { conferenceId } = meeting.conferenceInfo ?? {}
  if (!is || !conferenceId) return
  const failed = (code: number) => logAt('error', __AT__, 'join conference chatroom error', code)
  void cvk.joinChatroom(conferenceId, null, failed)
})

// However it ends: it's remembered, and nothing of it is left.
watch(
  () => call.session,
  (session, before) => {
    const info = meeting.conferenceInfo
    if (session || !info) return
    if (before?.connectedTime) {
      addHistory(info, before.connectedTime)
      void cvk.quitChatroom(info.conferenceId)
    }
    // Its chat closes with it, also where it lies below.
    if (isOpen(roomOf(info))) void setCurrentConversationInfo(null)
    forgetMeeting()
  },
  { flush: 'sync' },
)
