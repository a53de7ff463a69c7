import type { Do, Done } from '../../src/native/im/protocol'
import { Malformed } from '../base/checks'
import { afterCommit, transaction } from '../base/database'
import { logFailure } from '../base/failures'
import { MOST_WAITING } from '../base/sockets'
import { first, run } from '../base/sql'
import { Act, Refused, type Shared } from './act'
import { codes } from './codes'
import { byName } from './operations'
import type { Next, Question } from './turns'
import type { Window } from './windows'

/** What an operation does holds as a whole or not at all, and is told only when it holds. */
export function perform<T>(shared: Shared, act: Act, work: () => T): T {
  const { db } = shared
  return transaction(db, () => {
    const value = work()
    if (act.changes) {
      run(db, 'UPDATE counter SET value = ?', shared.last)
      if (act.key) {
        const sql = 'INSERT INTO written (userId, key, answer) VALUES (?, ?, ?)'
        run(db, sql, act.me, act.key, JSON.stringify(value ?? null))
      }
    }
    afterCommit(() => act.speak())
    return value
  })
}

/**
 * Answers in one transaction: the disk is written to once for all, and nobody has an answer before it holds. When the
 * answers are long, the other questions wait until these have gone out.
 */
export function answerAll(shared: Shared, next: Next) {
  const questions: Question[] = []
  try {
    const answers = transaction(shared.db, () => {
      const texts: string[] = []
      const before = shared.told
      let length = 0
      while (length + shared.told - before <= MOST_WAITING) {
        const question = next()
        if (!question) break
        questions.push(question)
        const { userId, asked, window } = question
        const text = JSON.stringify(answer(shared, userId, asked, window))
        texts.push(text)
        length += text.length
      }
      return texts
    })
    answers.forEach((done, i) => questions[i]!.tell(done))
  } catch (error) {
    logFailure('im: some phones could not be served', error)
    for (const { tell } of questions) tell()
  }
}

/** `window`: the one that asks, if it is one. */
function answer(shared: Shared, userId: string, asked: Do, window?: Window): Done {
  const { key, op, args, waited = 0 } = asked
  const isWhole = [key, waited].every(Number.isSafeInteger)
  if (!Object.hasOwn(byName, op) || !isWhole || !Array.isArray(args)) {
    return { key, code: codes.malformed }
  }
  const sql = 'SELECT answer FROM written WHERE userId = ? AND key = ?'
  const known = first<{ answer: string }>(shared.db, sql, userId, key)
  if (known) return { key, code: 0, value: JSON.parse(known.answer) }
  const now = Date.now()
  const act = new Act(shared, userId, key, window, now, now - waited)
  act.isToCount = true
  try {
    return { key, code: 0, value: perform(shared, act, () => byName[op]!(act, ...(args as never[]))) }
  } catch (error) {
    if (error instanceof Refused) return { key, code: error.code }
    if (error instanceof Malformed) return { key, code: codes.malformed }
    logFailure(`im: ${op} failed`, error)
    return { key, code: codes.refused }
  }
}
