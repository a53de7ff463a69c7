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
import { conversation, id as idCheck } from '../im/arguments'
import { Refused } from '../im/call'
import { emptyChatroom } from '../im/chatrooms'
import { readersOf } from '../im/posting'
import { isBlocked, memberIds } from '../im/rights'
import type { Window } from '../im/windows'
import { Records } from './records'
import { type Guest, Room, say } from './room'

/** A phone rings so long. */
const RINGS = 60_000
/** A phone that is away for longer has left. */
const AWAY = 10_000
/** The longest signal: a description of what a browser can send. */
const signal = upTo(100_000)

/** Who may enter a meeting, and what it is called; else the reason to turn somebody away. */
type Admit = (meetingId: string, userId: string, pin: string) => { title: string; owner: string } | number

interface Patience {
  rings?: number
  away?: number
}

type Said = Record<string, unknown>

/** All running calls: who is in them, whose phones ring, and what they say to each other. */
export class Calls {
  private rooms = new Map<string, Room>()
  /** where somebody is or is called to, by user id */
  private places = new Map<string, Room>()
  private records: Records
  private isClosed = false

  constructor(
    private db: Database,
    private im: ImServer,
    private admit: Admit,
    private patience: Patience = {},
  ) {
    this.records = new Records(db, im)
    im.serveCalls(this)
  }

  said(window: Window, frame: unknown) {
    const said = frame as Said
    const does = Object.hasOwn(this.answers, String(said.say))
    try {
      if (does) this.answers[said.say as CallSaid['say']](window, idCheck(said.id), said)
    } catch (error) {
      if (!(error instanceof Malformed || error instanceof Refused)) throw error
      say(window, { id: String(said.id), end: EndReason.Unknown })
    }
  }

  /** Who comes online while it still rings is rung. */
  opened(window: Window) {
    const room = this.places.get(window.userId)
    const guest = room?.guests.get(window.userId)
    if (guest?.state === CallState.Incoming) say(window, { id: room!.began.id, room: room!.seenBy(guest) })
  }

  closed(window: Window) {
    const room = this.places.get(window.userId)
    const guest = room?.guests.get(window.userId)
    if (this.isClosed || guest?.phone !== window) return
    const leave = () => this.drop(room!, guest, EndReason.SignalError, EndReason.RemoteNetworkError)
    this.wait(guest, leave, this.patience.away ?? AWAY)
  }

  /** Ends a meeting for everybody in it. */
  destroy(meetingId: string) {
    const room = this.rooms.get(meetingId)
    if (room) this.end(room, EndReason.RoomDestroyed)
  }

  close() {
    this.isClosed = true
    for (const { guests } of this.rooms.values())
      for (const { patience } of guests.values()) clearTimeout(patience)
  }

  private answers: Record<CallSaid['say'], (window: Window, id: string, said: Said) => void> = {
    start: (window, id, said) =>
      this.start(window, id, conversation(said.conversation), ids(said.people), said),

    join: (window, id, said) => this.join(window, id, text(said.pin), changesIn(said)),

    answer: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      if (guest?.state !== CallState.Incoming) return say(window, { id, end: EndReason.Unknown })
      this.enter(guest, window)
      guest.videoMuted ||= flag(said.videoMuted)
      for (const other of this.im.windowsOf(guest.userId)) {
        if (other !== window) say(other, { id, end: EndReason.AcceptByOtherClient })
      }
      if (!room.connectedTime) {
        room.connectedTime = Date.now()
        this.records.connected(room)
      }
      this.update(room)
    },

    here: (window, id) => {
      const { room, guest } = this.find(window, id)
      if (guest?.phone?.clientId !== window.clientId) return say(window, { id, end: EndReason.SignalError })
      clearTimeout(guest.patience)
      guest.phone = window
      say(window, { id, room: room.seenBy(guest) })
    },

