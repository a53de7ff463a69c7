import type { Step } from '../base/tables'
import { createWords } from './words'

/**
 * Messages, each user's copies of them and conversations. Uids and change numbers come from one counter, so a
 * message whose `v` is above its uid was changed after it was sent.
 */
export const messageTables: Step[] = [
  `
    CREATE TABLE IF NOT EXISTS message (
      uid INTEGER PRIMARY KEY,
      v INTEGER NOT NULL,
      key INTEGER NOT NULL,
      sender TEXT NOT NULL,
      type INTEGER NOT NULL,
      target TEXT NOT NULL,
      line INTEGER NOT NULL,
      timestamp INTEGER NOT NULL,
      contentType INTEGER NOT NULL,
      text TEXT NOT NULL,
      payload TEXT NOT NULL,
      senderPayload TEXT
    );
    CREATE INDEX IF NOT EXISTS changedMessage ON message (v) WHERE v > uid;
    CREATE INDEX IF NOT EXISTS file ON message (uid) WHERE contentType = 5;

    CREATE TABLE IF NOT EXISTS conversation (
      id INTEGER PRIMARY KEY,
      userId TEXT NOT NULL,
      type INTEGER NOT NULL,
      target TEXT NOT NULL,
      line INTEGER NOT NULL,
      isTop INTEGER NOT NULL DEFAULT 0,
      isSilent INTEGER NOT NULL DEFAULT 0,
      draft TEXT NOT NULL DEFAULT '',
      timestamp INTEGER NOT NULL DEFAULT 0,
      unread INTEGER NOT NULL DEFAULT 0,
      mentions INTEGER NOT NULL DEFAULT 0,
      mentionsOfAll INTEGER NOT NULL DEFAULT 0,
      readUid INTEGER NOT NULL DEFAULT 0,
      readDt INTEGER NOT NULL DEFAULT 0,
      clearedUid INTEGER NOT NULL DEFAULT 0,
      gone INTEGER NOT NULL DEFAULT 0,
      v INTEGER NOT NULL,
      UNIQUE (userId, target, type, line)
    );
    CREATE INDEX IF NOT EXISTS conversationOf ON conversation (target, type, line);

    -- gone: the change number of the copy's deletion
    CREATE TABLE IF NOT EXISTS copy (
      conversation INTEGER NOT NULL,
      uid INTEGER NOT NULL,
      gone INTEGER NOT NULL DEFAULT 0,
      PRIMARY KEY (conversation, uid)
    ) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS deletedCopy ON copy (gone) WHERE gone > 0;

    -- What was answered to each write. Kept for good: a phone may repeat a write after months in a drawer, and the
    -- keys also lead from a user's messages to their uids.
    CREATE TABLE IF NOT EXISTS written (
      userId TEXT NOT NULL,
      key INTEGER NOT NULL,
      answer TEXT NOT NULL,
      PRIMARY KEY (userId, key)
    ) WITHOUT ROWID;

    CREATE TABLE IF NOT EXISTS counter (value INTEGER NOT NULL);
    INSERT INTO counter SELECT 0 WHERE NOT EXISTS (SELECT 1 FROM counter);`,
  // run: the numbers that each run of the server has given out. A phone that has seen others is told everything anew.
  `
    CREATE INDEX changedConversation ON conversation (userId, v);
    CREATE TABLE run (first INTEGER PRIMARY KEY, last INTEGER NOT NULL);`,
  createWords,
  // When and on which phone a user last pinned or muted a conversation.
  `
    CREATE TABLE IF NOT EXISTS lastSet (
      conversation INTEGER NOT NULL,
      field TEXT NOT NULL,
      time INTEGER NOT NULL,
      phone TEXT NOT NULL,
      PRIMARY KEY (conversation, field)
    ) WITHOUT ROWID;`,
  `
    -- Other data counts its changes from 0 as well: phones tell the two apart by this.
    CREATE TABLE IF NOT EXISTS data (name TEXT NOT NULL);
    INSERT INTO data SELECT lower(hex(randomblob(8))) WHERE NOT EXISTS (SELECT 1 FROM data);`,
  // What was said in meetings in the last minute, as the phones are told.
  `
    CREATE TABLE IF NOT EXISTS command (
      uid INTEGER PRIMARY KEY,
      chatroomId TEXT NOT NULL,
      sender TEXT NOT NULL,
      timestamp INTEGER NOT NULL,
      row TEXT NOT NULL
    );`,
]
