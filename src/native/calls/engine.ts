import type { ConversationKey } from '../im/protocol'
import { type Beginning, begunCall, type Call, newCallId, sessionOf } from './call'
import { type Tell, tellChanges } from './changes'
import { openCamera, openMicrophone } from './media'
import { Peers } from './peers'
import {
  type CallLine,
  type CallSaid,
  CallState,
  type CallTold,
  type Changes,
  EndReason,
  type Participant,
  type Room,
  SPEAKERS,
  VideoSize,
} from './protocol'
import { Source } from './source'

const { Idle, Outgoing, Incoming, Connecting, Connected } = CallState

const LISTEN_EVERY = 300
/** Without a line for so long, this phone has left the call: the server had it so a moment before. */
const AWAY = 12_000
/** What counts as loud: reports reach from 0 to this. */
const LOUDEST = 10_000

/** One call at a time: who is in it, as the server tells, and the sound and the pictures between the phones. */
export class CallEngine {
  /** They help phones that find no direct way to each other. */
  readonly servers: RTCIceServer[] = []
  private call: Call | undefined
  private peers = new Peers({
    servers: this.servers,
    send: (to, signal) => void this.say({ say: 'signal', to, signal }),
    seen: (userId) => this.tell('didReceiveRemoteVideoTrack', userId, false),
    turned: (userId, isOpen) => {
      if (isOpen) this.tell('didParticipantConnected', userId, false)
      this.look()
      this.tell('didMuteStateChanged', [userId])
    },
    lost: (isLast) => this.goOn(isLast),
  })
  private facing: 'user' | 'environment' = 'user'
  private camera = new Source(
    () => openCamera(this.facing),
    (track, before) => this.carry('video', track, before),
  )
  private microphone = new Source(openMicrophone, (track) => this.carry('audio', track))
  private listening: ReturnType<typeof setInterval> | undefined
  private patience: ReturnType<typeof setTimeout> | undefined
  /** the call that its user has left last, by the time at which they came to it */
  private left = 0

  /** `tell`: about the call on the screen; `announce`: what concerns the phone, as its ringing */
  constructor(
    private line: CallLine,
    private tell: Tell,
    private announce: Tell,
  ) {
    line.on('lost', () => {
      this.patience ??= setTimeout(() => this.end(EndReason.SignalError), AWAY)
    })
    line.on('connected', () => {
      clearTimeout(this.patience)
      this.patience = undefined
      this.comeBack()
    })
    addEventListener('pagehide', () => this.close())
  }

  /** The call as the app knows it. */
  get session() {
    return this.call && sessionOf(this.call, Date.now() - this.line.now())
  }

  /** Those in the call, or called to it. Who can't be reached just now is connecting. */
  profiles() {
    const { room, me } = this.call ?? {}
    const isAway = ({ userId, state }: Participant) =>
      state === Connected && userId !== me?.userId && !this.peers.reaches(userId)
    return (room?.people ?? []).map((person) => ({
      ...person,
      state: isAway(person) ? Connecting : person.state,
      callExtra: '',
      screenSharing: false,
    }))
  }

  start(conversation: ConversationKey, people: string[], audioOnly: boolean) {
    if (!this.begin(newCallId(), { conversation, audioOnly, people })) return undefined
    if (!this.say({ say: 'start', conversation, people, audioOnly })) return this.forget()
    this.announce('shouldStartRing', false)
    return this.session
  }

  join(id: string, title: string, host: string, pin: string, changes: Required<Changes>) {
    const conversation = { type: 2, target: id, line: 0 }
    if (!this.begin(id, { conversation, audioOnly: false, people: [], title, host })) return undefined
    Object.assign(this.call!, { pin, state: Connecting })
    Object.assign(this.call!.me, changes)
    if (!this.say({ say: 'join', pin, ...changes })) return this.forget()
    void this.open()
    return this.session
  }

