import {
  CallState,
  type CallTold,
  type Participant,
  type Room as Seen,
  SPEAKERS,
} from '../../src/native/calls/protocol'
import type { ConferenceCommandType } from '../../src/cvk/messages/conferenceCommands'
import type { ConversationKey, Payload } from '../../src/native/im/protocol'
import { seenBy } from '../im/posting'
import type { Window } from '../im/windows'

/** Somebody in a call, or whose phones ring for it. */
export interface Guest extends Participant {
  inviter: string
  /** in a led meeting: its host lets them speak and be seen */
  isLetIn?: boolean
  /** the one of their phones on which they are in the call */
  phone?: Window
  /** those of their phones that take no calls now */
  passed: Set<Window>
  /** ends their ringing, or their place while their phone is away */
  patience?: NodeJS.Timeout
}

/** Whether it rings on this phone, or somebody is in the call with it. After each break it has another window. */
export const concerns = ({ clientId }: Window, guest?: Guest): guest is Guest =>
  guest?.state === CallState.Incoming || guest?.phone?.clientId === clientId

/** What the others are told of somebody. */
function asTold(guest: Guest): Participant {
  const { userId, state, joinTime, acceptTime, audioMuted, videoMuted, audience, turn } = guest
  return { userId, state, joinTime, acceptTime, audioMuted, videoMuted, audience, turn }
}

interface Beginning {
  id: string
  /** as who started it sees it */
  conversation: ConversationKey
  initiator: string
  audioOnly?: boolean
  kind: 'single' | 'group' | 'meeting'
  title?: string
  host?: string
  /** Members of a meeting only listen until its host lets them speak or be seen. */
  isLed?: boolean
}

/** What somebody asks the host of a meeting for, in the words that the host's phone understands. */
export interface Request {
  from: string
  command: ConferenceCommandType
  payload: Payload
}

/** A running call. */
export class Room {
  readonly guests = new Map<string, Guest>()
  /** whom it sent away, and the newest message at that time */
  readonly removed = new Map<string, number>()
  readonly startTime = Date.now()
  connectedTime = 0
  initiator: string
  /** who was called first */
  called: string[] = []
  /** what members of a meeting ask its host for, in their order, until it is answered */
  requests: Request[] = []
  /** its record in the chat */
  record = ''

  constructor(readonly began: Beginning) {
    this.initiator = began.initiator
  }

  /** Those who have answered. */
  get present() {
    return [...this.guests.values()].filter(({ state }) => state === CallState.Connected)
  }

  get speakers() {
    return this.present.filter(({ audience }) => !audience)
  }

  /** Whether somebody who only listens has to go on listening. */
  mustListen({ userId, isLetIn }: Pick<Guest, 'userId' | 'isLetIn'>) {
    const { isLed, host } = this.began
    return this.speakers.length >= SPEAKERS || (!!isLed && !isLetIn && userId !== host)
  }

  /** Whether nobody is left to talk to. */
  get isDeserted() {
    const { kind } = this.began
    if (kind === 'meeting') return !this.guests.size
    return !this.present.length || this.guests.size < 2
  }

  add(userId: string, inviter: string, given: Partial<Guest> = {}): Guest {
    const { audioOnly: videoMuted = false } = this.began
    const guest: Guest = {
      userId,
      inviter,
      state: CallState.Incoming,
      joinTime: Date.now(),
      acceptTime: 0,
      audioMuted: false,
      videoMuted,
      audience: false,
      turn: 0,
      passed: new Set(),
      ...given,
    }
    this.guests.set(userId, guest)
    this.requests = this.requests.filter(({ from }) => from !== userId)
    return guest
  }

  /** How the call looks to one of its people. */
  seenBy({ userId, inviter }: Guest): Seen {
    const { conversation, audioOnly = false, title, host } = this.began
    const { initiator, startTime, connectedTime } = this
    const people = [...this.guests.values()].map(asTold)
    const mine = seenBy(userId, this.began.initiator, conversation)
    return {
      conversation: mine,
      audioOnly,
      initiator,
      inviter,
      startTime,
      connectedTime,
      people,
      title,
      host,
    }
  }
}

export const say = ({ socket }: Window, told: CallTold) => socket.send(JSON.stringify({ t: 'call', ...told }))
