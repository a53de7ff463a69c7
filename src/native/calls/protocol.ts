import type { ConversationKey } from '../im/protocol'

/** How far somebody's call has come. */
export const CallState = { Idle: 0, Outgoing: 1, Incoming: 2, Connecting: 3, Connected: 4 } as const

/** Why a call is over, as the one who hears it sees it. */
export const EndReason = {
  Unknown: 0,
  Busy: 1,
  SignalError: 2,
  Hangup: 3,
  MediaError: 4,
  RemoteHangup: 5,
  OpenCameraFailure: 6,
  Timeout: 7,
  AcceptByOtherClient: 8,
  AllLeft: 9,
  RemoteBusy: 10,
  RemoteTimeout: 11,
  RemoteNetworkError: 12,
  RoomDestroyed: 13,
  RoomNotExist: 14,
  RoomParticipantsFull: 15,
} as const

/** So many can speak or show themselves in one call; in a meeting others can listen. */
export const SPEAKERS = 9
export const PEOPLE_IN_MEETING = 50

/** Somebody in a call, or whose phone rings for it. */
export interface Participant {
  userId: string
  /** `Incoming` while it rings, `Connected` once they are there */
  state: number
  joinTime: number
  acceptTime: number
  audioMuted: boolean
  videoMuted: boolean
  /** only listens */
  audience: boolean
  /** how many changes of their own this includes */
  turn: number
}

/** A running call as one of its people sees it. */
export interface Room {
  conversation: ConversationKey
  audioOnly: boolean
  /** who started it, or has taken that over */
  initiator: string
  /** who called the one who reads this */
  inviter: string
  startTime: number
  /** when the first other one answered; 0 while it rings */
  connectedTime: number
  people: Participant[]
  /** a meeting has these */
  title?: string
  host?: string
}

/** What somebody changes about themselves. */
export type Changes = Partial<Pick<Participant, 'audioMuted' | 'videoMuted' | 'audience'>>

/** Which picture of somebody a phone wants. */
export const VideoSize = { None: 0, Big: 1, Small: 2 } as const

/** What a phone says about the call `id`. */
export type CallSaid = { id: string } & (
  | { say: 'start'; conversation: ConversationKey; people: readonly string[]; audioOnly: boolean }
  | ({ say: 'join'; pin: string } & Changes)
  | { say: 'answer'; videoMuted: boolean }
  /** This phone takes no calls now. Others of its user may. */
  | { say: 'pass' }
  /** The phone's connection is back, and its call goes on. */
  | { say: 'here' }
  | ({ say: 'change'; turn: number } & Changes)
  | { say: 'invite'; people: readonly string[] }
  | { say: 'remove'; userId: string }
  | { say: 'signal'; to: string; signal: string }
  /** `isLost`: there was no way to the others */
  | { say: 'leave'; isLost?: boolean }
)

/**
 * What the server tells a phone about the call `id`: how it stands, what another one's phone says, who was called and
 * is in another call, or its end.
 */
export type CallTold = { id: string } & (
  | { room: Room; from?: undefined; busy?: undefined; end?: undefined }
  | { from: string; signal: string; room?: undefined; busy?: undefined; end?: undefined }
  | { busy: string[]; room?: undefined; from?: undefined; end?: undefined }
  | { end: number; room?: undefined; from?: undefined; busy?: undefined }
)

/** The phone's connection, as its call engine uses it. */
export interface CallLine {
  /** the signed-in user; empty when nobody is */
  readonly me: string
  readonly isConnected: boolean
  /** the server's time */
  now(): number
  /** False when there is no connection: nothing waits. */
  say(said: CallSaid): boolean
  on(kind: 'call', listener: (told: CallTold) => void): void
  on(kind: 'connected' | 'lost', listener: () => void): void
}