  answer(audioOnly: boolean) {
    const { call } = this
    if (call?.state !== Incoming) return
    call.isAnswered = true
    this.announce('shouldStopRing')
    if (audioOnly && !call.audioOnly) this.useVoice()
    this.say({ say: 'answer', videoMuted: call.audioOnly })
    void this.open()
    this.look()
  }

  leave() {
    this.left = this.call?.me.joinTime ?? 0
    this.say({ say: 'leave' })
    this.end(EndReason.Hangup)
  }

  /** Has the call that rings leave this phone in peace. */
  pass() {
    this.say({ say: 'pass' })
    this.announce('shouldStopRing')
    this.clear()
  }

  /** The window closes, or its user signs out. What only rings here isn't refused: their other phones go on ringing. */
  close() {
    if (this.call?.state !== Incoming) this.say({ say: 'leave' })
    this.end(EndReason.Hangup)
  }

  /** Changes what one gives to the call oneself. */
  change(changes: Changes) {
    const { me } = this.call ?? {}
    if (!me) return
    Object.assign(me, changes)
    me.turn++
    const { turn, audioMuted, videoMuted, audience } = me
    this.say({ say: 'change', turn, audioMuted, videoMuted, audience })
    void this.open()
    this.tell('didMuteStateChanged', [me.userId])
  }

  /** False when nobody else can speak now. */
  switchAudience(audience: boolean) {
    const { me, room } = this.call ?? {}
    if (!me || !room) return false
    const speakers = room.people.filter((person) => person !== me && !person.audience)
    if (!audience && me.audience && speakers.length >= SPEAKERS) return false
    this.change({ audience })
    this.tell('didChangeType', me.userId, audience, false)
    this.connect()
    return true
  }

  /** One's own choice: the others keep their pictures. */
  useVoice() {
    if (!this.call) return
    this.call.audioOnly = true
    this.change({ videoMuted: true })
    this.peers.wantNone()
    this.tell('didChangeMode', true)
  }

  invite(people: string[]) {
    return this.say({ say: 'invite', people })
  }

  remove(userId: string) {
    return this.call?.room.host === this.line.me && this.say({ say: 'remove', userId })
  }

  switchCamera() {
    this.facing = this.facing === 'user' ? 'environment' : 'user'
    void this.camera.renew()
  }

  /** Asks somebody for a picture of this size. */
  want(userId: string, size: number) {
    this.peers.want(userId, size)
  }

  /** What somebody shows, oneself included. */
  pictureOf = (userId: string) => this.peers.pictureOf(userId)

  /** What the server tells about calls. */
  hear(told: CallTold) {
    const { id } = told
    const isMine = this.call?.id === id
    if (told.room) {
      const me = told.room.people.find(({ userId }) => userId === this.line.me)
      if (isMine) this.update(told.room)
      // The app was started anew in the middle of a call, or its user left that without a line.
      else if (me?.state === Connected || me?.joinTime === this.left) this.line.say({ id, say: 'leave' })
      else if (!this.call && me?.state === Incoming) this.ring(id, told.room, me)
    } else if (isMine && told.end !== undefined) this.end(told.end)
    else if (isMine && told.from) this.peers.hear(told.from, told.signal)
    else if (isMine && told.busy) this.tell('didFindBusy', told.busy)
  }

  /** The line is there again. What its user did meanwhile hasn't been heard. */
  private comeBack() {
    const { me, isAnswered, audioOnly } = this.call ?? {}
    if (!me) return
    if (isAnswered && me.state === Incoming) this.say({ say: 'answer', videoMuted: !!audioOnly })
    else this.say({ say: 'here' })
    if (me.state === Connected) this.change({})
    this.peers.mend()
  }

  private begin(id: string, given: Beginning) {
    if (this.call || !this.line.isConnected) return false
    this.call = begunCall(id, given, this.line.me, this.line.now())
    if (!given.host) void this.open()
    return true
  }

