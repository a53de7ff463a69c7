import type { Database } from 'libsql'
import {
  type CallSaid,
  CallState,
  type Changes,
  EndReason,
  PEOPLE_IN_MEETING,
  SPEAKERS,
} from '../../src/native/calls/protocol'
import { type ConversationKey, ConversationType } from '../../src/native/im/protocol'
import { flag, ids, Malformed, text, upTo, whole } from '../base/checks'
import type { ImServer } from '../im'
import { canReach } from '../im/approaches'
import { conversation, id as idCheck } from '../im/arguments'
import { Refused } from '../im/act'
import { codes } from '../im/codes'
import { readersOf } from '../im/posting'
import type { Window } from '../im/windows'
import { concerns, Room, say } from './room'
import { Rooms } from './rooms'

/** The longest signal: a description of what a browser can send. */
const signal = upTo(100_000)

interface Admitted {
  title: string
  owner: string
  /** The others only listen until the owner lets them speak or be seen. */
  isLed: boolean
}

/** Who may enter a meeting, and what it is like; else the reason to turn somebody away. */
type Admit = (meetingId: string, userId: string, pin: string) => Admitted | number

type Said = Record<string, unknown>

/** What phones say about calls, and who may say it. */
export class Calls {
  readonly rooms: Rooms

  constructor(
    private db: Database,
    private im: ImServer,
    private admit: Admit,
  ) {
    this.rooms = new Rooms(db, im)
    im.serveCalls({
      said: (window, frame) => this.said(window, frame),
      opened: (window) => this.rooms.opened(window),
      closed: (window, forGood) => this.rooms.closed(window, forGood),
      review: (userIds) => this.rooms.review(userIds),
    })
  }

  private said(window: Window, frame: unknown) {
    const said = frame as Said
    const does = Object.hasOwn(this.answers, String(said.say))
    try {
      if (does) this.answers[said.say as CallSaid['say']](window, idCheck(said.id), said)
    } catch (error) {
      if (!(error instanceof Malformed || error instanceof Refused)) throw error
      say(window, { id: String(said.id), end: EndReason.Unknown })
    }
  }

  private answers: Record<CallSaid['say'], (window: Window, id: string, said: Said) => void> = {
    start: (window, id, said) =>
      this.start(window, id, conversation(said.conversation), ids(said.people), said),

    join: (window, id, said) => this.join(window, id, text(said.pin), changesIn(said)),

    answer: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      // A phone whose line was cut says it again.
      if (guest?.state !== CallState.Incoming) return this.answers.here(window, id, said)
      guest.videoMuted ||= flag(said.videoMuted)
      this.rooms.answer(room, guest, window)
    },

    pass: (window, id) => {
      const { room, guest } = this.find(window, id)
      if (guest?.state === CallState.Incoming) this.rooms.pass(room, guest, window)
    },

    here: (window, id) => {
      const { guest } = this.find(window, id)
      // Each phone that comes back has just been told how its call stands.
      if (concerns(window, guest)) return
      say(window, { id, end: guest ? EndReason.AcceptByOtherClient : EndReason.SignalError })
      // Another call may have come meanwhile.
      this.rooms.opened(window)
    },

