import type { Do } from '../../src/native/im/protocol'
import { MOST_WAITING } from '../base/sockets'
import type { Window } from './windows'

/** So many milliseconds does a turn take. After it the server hears everybody else. */
const TURN = 20

/** What a phone has asked for. */
export interface Question {
  userId: string
  asked: Do
  /** of its text */
  length: number
  /** the connection that asks, if it is one */
  window?: Window
  /** Hears the answer, or nothing when there will be none. */
  tell(done?: string): void
}

interface Waiting {
  later: Question[]
  /** those before them, the next one last: taking off the first of many would move them all */
  soon: Question[]
  /** of all their texts */
  length: number
}

/** The next question, or none when the turn is over. */
export type Next = () => Question | undefined

/**
 * What phones ask is answered as soon as the present turn is over, many questions in one go. The phones go round, each
 * with its questions in their order, so that nobody waits for all that somebody else has asked. Those without a
 * connection stand there by their users.
 */
export function inTurns(answer: (next: Next) => void) {
  const waiting = new Map<Window | string, Waiting>()
  let coming: NodeJS.Immediate | undefined

  function next(): Question | undefined {
    const [first] = waiting
    if (!first) return undefined
    const [phone, theirs] = first
    if (!theirs.soon.length) theirs.soon = theirs.later.splice(0).reverse()
    const question = theirs.soon.pop()!
    theirs.length -= question.length
    waiting.delete(phone)
    if (theirs.soon.length || theirs.later.length) waiting.set(phone, theirs)
    return question
  }

  function work() {
    clearImmediate(coming)
    const end = performance.now() + TURN
    answer(() => (performance.now() < end ? next() : undefined))
    // What somebody writes just before leaving is done. For the rest nobody waits, and phones send again what they wrote.
    for (const phone of waiting.keys()) {
      if (typeof phone !== 'string' && phone.socket.readyState !== phone.socket.OPEN) waiting.delete(phone)
    }
    coming = waiting.size ? setImmediate(work) : undefined
  }

  /** Has the turn now that is coming. */
  function hurry() {
    if (waiting.size) work()
  }

  return {
    add(question: Question) {
      const phone = question.window ?? question.userId
      const theirs = waiting.get(phone) ?? { later: [], soon: [], length: 0 }
      if (theirs.length > MOST_WAITING) return question.tell()
      theirs.later.push(question)
      theirs.length += question.length
      waiting.set(phone, theirs)
      coming ??= setImmediate(work)
    },
    hurry,
    /** After a last turn there is none. */
    close() {
      hurry()
      clearImmediate(coming)
    },
  }
}