  private ring(id: string, room: Room, me: Participant) {
    this.call = { id, room, state: Incoming, isAnswered: false, audioOnly: room.audioOnly, me, pin: '' }
    this.announce('shouldStartRing', true)
    this.announce('onReceiveCall', JSON.stringify(this.session))
  }

  /** Takes over how the server says that the call stands, and tells what is new in it. */
  private update(room: Room) {
    const call = this.call!
    const mine = room.people.find(({ userId }) => userId === this.line.me)
    if (!mine) return
    // What the user has changed since counts more.
    const { audioMuted, videoMuted, audience, turn } = call.me
    if (mine.turn < turn) Object.assign(mine, { audioMuted, videoMuted, audience, turn })
    const before = call.room
    call.room = room
    call.me = mine
    void this.open()
    this.connect()
    tellChanges(before, room, this.tell)
    this.look()
  }

  private connect() {
    const { room, me } = this.call!
    this.peers.connect(room.people, me, room.conversation.type === 0 ? VideoSize.Big : VideoSize.Small)
  }

  /**
   * This phone finds no way to anybody. Among several, whoever came last is the one who has none: the others stay.
   * Between two the call is over.
   */
  private goOn(isLast: boolean) {
    const isSingle = this.call!.room.conversation.type === 0
    if (!isSingle && !isLast && this.line.isConnected) return true
    this.say({ say: 'leave', isLost: true })
    this.end(EndReason.MediaError)
    return false
  }

  /** Looks how far the call has come. */
  private look() {
    const call = this.call!
    const { me, room, isAnswered, state } = call
    const { isOpen } = this.peers
    const isAlone = room.people.every((person) => person === me || person.state !== Connected)
    if (me.state === Incoming) call.state = isAnswered ? Connecting : Incoming
    else if (isOpen || room.host !== undefined) call.state = Connected
    else if (state !== Connected) call.state = isAlone ? Outgoing : Connecting
    if (state === call.state) return
    if (state === Outgoing) this.announce('shouldStopRing')
    if (call.state === Connected && room.host !== undefined) {
      this.listening = setInterval(() => void this.listen(), LISTEN_EVERY)
    }
    this.tell('didChangeState', call.state)
  }

  private async listen() {
    for (const [userId, volume] of await this.peers.volumes(this.line.me)) {
      this.tell('didReportAudioVolume', userId, Math.round(volume * LOUDEST))
    }
  }

  /** Has camera and microphone on or off as the user wants them. */
  private async open() {
    const { me, isAnswered } = this.call ?? {}
    const gives = !!me && !!isAnswered && !me.audience
    await Promise.all([
      this.microphone.turn(gives && !me.audioMuted),
      this.camera.turn(gives && !me.videoMuted),
    ])
  }

  private carry(kind: 'audio' | 'video', track?: MediaStreamTrack, before?: MediaStreamTrack) {
    this.peers.carry(kind, track)
    if (kind === 'audio') return
    const own = this.pictureOf(this.line.me)
    if (before) own.removeTrack(before)
    if (track) own.addTrack(track)
    if (track) this.tell('didCreateLocalVideoTrack', '')
  }

  private say(said: CallSaid extends infer Said ? (Said extends unknown ? Omit<Said, 'id'> : never) : never) {
    return !!this.call && this.line.say({ id: this.call.id, ...said } as CallSaid)
  }

  /** It never came about. */
  private forget() {
    if (this.call) this.clear()
    return undefined
  }

  private end(reason: number) {
    if (!this.call) return
    this.clear()
    this.announce('shouldStopRing')
    this.tell('didChangeState', Idle)
    this.tell('didCallEndWithReason', reason)
    this.announce('didCallEnded', reason, 0)
  }

  private clear() {
    this.call = undefined
    clearInterval(this.listening)
    void this.open()
    this.peers.clear()
  }
}
