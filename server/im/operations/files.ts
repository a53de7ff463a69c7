import type { ConversationKey } from '../../../src/native/im/protocol'
import { count, text, whole } from '../../base/checks'
import { all } from '../../base/sql'
import { conversation, operation } from '../arguments'
import { ofUser } from './history'

export const files = {
  /** The files that somebody sent, or everybody, in one conversation or in all; the newest first. */
  getFiles: operation(
    [anyConversation, text, text, whole, count],
    ({ db, me }, key, sender, keyword, beforeUid, most) =>
      all<{ size: string }>(
        db,
        `SELECT m.sender AS userId, c.type AS conversationType, c.target, c.line, m.uid AS messageUid, m.text AS name,
           m.payload ->> 'remoteMediaUrl' AS url, m.payload ->> 'content' AS size, 0 AS downloadCount, m.timestamp
         FROM ${ofUser}
         WHERE m.contentType = 5 AND (?2 = '' OR (c.target = ?2 AND c.type = ?3 AND c.line = ?4))
           AND (?5 = '' OR m.sender = ?5) AND instr(lower(m.text), lower(?6)) AND (?7 = 0 OR m.uid < ?7)
         ORDER BY m.uid DESC LIMIT ?8`,
        me,
        key.target,
        key.type,
        key.line,
        sender,
        keyword,
        beforeUid,
        most,
      ).map((file) => ({ ...file, size: Number(file.size) || 0 })),
  ),
}

function anyConversation(value: unknown): ConversationKey {
  return value ? conversation(value) : { type: 0, target: '', line: 0 }
}
