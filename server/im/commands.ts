import type { Database } from 'libsql'
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import { ConversationType, type MessageRow, type Payload } from '../../src/native/im/protocol'
import { all, run } from '../base/sql'
import type { Act } from './act'

/** A phone that is away for longer is in no meeting any more. */
const KEPT = 60_000
const MOST = 100

export const isCommand = ({ type }: Payload) => type === MessageContentType.CONFERENCE_CONTENT_TYPE_COMMAND

/**
 * What is said in a meeting is passed on at once, also to phones whose lines have died without a word. For these it is
 * kept a moment.
 */
export function keepCommand({ db }: Act, row: MessageRow) {
  const { uid, conversation, from, timestamp, content } = row
  if (!isCommand(content) || conversation.type !== ConversationType.ChatRoom) return
  run(db, 'DELETE FROM command WHERE timestamp < ?', timestamp - KEPT)
  const values = [uid, conversation.target, from, timestamp, JSON.stringify(row)]
  run(db, 'INSERT INTO command VALUES (?, ?, ?, ?, ?)', ...values)
}

/** What others have said in the user's meeting after the number `seen` and up to `newest`. */
export const commandsTo = (db: Database, me: string, seen: number, newest: number) =>
  all<{ row: string }>(
    db,
    `SELECT row FROM command WHERE uid > ?2 AND uid <= ?3 AND sender <> ?1
       AND chatroomId IN (SELECT chatroomId FROM visitor WHERE userId = ?1)
     ORDER BY uid DESC LIMIT ${MOST}`,
    me,
    seen,
    newest,
  ).reverse()
