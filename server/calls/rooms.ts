import type { Database } from 'libsql'
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import { CallState, EndReason, SPEAKERS } from '../../src/native/calls/protocol'
import { guarded } from '../base/failures'
import { first } from '../base/sql'
import type { ImServer } from '../im'
import { emptyChatroom } from '../im/operations/chatrooms'
import { isBlocked, memberIds, memberType } from '../im/rights'
import type { Window } from '../im/windows'
import { prolong } from './meetings'
import { hear } from './permits'
import { Records } from './records'
import { concerns, type Guest, Room, say } from './room'

/** A phone rings so long. */
export const RINGS = 60_000
/** A phone that is away for longer has left. */
export const AWAY = 10_000
const LOOK_EVERY = 60_000

/** The running calls: who is in which, whose phones ring, and how it ends. */
export class Rooms {
  private rooms = new Map<string, Room>()
  /** where somebody is or is called to, by user id */
  private places = new Map<string, Room>()
  private records: Records
  private isClosed = false

  constructor(
    private db: Database,
    private im: ImServer,
  ) {
    this.records = new Records(db, im)
  }

  get(id: string) {
    return this.rooms.get(id)
  }

  /** Where somebody is or is called to. */
  placeOf(userId: string) {
    return this.places.get(userId)
  }

  /** Begins the record of a call in its chat. */
  record(room: Room) {
    this.records.begin(room)
  }

  /** Somebody answers: from now on only this phone of theirs is in the call. */
  answer(room: Room, guest: Guest, phone: Window) {
    const { id } = room.began
    this.enter(guest, phone)
    for (const other of this.im.windowsOf(guest.userId)) {
      if (other !== phone) say(other, { id, end: EndReason.AcceptByOtherClient })
    }
    if (!room.connectedTime) {
      room.connectedTime = Date.now()
      this.records.connected(room)
    }
    this.update(room)
  }

  /** It doesn't ring on this phone. Without another one nobody can be called. */
  pass(room: Room, guest: Guest, phone: Window) {
    guest.passed.add(phone)
    if (this.phonesOf(guest).length) return
    const others = room.began.kind === 'group' ? EndReason.RemoteTimeout : EndReason.Unknown
    this.drop(room, guest, EndReason.Hangup, others)
  }

  /** Calls others into a group's call. */
  invite(room: Room, caller: string, people: string[]) {
    const rung = this.ring(room, caller, people)
    if (!rung.length) return
    this.records.added(room, caller, rung)
    this.update(room)
  }

  /** Who comes online while it still rings is rung. A phone is back in its call, unless it says that its user has left. */
  opened(window: Window) {
    const room = this.places.get(window.userId)
    const guest = room?.guests.get(window.userId)
    if (!concerns(window, guest)) return
    if (guest.phone) {
      clearTimeout(guest.patience)
      guest.phone = window
    }
    say(window, { id: room!.began.id, room: room!.seenBy(guest) })
  }

