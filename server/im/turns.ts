import type { Do } from '../../src/native/im/protocol'
import { MOST_WAITING } from '../base/sockets'
import type { Window } from './windows'

/** So many milliseconds does a turn take. After it the server hears everybody else. */
const TURN = 20

interface Waiting {
  questions: { asked: Do; length: number }[]
  /** of all their texts */
  length: number
}

/** What a phone has asked for. */
export interface Question {
  window: Window
  asked: Do
}

/** The next question, or none when the turn is over. */
export type Next = () => Question | undefined

/**
 * What phones ask is answered as soon as the present turn is over, many questions in one go. The phones go round, each
 * with its questions in their order, so that nobody waits for all that somebody else has asked.
 */
export function inTurns(answer: (next: Next) => void) {
  const waiting = new Map<Window, Waiting>()
  let coming: NodeJS.Immediate | undefined

  function next(): Question | undefined {
    const [first] = waiting
    if (!first) return undefined
    const [window, theirs] = first
    const { asked, length } = theirs.questions.shift()!
    theirs.length -= length
    waiting.delete(window)
    if (theirs.questions.length) waiting.set(window, theirs)
    return { window, asked }
  }

  function work() {
    clearImmediate(coming)
    const end = performance.now() + TURN
    answer(() => (performance.now() < end ? next() : undefined))
    // What somebody writes just before leaving is done. For the rest nobody waits, and phones send again what they wrote.
    for (const window of waiting.keys()) {
      if (window.socket.readyState !== window.socket.OPEN) waiting.delete(window)
    }
    coming = waiting.size ? setImmediate(work) : undefined
  }

  /** Has the turn now that is coming. */
  function hurry() {
    if (waiting.size) work()
  }

  return {
    /** `length`: of the question's text */
    add(window: Window, asked: Do, length: number) {
      const theirs = waiting.get(window) ?? { questions: [], length: 0 }
      if (theirs.length > MOST_WAITING) return window.socket.terminate()
      theirs.questions.push({ asked, length })
      theirs.length += length
      waiting.set(window, theirs)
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