    change: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      if (guest?.phone !== window) return
      const changes = changesIn(said)
      const isFull = guest.audience && room.speakers.length >= SPEAKERS
      if (isFull) Object.assign(changes, listening)
      Object.assign(guest, changes, { turn: whole(said.turn) })
      this.update(room)
    },

    invite: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      if (guest?.phone !== window || room.began.kind !== 'group') return
      const rung = this.ring(room, guest.userId, ids(said.people))
      if (!rung.length) return
      this.records.added(room, guest.userId, rung)
      this.update(room)
    },

    remove: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      const other = room?.guests.get(text(said.userId))
      if (guest?.phone !== window || room.began.host !== guest.userId || !other || other === guest) return
      this.drop(room, other, EndReason.RemoteHangup)
    },

    signal: (window, id, said) => {
      const { room, guest } = this.find(window, id)
      const other = room?.guests.get(text(said.to))
      if (guest?.phone !== window || !other?.phone) return
      say(other.phone, { id, from: guest.userId, signal: signal(said.signal) })
    },

    leave: (window, id) => {
      const { room, guest } = this.find(window, id)
      const isTheirs = guest?.phone === window || guest?.state === CallState.Incoming
      if (isTheirs) this.drop(room, guest!, EndReason.Hangup, EndReason.RemoteHangup)
    },
  }

  private find({ userId }: Window, id: string) {
    const room = this.rooms.get(id)!
    return { room, guest: room?.guests.get(userId) }
  }

  private start(window: Window, id: string, chat: ConversationKey, people: string[], said: Said) {
    const { userId: me } = window
    if (this.rooms.has(id)) return
    const isGroup = chat.type === ConversationType.Group
    if (!isGroup && (chat.type !== ConversationType.Single || chat.target === me)) throw new Malformed()
    const readers = readersOf(this.db, chat, me)
    const there = this.places.get(me)
    if (there) {
      say(window, { id, end: EndReason.Busy })
      // Two who call each other at the same moment: the second one's phone rings.
      return this.opened(window)
    }
    const called = (isGroup ? people : readers).filter((other) => other !== me && readers.includes(other))
    if (!called.length) throw new Malformed()
    if (called.length >= SPEAKERS) return say(window, { id, end: EndReason.RoomParticipantsFull })
    const kind = isGroup ? 'group' : 'single'
    const room = this.open(
      new Room({ id, conversation: chat, initiator: me, audioOnly: flag(said.audioOnly), kind }),
    )
    this.enter(this.place(room, me, me), window)
    room.called = called
    this.records.begin(room)
    if (!this.ring(room, me, called).length) return this.end(room, EndReason.RemoteBusy)
    this.update(room)
  }

  private join(window: Window, id: string, pin: string, changes: Changes) {
    const { userId: me } = window
    const meeting = this.admit(id, me, pin)
    if (typeof meeting === 'number') return say(window, { id, end: meeting })
    const there = this.places.get(me)
    if (there && there.began.id !== id) return say(window, { id, end: EndReason.Busy })
    const { title, owner: host } = meeting
    const chat = { type: ConversationType.ChatRoom, target: id, line: 0 }
    const room =
      this.rooms.get(id) ??
      this.open(new Room({ id, conversation: chat, initiator: host, kind: 'meeting', title, host }))
    const before = room.guests.get(me)
    if (!before && room.guests.size >= PEOPLE_IN_MEETING) {
      return say(window, { id, end: EndReason.RoomParticipantsFull })
    }
    // Somebody can be in a meeting with one phone.
    if (before?.phone && before.phone !== window)
      say(before.phone, { id, end: EndReason.AcceptByOtherClient })
    clearTimeout(before?.patience)
    room.guests.delete(me)
    const isFull = room.speakers.length >= SPEAKERS
    this.enter(this.place(room, me, me, { ...changes, ...(isFull ? listening : {}) }), window)
    room.connectedTime ||= Date.now()
    this.update(room)
  }

  private open(room: Room) {
    const { id, kind, title = '' } = room.began
    this.rooms.set(id, room)
    if (kind === 'meeting') {
      emptyChatroom(this.db, id)
      this.im.doors.set(id, { title, admits: (userId) => room.guests.has(userId) })
    }
    return room
  }

  private place(room: Room, userId: string, inviter: string, given?: Partial<Guest>) {
    this.places.set(userId, room)
    return room.add(userId, inviter, given)
  }

  private enter(guest: Guest, phone: Window) {
    clearTimeout(guest.patience)
    Object.assign(guest, { state: CallState.Connected, acceptTime: Date.now(), phone })
  }

  /** Rings those who can be called by `caller` now, as far as there are places, and answers who that is. */
  private ring(room: Room, caller: string, people: string[]) {
    const { kind, conversation: chat } = room.began
    const readers = kind === 'group' ? memberIds(this.db, chat.target) : people
    const free = people.filter(
      (other) => readers.includes(other) && !this.places.has(other) && !isBlocked(this.db, other, caller),
    )
    const rung = free.slice(0, SPEAKERS - room.guests.size)
    for (const userId of rung) {
      const guest = this.place(room, userId, caller)
      const giveUp = () => this.drop(room, guest, EndReason.Timeout, EndReason.RemoteTimeout)
      this.wait(guest, giveUp, this.patience.rings ?? RINGS)
    }
    return rung
  }

  private wait(guest: Guest, then: () => void, time: number) {
    clearTimeout(guest.patience)
    guest.patience = setTimeout(then, time).unref()
  }

  private update(room: Room) {
    const { id } = room.began
    for (const guest of room.guests.values()) {
      for (const window of this.phonesOf(guest)) say(window, { id, room: room.seenBy(guest) })
    }
  }

  /** While it rings, all phones of somebody do. */
  private phonesOf({ phone, userId }: Guest): Iterable<Window> {
    return phone ? [phone] : this.im.windowsOf(userId)
  }

  /** Somebody is no longer in a call; `others`: what those hear whose call this ends. */
  private drop(room: Room, guest: Guest, why: number, others: number = EndReason.AllLeft) {
    const { userId } = guest
    this.dismiss(room, guest, why)
    if (room.isDeserted) {
      const isGroup = room.began.kind === 'group' && room.connectedTime
      return this.end(room, isGroup ? EndReason.AllLeft : others)
    }
    if (room.initiator === userId && room.began.kind === 'group') room.initiator = room.present[0]!.userId
    this.update(room)
  }

  private dismiss(room: Room, guest: Guest, why: number) {
    const { id, kind } = room.began
    clearTimeout(guest.patience)
    room.guests.delete(guest.userId)
    this.places.delete(guest.userId)
    if (kind === 'meeting') this.im.act(guest.userId).quitChatroom(id)
    for (const window of this.phonesOf(guest)) say(window, { id, end: why })
  }

  private end(room: Room, why: number) {
    const { id } = room.began
    this.rooms.delete(id)
    this.im.doors.delete(id)
    for (const guest of room.guests.values()) this.dismiss(room, guest, why)
    if (room.record) this.records.end(room)
  }
}

const listening = { audience: true, audioMuted: true, videoMuted: true }

function changesIn(said: Said): Changes {
  const names = ['audience', 'audioMuted', 'videoMuted'] as const
  return Object.fromEntries(names.filter((name) => name in said).map((name) => [name, flag(said[name])]))
}