  closed(window: Window, forGood: boolean) {
    const room = this.places.get(window.userId)
    const guest = room?.guests.get(window.userId)
    if (this.isClosed || guest?.phone !== window) return
    if (forGood) return this.drop(room!, guest, EndReason.Hangup, EndReason.RemoteHangup)
    const leave = () => this.drop(room!, guest, EndReason.SignalError, EndReason.RemoteNetworkError)
    this.wait(guest, leave, AWAY)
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

  open(room: Room) {
    const { id, kind, title = '' } = room.began
    this.rooms.set(id, room)
    if (kind === 'meeting') {
      emptyChatroom(this.db, id)
      this.im.doors.set(id, {
        title,
        admits: (userId) => room.guests.has(userId),
        hears: (from, payload) => hear(room, from, payload),
        waiting: (userId) => (userId === room.began.host ? room.requests : []),
      })
      this.goOn(room)
    }
    return room
  }

  /** As long as somebody is inside, a meeting outlasts its planned end. */
  private goOn(room: Room) {
    const { id } = room.began
    if (this.isClosed || this.rooms.get(id) !== room) return
    if (!prolong(this.db, id)) return this.destroy(id)
    const again = guarded('calls: prolonging a meeting', () => this.goOn(room))
    setTimeout(again, LOOK_EVERY).unref()
  }

  place(room: Room, userId: string, inviter: string, given?: Partial<Guest>) {
    this.places.set(userId, room)
    return room.add(userId, inviter, given)
  }

  enter(guest: Guest, phone: Window) {
    clearTimeout(guest.patience)
    Object.assign(guest, { state: CallState.Connected, acceptTime: Date.now(), phone })
  }

  /**
   * Rings those who can be called by `caller` now, as far as there are places, and answers who that is. The caller hears
   * who is busy.
   */
  ring(room: Room, caller: string, people: string[]) {
    const { kind, conversation: chat } = room.began
    const readers = kind === 'group' ? memberIds(this.db, chat.target) : people
    const called = people.filter(
      (other) => readers.includes(other) && !room.guests.has(other) && !isBlocked(this.db, other, caller),
    )
    const busy = called.filter((other) => this.places.has(other))
    if (busy.length) say(room.guests.get(caller)!.phone!, { id: room.began.id, busy })
    const rung = called.filter((other) => !busy.includes(other)).slice(0, SPEAKERS - room.guests.size)
    for (const userId of rung) {
      const guest = this.place(room, userId, caller)
      const giveUp = () => this.drop(room, guest, EndReason.Timeout, EndReason.RemoteTimeout)
      this.wait(guest, giveUp, RINGS)
    }
    return rung
  }

  private wait(guest: Guest, then: () => void, time: number) {
    clearTimeout(guest.patience)
    guest.patience = setTimeout(guarded('calls: leaving', then), time).unref()
  }

  update(room: Room) {
    const { id } = room.began
    for (const guest of room.guests.values()) {
      for (const window of this.phonesOf(guest)) say(window, { id, room: room.seenBy(guest) })
    }
  }

  /** While it rings, all phones of somebody do that take calls. */
  private phonesOf({ phone, userId, passed }: Guest): Window[] {
    return phone ? [phone] : [...this.im.windowsOf(userId)].filter((window) => !passed.has(window))
  }

  /** Somebody is no longer in a call; `others`: what those hear whose call this ends. */
  drop(room: Room, guest: Guest, why: number, others: number = EndReason.AllLeft) {
    const { userId } = guest
    this.dismiss(room, guest, why)
    if (room.isDeserted) {
      const isGroup = room.began.kind === 'group' && room.connectedTime
      return this.end(room, isGroup ? EndReason.AllLeft : others)
    }
    if (room.initiator === userId && room.began.kind === 'group') room.initiator = room.present[0]!.userId
    this.update(room)
  }

  /** Sends somebody away. */
  remove(room: Room, guest: Guest) {
    const { uid } = first<{ uid: number }>(this.db, 'SELECT ifnull(max(uid), 0) AS uid FROM message')!
    room.removed.set(guest.userId, uid)
    this.drop(room, guest, EndReason.RemoteHangup)
  }

  /** Whom a meeting has sent away stays out of it until its host invites them again. */
  isOut({ removed, began }: Room, userId: string) {
    const since = removed.get(userId)
    if (since === undefined) return false
    const invitation = `SELECT 1 FROM conversation c JOIN copy ON copy.conversation = c.id AND copy.uid > ?
      JOIN message m USING (uid) WHERE userId = ? AND sender = ? AND contentType = ? AND payload ->> 'content' = ?`
    const type = MessageContentType.CONFERENCE_CONTENT_TYPE_INVITE
    return !first(this.db, invitation, since, userId, began.host!, type, began.id)
  }

  /** A group's call is for its members, a meeting for those whom its host hasn't blocked. */
  review(userIds: string[]) {
    for (const userId of userIds) {
      const room = this.places.get(userId)
      const { kind, conversation, host } = room?.began ?? {}
      const isOut =
        kind === 'group'
          ? memberType(this.db, conversation!.target, userId) === undefined
          : !!host && isBlocked(this.db, host, userId)
      if (isOut) this.remove(room!, room!.guests.get(userId)!)
    }
  }

  private dismiss(room: Room, guest: Guest, why: number) {
    const { id, kind } = room.began
    clearTimeout(guest.patience)
    room.guests.delete(guest.userId)
    this.places.delete(guest.userId)
    if (kind === 'meeting') this.im.act(guest.userId).quitChatroom(id)
    for (const window of this.phonesOf(guest)) say(window, { id, end: why })
  }

  end(room: Room, why: number) {
    const { id, kind } = room.began
    this.rooms.delete(id)
    // Other calls have the names that phones give them, also that of a room.
    if (kind === 'meeting') this.im.doors.delete(id)
    for (const guest of room.guests.values()) this.dismiss(room, guest, why)
    if (room.record) this.records.end(room)
  }
}