    change: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      if (guest?.phone !== window) return
      const changes = changesIn(said)
      if (guest.audience && room.mustListen(guest)) Object.assign(changes, listening)
      if (changes.audience && !guest.audience) guest.isLetIn = false
      Object.assign(guest, changes, { turn: whole(said.turn) })
      this.rooms.update(room)
    },

    invite: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      if (guest?.phone !== window || room.began.kind !== 'group') return
      const people = ids(said.people)
      if (this.canCall(guest.userId, people)) this.rooms.invite(room, guest.userId, people)
    },

    remove: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      const other = room?.guests.get(text(said.userId))
      if (guest?.phone !== window || room.began.host !== guest.userId || !other || other === guest) return
      this.rooms.remove(room, other)
    },

    signal: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      const other = room?.guests.get(text(said.to))
      if (guest?.phone !== window || !other?.phone) return
      say(other.phone, { id, from: guest.userId, signal: signal(said.signal) })
    },

    leave: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      const others = flag(said.isLost) ? EndReason.MediaError : EndReason.RemoteHangup
      if (concerns(window, guest)) this.rooms.drop(room, guest, EndReason.Hangup, others)
    },
  }

  private find({ userId }: Window, id: string) {
    const room = this.rooms.get(id)!
    return { room, guest: room?.guests.get(userId) }
  }

  private canCall(me: string, people: string[]) {
    return canReach({ db: this.db, me, approaches: this.im.approaches }, people)
  }

  private start(window: Window, id: string, chat: ConversationKey, people: string[], said: Said) {
    const { userId: me } = window
    if (this.rooms.get(id)) return
    const isGroup = chat.type === ConversationType.Group
    if (!isGroup && (chat.type !== ConversationType.Single || chat.target === me)) throw new Malformed()
    const readers = readersOf(this.db, chat, me)
    const there = this.rooms.placeOf(me)
    if (there) {
      say(window, { id, end: EndReason.Busy })
      // Two who call each other at the same moment: the second one's phone rings.
      return this.rooms.opened(window)
    }
    const called = (isGroup ? people : readers).filter((other) => other !== me && readers.includes(other))
    if (!called.length) throw new Malformed()
    if (called.length >= SPEAKERS) return say(window, { id, end: EndReason.RoomParticipantsFull })
    if (!this.canCall(me, called)) throw new Refused(codes.refused)
    const kind = isGroup ? 'group' : 'single'
    const room = this.rooms.open(
      new Room({ id, conversation: chat, initiator: me, audioOnly: flag(said.audioOnly), kind }),
    )
    this.rooms.enter(this.rooms.place(room, me, me), window)
    room.called = called
    this.rooms.record(room)
    if (!this.rooms.ring(room, me, called).length) return this.rooms.end(room, EndReason.RemoteBusy)
    this.rooms.update(room)
  }

  private join(window: Window, id: string, pin: string, changes: Changes) {
    const { userId: me } = window
    const meeting = this.admit(id, me, pin)
    if (typeof meeting === 'number') return say(window, { id, end: meeting })
    const there = this.rooms.placeOf(me)
    if (there && there.began.id !== id) return say(window, { id, end: EndReason.Busy })
    const { title, owner: host, isLed } = meeting
    const chat = { type: ConversationType.ChatRoom, target: id, line: 0 }
    // Phones name their calls themselves: one that took the meeting's number has no right to it.
    const taken = this.rooms.get(id)
    if (taken && taken.began.kind !== 'meeting') this.rooms.end(taken, EndReason.Unknown)
    const room =
      this.rooms.get(id) ??
      this.rooms.open(
        new Room({ id, conversation: chat, initiator: host, kind: 'meeting', title, host, isLed }),
      )
    if (this.rooms.isOut(room, me)) return say(window, { id, end: EndReason.RemoteHangup })
    const before = room.guests.get(me)
    if (!before && room.guests.size >= PEOPLE_IN_MEETING) {
      return say(window, { id, end: EndReason.RoomParticipantsFull })
    }
    // Somebody can be in a meeting with one phone.
    if (before?.phone && before.phone !== window)
      say(before.phone, { id, end: EndReason.AcceptByOtherClient })
    clearTimeout(before?.patience)
    room.guests.delete(me)
    const given = { ...changes, ...(room.mustListen({ userId: me }) ? listening : {}) }
    this.rooms.enter(this.rooms.place(room, me, me, given), window)
    room.connectedTime ||= Date.now()
    this.rooms.update(room)
  }
}

const listening = { audience: true, audioMuted: true, videoMuted: true }

function changesIn(said: Said): Changes {
  const names = ['audience', 'audioMuted', 'videoMuted'] as const
  return Object.fromEntries(names.filter((name) => name in said).map((name) => [name, flag(said[name])]))
}
