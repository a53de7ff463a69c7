import type { Database } from 'libsql'
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import type { Payload } from '../../src/native/im/protocol'
import { all, run } from '../base/sql'
import type { ImServer } from '../im'
import type { Room } from './room'

const status = { unanswered: 0, running: 1, other: 2 }

const base64 = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64')

interface CallRecord {
  callId: string
  audioOnly: boolean
  people: string[]
  connectTime?: number
  endTime?: number
  status: number
}

/** What a chat keeps of a call. */
export function recordOf({ callId, audioOnly, people, connectTime, endTime, status }: CallRecord): Payload {
  const [t] = people
  return {
    type: MessageContentType.VOIP_CONTENT_TYPE_START,
    content: callId,
    pushContent: '音视频通话邀请',
    pushData: JSON.stringify({ callId, audioOnly, participants: people }),
    binaryContent: base64({
      c: connectTime,
      e: endTime,
      s: status,
      a: audioOnly ? 1 : 0,
      ts: people,
      t,
      ty: 0,
    }),
  }
}

/** A talk of some whole seconds. */
export const talkedFor = (connectTime: number, seconds: number) => ({
  connectTime,
  endTime: connectTime + seconds * 1000,
  status: status.other,
})

export const missed = (endTime: number) => ({ endTime, status: status.unanswered })

/** The record of each call in its chat, in the caller's name. It changes as the call does. */
export class Records {
  constructor(
    private db: Database,
    private im: Pick<ImServer, 'send' | 'rewrite'>,
  ) {
    // Nobody knows how long they lasted: the server ended before them.
    for (const { uid, payload } of all<{ uid: number; payload: string }>(
      db,
      'SELECT uid, payload FROM runningCall JOIN message USING (uid)',
    )) {
      const record: Payload = JSON.parse(payload)
      const { a, ts } = JSON.parse(Buffer.from(record.binaryContent!, 'base64').toString())
      const known = { callId: record.content!, audioOnly: a === 1, people: ts }
      im.rewrite(`${uid}`, recordOf({ ...known, status: status.other }))
    }
    run(db, 'DELETE FROM runningCall')
  }

  begin(room: Room) {
    const { initiator, conversation } = room.began
    room.record = this.im.send(initiator, conversation, this.payload(room, { status: status.other }))
    run(this.db, 'INSERT INTO runningCall VALUES (?)', Number(room.record))
  }

  connected(room: Room) {
    const { connectedTime: connectTime } = room
    this.im.rewrite(room.record, this.payload(room, { connectTime, status: status.running }))
  }

  end(room: Room) {
    const { connectedTime, record } = room
    const seconds = Math.ceil((Date.now() - connectedTime) / 1000)
    const how = connectedTime ? talkedFor(connectedTime, seconds) : missed(Date.now())
    this.im.rewrite(record, this.payload(room, how))
    run(this.db, 'DELETE FROM runningCall WHERE uid = ?', Number(record))
  }

  /** Tells the group who was called in. */
  added(room: Room, initiator: string, participants: string[]) {
    const { id, audioOnly = false, conversation } = room.began
    const existing = room.present.map(({ userId }) => userId)
    const common = { participants, autoAnswer: false }
    this.im.send(initiator, conversation, {
      type: MessageContentType.VOIP_CONTENT_TYPE_ADD_PARTICIPANT,
      content: id,
      binaryContent: base64({
        initiator,
        audioOnly: audioOnly ? 1 : 0,
        existParticipants: existing.map((userId) => ({ userId })),
        ...common,
      }),
      pushData: JSON.stringify({ callId: id, audioOnly, participants, existParticipants: existing }),
    })
  }

  private payload({ began, called }: Room, how: Pick<CallRecord, 'connectTime' | 'endTime' | 'status'>) {
    const { id: callId, audioOnly = false } = began
    return recordOf({ callId, audioOnly, people: called, ...how })
  }
}
