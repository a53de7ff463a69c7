import type { Database } from 'libsql'
import type { WebSocket } from 'ws'
import type { ConversationKey, Do, Done, EndCode, Payload } from '../../src/native/im/protocol'
import type { Accounts } from '../accounts'
import { Allowance } from '../base/allowance'
import { transaction } from '../base/database'
import { first } from '../base/sql'
import type { Tables } from '../base/tables'
import { answerAll, perform } from './answering'
import { APPROACHES } from './approaches'
import { Act, type Door, type Neighbour, type Robot, type Shared } from './act'
import { connections } from './connections'
import { messageTables } from './messageTables'
import { beginRun, holds } from './numbers'
import { byName, type operations } from './operations'
import { openPublicRooms } from './operations/chatrooms'
import { rewrite } from './operations/messages'
import { userChanged } from './operations/users'
import { peopleTables } from './peopleTables'
import { post } from './posting'
import { conversationRow, stateFrames } from './state'
import { inTurns } from './turns'
import { type Window, Windows } from './windows'

type Operations = typeof operations

/** The operations, without what the server adds to each. */
type Acting = {
  [Name in keyof Operations]: Operations[Name] extends (act: Act, ...args: infer Args) => infer Result
    ? (...args: Args) => Result
    : never
}

export interface ImServer {
  /** Takes over a socket that has just been opened at the IM server's address. */
  connect(socket: WebSocket): void
  /** Ends a sign-in: its user leaves the phone. */
  leave(imToken: string): void
  /** Tells everybody concerned of a user's record that was changed outside the IM server. */
  userChanged(userId: string): void
  /** Ends the connections of a sign-in and tells the phone why. */
  endSession(imToken: string, code: EndCode): void
  /** Does an operation as a user, under the same rules as for clients, now or at a past time; throws `Refused`. */
  act(userId: string, time?: number): Acting
  /** Answers what a phone without a connection asks as a user; a repeat under the same key changes nothing. */
  answer(userId: string, asked: Do): Promise<Done>
  /** A phone without a connection asks for news: its user is there. */
  visit(imToken: string): void
  /** What has changed for a user since the change `seen`, or everything, as JSON text; nothing if that is too long. */
  changes(userId: string, seen: number, data?: unknown): string | undefined
  /** Does what no client can ask for, as a user; the phones hear of it when it holds. */
  perform<T>(userId: string, work: (act: Act) => T, time?: number): T
  /** Writes a message, at a past time if one is given, and answers its uid. */
  send(from: string, conversation: ConversationKey, payload: Payload, time?: number): string
  /** Puts other words into a message that stands; its readers' phones hear of it. */
  rewrite(uid: string, payload: Payload): void
  /** the open connections of somebody's phones, once they have their state */
  windowsOf(userId: string): Iterable<Window>
  /** What phones say about calls goes to `neighbour`, who also hears of connections that come and go. */
  serveCalls(neighbour: Neighbour): void
  /** by the ids of chatrooms: who may enter them; without a door everybody may */
  doors: Map<string, Door>
  /** by their ids: users that the server plays, and what hears them */
  robots: Map<string, Robot>
  /** how many phone numbers somebody may still look up */
  lookUps: Allowance
  /** how often somebody may still reach people who aren't friends */
  approaches: Allowance
  close(): void
}

/** A client takes a connection for lost after 25 seconds without a frame. */
const PING_EVERY = 15_000
/** Phone numbers that somebody may look up in a day: four full address books. Those of all people would soon be known. */
const LOOK_UPS = 20_000
/** Over HTTP a phone takes its state as one answer, which is made anew for each question. */
const LONGEST_ANSWER = 16 * 1024 * 1024

export const imTables: Tables[] = [
  { name: 'people', tables: peopleTables },
  { name: 'messages', tables: messageTables },
]

export function createImServer(
  db: Database,
  accounts: Pick<Accounts, 'byImToken' | 'imTokenEnd' | 'signOut'>,
): ImServer {
  const windows = new Windows(complete)
  const start = transaction(db, () => beginRun(db))
  const shared: Shared = {
    db,
    windows,
    doors: new Map(),
    robots: new Map(),
    lookUps: new Allowance(LOOK_UPS),
    approaches: new Allowance(APPROACHES, 60_000),
    first: start,
    last: start,
    changed: new Set(),
    told: 0,
  }
  transaction(db, () => openPublicRooms(db, shared.doors))
  const questions = inTurns((next) => answerAll(shared, next))
  const pings = setInterval(() => windows.ping(), PING_EVERY)

  /** The last word before news go out: the rows of conversations, and how far the news reach. */
  function complete() {
    for (const id of shared.changed) {
      const sql = `SELECT userId, ${conversationRow} AS row FROM conversation WHERE id = ?`
      const { userId, row } = first<{ userId: string; row: string }>(db, sql, id)!
      for (const window of windows.of(userId)) windows.tell(window, 'conversations', row)
    }
    shared.changed.clear()
    return shared.last
  }

  function performAs<T>(userId: string, work: (act: Act) => T, time?: number) {
    const act = new Act(shared, userId, 0, undefined, time)
    return perform(shared, act, () => work(act))
  }

  return {
    ...connections(shared, accounts, questions),
    userChanged: (userId) => performAs(userId, userChanged),
    perform: performAs,

    act: (userId, time) =>
      new Proxy({} as Acting, {
        get:
          (_, op: string) =>
          (...args: never[]) =>
            performAs(userId, (act) => byName[op]!(act, ...args), time),
      }),

    answer: (userId, asked) =>
      new Promise((resolve, reject) => {
        const tell = (done?: string) =>
          done ? resolve(JSON.parse(done)) : reject(new Error('no answer holds'))
        questions.add({ userId, asked, length: JSON.stringify(asked).length, tell })
      }),

    changes(userId, seen, data) {
      const known = holds(shared, seen, data) ? seen : undefined
      const { done, value } = stateFrames(db, userId, known, shared.last, '', LONGEST_ANSWER).next()
      if (!done) return undefined
      windows.hasTold(userId, shared.last)
      return value
    },

    send: (from, conversation, payload, timestamp) =>
      String(performAs(from, (act) => post(act, { from, conversation, payload, timestamp }).uid)),
    rewrite: (uid, payload) => performAs('', (act) => rewrite(act, Number(uid), payload)),

    windowsOf: (userId) => [...windows.of(userId)].filter(({ hearsNews }) => hearsNews),
    serveCalls: (neighbour) => void (shared.calls = neighbour),
    doors: shared.doors,
    robots: shared.robots,
    lookUps: shared.lookUps,
    approaches: shared.approaches,

    close() {
      clearInterval(pings)
      questions.close()
      windows.close()
    },
  }
}
