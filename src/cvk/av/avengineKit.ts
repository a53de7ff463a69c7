import { Config } from '@/base/config'
import { logAt } from '@/base/log'
import { nativeEvents } from '@/host/events'
import { requireNativeModule } from '@/host/nativeModules'
import { permissions } from '@/host/permissions'
import type { NativeCallEngine } from '@/native/calls'
import type { AvengineCallback, CallSessionCallback } from './callbacks'
import { CallSession } from './CallSession'
import { ParticipantProfile } from './ParticipantProfile'

const find = () => (Config.ENABLE_VOIP ? requireNativeModule<NativeCallEngine>('av-engine') : undefined)

function engine(): NativeCallEngine {
  const found = find()
  if (!found) throw new Error('This phone has no call engine')
  return found
}

const sessionIn = (json: string) => (json ? CallSession.from(json) : undefined)
const profileIn = (json?: string) =>
  json ? Object.assign(new ParticipantProfile(), JSON.parse(json) as ParticipantProfile) : undefined

/** The one way to the call engine: calls between two people, in groups and in meetings. */
export const avengineKit = {
  avengineCallback: undefined as AvengineCallback | undefined,
  sessionCallback: undefined as Partial<CallSessionCallback> | undefined,

  isAVEngineKitEnable: () => !!find(),

  /** Called once, before the first call. */
  init() {
    for (const { uri, userName, password } of Config.ICE_SERVERS) {
      engine().addICEServer(uri, userName, password)
    }
    nativeEvents.on('cvk-av-event', ({ args }) => pass(avengineKit.avengineCallback, args))
    nativeEvents.on('cvk-av-session-event', ({ args }) => pass(avengineKit.sessionCallback, args))
  },

  setSessionCallback(callback: Partial<CallSessionCallback>) {
    avengineKit.sessionCallback = callback
  },

  /** One that helps phones which find no direct way to each other; `init` hands on those that were told before it. */
  addICEServer(uri: string, userName: string, password: string) {
    if (find()) engine().addICEServer(uri, userName, password)
    else Config.ICE_SERVERS.push({ uri, userName, password })
  },

  // The engine comes with the first call, but what it can do is known before.
  isSupportMultiCall: () => Config.ENABLE_VOIP,
  isSupportConference: () => Config.ENABLE_VOIP,
  /** Whether a small window may lie over other pages. */
  checkOverlayPermission: () => permissions.state('SYSTEM_ALERT_WINDOW') === 'granted',

  /** Nothing comes back from these three when the call can't begin. */
  startSingleCall: (userId: string, audioOnly: boolean) =>
    sessionIn(engine().startSingleCall(userId, audioOnly)),
  startMultiCall: (groupId: string, userIds: string[], audioOnly: boolean) =>
    sessionIn(engine().startMultiCall(groupId, userIds, audioOnly)),
  joinConference: (...meeting: Parameters<NativeCallEngine['joinConference']>) =>
    sessionIn(engine().joinConference(...meeting)),
  /** Begins nothing: a meeting is made on the server, and begins when its first guest joins it. */
  startConference: (..._meeting: unknown[]): CallSession | undefined => undefined,
  currentCallSession: () => sessionIn(find()?.currentCallSession() ?? ''),

  answerCall: (callId: string, audioOnly: boolean) => engine().answerCall(callId, audioOnly),
  endCall: (callId: string) => engine().endCall(callId),
  leaveConference: (callId: string) => engine().leaveConference(callId),
  muteAudio: (callId: string, mute: boolean) => engine().muteAudio(callId, mute),
  muteVideo: (callId: string, mute: boolean) => engine().muteVideo(callId, mute),
  /** False when there is no place among the speakers. */
  switchAudience: (callId: string, audience: boolean) => !!engine().switchAudience(callId, audience),
  switchCamera: (callId: string) => engine().switchCamera(callId),
  downgrade2Voice: (callId: string) => engine().downgrade2Voice(callId),
  inviteNewParticipant: (callId: string, userIds: string[]) => engine().inviteNewParticipant(callId, userIds),
  kickoffParticipant: (callId: string, userId: string, success = () => {}, failure = (_code: number) => {}) =>
    engine().kickoffParticipant(callId, userId, success, failure),

  getParticipantProfiles: (callId: string): ParticipantProfile[] =>
    JSON.parse(engine().getParticipantProfiles(callId) || '[]').map((given: object) =>
      Object.assign(new ParticipantProfile(), given),
    ),
  getParticipantProfile: (callId: string, userId: string) =>
    profileIn(engine().getParticipantProfile(callId, userId)),
  getMyProfile: (callId: string) => profileIn(engine().getMyProfile(callId)),

  /** `view`: a video element, in which the picture then plays */
  setLocalVideoView: (callId: string, view: any) => engine().setLocalVideoView(callId, view),
  setRemoteVideoView: (callId: string, userId: string, view: any, screenSharing = false) =>
    engine().setRemoteVideoView(callId, userId, screenSharing, view),
  /** `size`: of `VideoSize` */
  setParticipantVideoType: (callId: string, userId: string, screenSharing: boolean, size: number) =>
    engine().setParticipantVideoType(callId, userId, screenSharing, size),

  setVideoProfile: (_profile: number, _flag = false) => chosenByBrowser(),
  setSpeakerOn: (_callId: string, _on: boolean) => chosenByBrowser(),
}

function chosenByBrowser(): never {
  throw new Error('The browser chooses this itself')
}

/** Calls the operation that an event is named after, if somebody has one. */
function pass(callback: object | undefined, [name, ...values]: [string, ...unknown[]]) {
  if (!callback) return logAt('warn', __AT__, name, '没有人接收')
  const operation = (callback as Record<string, ((...values: unknown[]) => void) | undefined>)[name]
  operation?.(...values)
}
