import { computed, reactive } from 'vue'
import { logAt } from '@/base/log'
import { ConversationType, cvk, EventType, lookUps, type UserInfo } from '@/cvk'
import { avengineKit, CallState, EndReason, type ParticipantProfile } from '@/cvk/av'
import { playSound, toast } from '@/host'
import { store } from '@/store'

/** Somebody in the call, as its pages show them. */
export interface Caller extends ParticipantProfile {
  user: UserInfo
  name: string
  isSelf: boolean
  isHost: boolean
}

const CLOCK = 1000
const HEARD = 100
/** Whoever is silent for longer has stopped speaking. */
const PAUSE = 1000

/** The one call of this phone, for all pages: as the engine says that it stands. */
export const call = reactive({
  session: undefined as ReturnType<typeof avengineKit.currentCallSession>,
  /** oneself first */
  people: [] as Caller[],
  /** who is heard, with how loud and when */
  volumes: {} as Record<string, { volume: number; at: number }>,
  now: 0,
})

export const isConnected = computed(() => call.session?.state === CallState.Connected)
export const self = computed(() => call.people.find(({ isSelf }) => isSelf))
export const others = computed(() => call.people.filter(({ isSelf }) => !isSelf))
export const duration = computed(() => {
  const since = call.session?.connectedTime
  return since ? timestampFormat(Math.max(0, call.now - since)) : '00:00'
})

/** Who speaks loudest just now. */
export const speaking = computed(() => {
  const heard = call.people.filter(({ userId }) => call.now - (call.volumes[userId]?.at ?? 0) < PAUSE)
  const loudness = ({ userId }: Caller) => call.volumes[userId]!.volume
  return heard.toSorted((a, b) => loudness(b) - loudness(a))[0]
})

/** 01:05, and from an hour on 01:02:05 */
function timestampFormat(milliseconds: number) {
  const seconds = Math.floor(milliseconds / 1000)
  const hours = Math.floor(seconds / 3600)
  const parts = [Math.floor((seconds % 3600) / 60), seconds % 60]
  return (hours ? [hours, ...parts] : parts).map((part) => `${part}`.padStart(2, '0')).join(':')
}

let clock: ReturnType<typeof setInterval> | undefined

/** Reads anew how the call stands. */
export function refresh() {
  const session = avengineKit.currentCallSession()
  // What somebody said earlier would play on through ringing and talk.
  if (session && !call.session) store.playVoice(null)
  call.session = session
  call.now = Date.now()
  if (!session) {
    clearInterval(clock)
    clock = undefined
    call.people = []
    call.volumes = {}
    return
  }
  clock ??= setInterval(() => (call.now = Date.now()), CLOCK)
  const { callId, conversation, host } = session
  const groupId = conversation.type === ConversationType.Group ? conversation.target : ''
  const me = avengineKit.getMyProfile(callId)
  call.people = [...(me ? [me] : []), ...avengineKit.getParticipantProfiles(callId)].map((profile) => {
    const user = cvk.getUserInfo(profile.userId, false, groupId)
    const name = user.groupAlias || user.friendAlias || user.displayName || user.name
    return { ...profile, user, name, isSelf: profile === me, isHost: profile.userId === host }
  })
}

const reasons: Partial<Record<number, string>> = {
  [EndReason.Unknown]: '现在不能呼叫对方',
  [EndReason.Busy]: '你还有另一个通话',
  [EndReason.SignalError]: '网络中断，通话已结束',
  [EndReason.MediaError]: '没有连接上，请检查网络',
  [EndReason.AcceptByOtherClient]: '已在其他设备上接听',
  [EndReason.AllLeft]: '其他人都已离开，通话已结束',
  [EndReason.RemoteBusy]: '对方正在通话中',
  [EndReason.RemoteTimeout]: '对方无应答',
  [EndReason.RemoteNetworkError]: '对方的网络中断，通话已结束',
  [EndReason.RoomDestroyed]: '主持人结束了会议',
  [EndReason.RoomNotExist]: '会议不存在或已结束',
  [EndReason.RoomParticipantsFull]: '人数已满，暂时不能加入',
}

/** Why the call is over, for its user; nothing after their own hanging up. */
function reasonText(reason: number) {
  const { state, conference, multiCall } = call.session ?? {}
  if (reason === EndReason.Unknown && multiCall) return '现在不能在这个群里发起通话'
  if (reason === EndReason.AcceptByOtherClient && conference) return '你已在另一部手机上加入会议'
  if (reason !== EndReason.RemoteHangup) return reasons[reason] ?? ''
  if (conference) return '你已被移出会议'
  if (multiCall && state === CallState.Connected) return '你已不在这个群里，通话已结束'
  if (state === CallState.Outgoing) return '对方已拒绝'
  return state === CallState.Incoming ? '对方已取消' : '对方已挂断'
}

// Strangers have their names as soon as the server has told them.
cvk.eventEmitter.on(EventType.UserInfosUpdate, () => call.session && refresh())

avengineKit.setSessionCallback({
  didChangeState: (state) => state !== CallState.Idle && refresh(),
  didParticipantJoined: refresh,
  didParticipantLeft: refresh,
  didParticipantConnected: refresh,
  didChangeMode: refresh,
  didChangeInitiator: refresh,
  didMuteStateChanged: refresh,
  didChangeType: refresh,
  didFindBusy(userIds) {
    const names = userIds.map((userId) => lookUps.userName(userId))
    toast(`${names.join('、')}正在通话中`, { duration: 3000 })
  },
  didReportAudioVolume(userId, volume) {
    if (volume >= HEARD) call.volumes[userId] = { volume, at: Date.now() }
  },
  didCallEndWithReason(reason) {
    logAt('log', __AT__, '通话结束', reason)
    toast(reasonText(reason), { duration: 3000 })
    playSound('/static/audios/hang up_call_ring.MP3')
    refresh()
  },
})
