import { CallState, type Participant, type Room } from './protocol'

const { Outgoing, Incoming, Connected } = CallState

/** A call on this phone. */
export interface Call {
  id: string
  room: Room
  state: number
  /** the user has answered, and the server hasn't said so yet */
  isAnswered: boolean
  /** without pictures: the whole call, or by one's own choice */
  audioOnly: boolean
  me: Participant
  pin: string
}

export const newCallId = () => crypto.randomUUID().replaceAll('-', '')

/** What is known of a call before the server has said anything. */
export interface Beginning extends Pick<Room, 'conversation' | 'audioOnly' | 'title' | 'host'> {
  people: string[]
}

/** A call, or a meeting, that the user has just asked for. */
export function begunCall(
  id: string,
  { people, ...given }: Beginning,
  userId: string,
  joinTime: number,
): Call {
  const { audioOnly } = given
  const muted = { audioMuted: false, videoMuted: audioOnly, audience: false, turn: 0, joinTime }
  const me = { userId, state: Connected, acceptTime: joinTime, ...muted }
  const called = people.map((other) => ({ userId: other, state: Incoming, acceptTime: 0, ...muted }))
  const room: Room = {
    ...given,
    initiator: given.host ?? userId,
    inviter: userId,
    startTime: joinTime,
    connectedTime: 0,
    people: [me, ...called],
  }
  return { id, room, state: Outgoing, isAnswered: true, audioOnly, me, pin: '' }
}

/** The call as the app knows it. `delta`: the phone's clock minus the server's. */
export function sessionOf({ id, room, state, audioOnly, me, pin }: Call, delta: number) {
  const { conversation, initiator, inviter, startTime, connectedTime, title, host } = room
  const here = (time: number) => time && time + delta
  return {
    callId: id,
    title,
    desc: '',
    initiator,
    inviter,
    state,
    startTime: here(startTime),
    connectedTime: here(connectedTime && Math.max(connectedTime, me.acceptTime)),
    conversation,
    audioOnly,
    conference: host !== undefined,
    multiCall: conversation.type === 1,
    advanced: false,
    audience: me.audience,
    audioMuted: me.audioMuted,
    videoMuted: me.videoMuted,
    host,
    pin,
    screenSharing: false,
  }
}
