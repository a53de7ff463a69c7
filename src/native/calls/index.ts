import { nativeEvents, registerNativeModule } from '@/host'
import { CallEngine } from './engine'
import type { CallLine } from './protocol'

/** Where a picture is drawn. */
type View = HTMLVideoElement

const text = (value: object | undefined) => (value ? JSON.stringify(value) : '')

/** Puts the call engine onto this phone. It is to hear what the server tells about calls. */
export function installCallModule(line: CallLine) {
  const tellOn =
    (channel: string) =>
    (...args: unknown[]) =>
      nativeEvents.emit(channel, { args })
  const engine = new CallEngine(line, tellOn('cvk-av-session-event'), tellOn('cvk-av-event'))
  registerNativeModule('av-engine', callModule(engine, line))
  return engine
}

export type NativeCallEngine = ReturnType<typeof callModule>

/** What the app can ask of the engine. Records cross as JSON text, an empty one where there is none. */
function callModule(engine: CallEngine, line: CallLine) {
  const isCurrent = (callId: string) => engine.session?.callId === callId

  /** An operation on a call that is over does nothing. */
  const onCall =
    <Values extends unknown[], Answer>(work: (...values: Values) => Answer) =>
    (callId: string, ...values: Values) =>
      isCurrent(callId) ? work(...values) : undefined

  return {
    addICEServer: (urls: string, username: string, credential: string) =>
      void engine.servers.push({ urls, username, credential }),

    startSingleCall: (target: string, audioOnly: boolean) =>
      text(engine.start({ type: 0, target, line: 0 }, [target], audioOnly)),
    startMultiCall: (target: string, people: string[], audioOnly: boolean) =>
      text(engine.start({ type: 1, target, line: 0 }, people, audioOnly)),
    joinConference: (
      callId: string,
      _audioOnly: boolean,
      pin: string,
      host: string,
      title: string,
      _desc: string,
      audience: boolean,
      _advanced: boolean,
      audioMuted: boolean,
      videoMuted: boolean,
    ) => text(engine.join(callId, title, host, pin, { audience, audioMuted, videoMuted })),
    currentCallSession: () => text(engine.session),

    answerCall: onCall((audioOnly: boolean) => engine.answer(audioOnly)),
    endCall: onCall(() => engine.leave()),
    leaveConference: onCall(() => engine.leave()),
    muteAudio: onCall((audioMuted: boolean) => engine.change({ audioMuted })),
    muteVideo: onCall((videoMuted: boolean) => engine.change({ videoMuted })),
    switchAudience: onCall((audience: boolean) => engine.switchAudience(audience)),
    switchCamera: onCall(() => engine.switchCamera()),
    downgrade2Voice: onCall(() => engine.useVoice()),
    inviteNewParticipant: onCall((people: string[]) => engine.invite(people)),
    kickoffParticipant: onCall((userId: string, success: () => void, failure: (code: number) => void) =>
      engine.remove(userId) ? success() : failure(-1),
    ),

    getParticipantProfiles: onCall(() =>
      JSON.stringify(engine.profiles().filter(({ userId }) => userId !== line.me)),
    ),
    getParticipantProfile: onCall((userId: string) =>
      text(engine.profiles().find((profile) => profile.userId === userId)),
    ),
    getMyProfile: onCall(() => text(engine.profiles().find(({ userId }) => userId === line.me))),

    setLocalVideoView: onCall((view: View) => void (view.srcObject = engine.pictureOf(line.me))),
    setRemoteVideoView: onCall(
      (userId: string, _screenSharing: boolean, view: View) =>
        void (view.srcObject = engine.pictureOf(userId)),
    ),
    setParticipantVideoType: onCall((userId: string, _screenSharing: boolean, size: number) =>
      engine.want(userId, size),
    ),
  }
}
