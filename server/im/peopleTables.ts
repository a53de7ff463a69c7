import type { Step } from '../base/tables'

/**
 * Who knows whom, and under which settings. `v` is the change number of a row's last change. A friendship or
 * block that ended stays as a row, so that its end has a number too; a membership becomes a row of `leaver`.
 */
export const peopleTables: Step[] = [
  `
    CREATE TABLE IF NOT EXISTS friend (
      userId TEXT NOT NULL,
      friendId TEXT NOT NULL,
      alias TEXT NOT NULL DEFAULT '',
      gone INTEGER NOT NULL DEFAULT 0,
      v INTEGER NOT NULL,
      PRIMARY KEY (userId, friendId)
    );
    CREATE INDEX IF NOT EXISTS friendOf ON friend (friendId);
    CREATE TABLE IF NOT EXISTS request (
      fromId TEXT NOT NULL,
      toId TEXT NOT NULL,
      reason TEXT NOT NULL,
      extra TEXT NOT NULL,
      status INTEGER NOT NULL,
      readStatus INTEGER NOT NULL,
      timestamp INTEGER NOT NULL,
      v INTEGER NOT NULL,
      PRIMARY KEY (fromId, toId)
    );
    CREATE INDEX IF NOT EXISTS requestTo ON request (toId);
    CREATE TABLE IF NOT EXISTS block (
      userId TEXT NOT NULL,
      blockedId TEXT NOT NULL,
      blocked INTEGER NOT NULL,
      v INTEGER NOT NULL,
      PRIMARY KEY (userId, blockedId)
    );
    CREATE TABLE IF NOT EXISTS setting (
      userId TEXT NOT NULL,
      scope TEXT NOT NULL,
      key TEXT NOT NULL,
      value TEXT NOT NULL,
      v INTEGER NOT NULL,
      PRIMARY KEY (userId, scope, key)
    );
    CREATE TABLE IF NOT EXISTS grp (
      target TEXT PRIMARY KEY,
      name TEXT NOT NULL,
      portrait TEXT NOT NULL,
      owner TEXT NOT NULL,
      type INTEGER NOT NULL,
      memberCount INTEGER NOT NULL DEFAULT 0,
      extra TEXT NOT NULL,
      remark TEXT NOT NULL DEFAULT '',
      updateDt INTEGER NOT NULL,
      deleted INTEGER NOT NULL DEFAULT 0,
      memberDt INTEGER NOT NULL,
      mute INTEGER NOT NULL DEFAULT 0,
      joinType INTEGER NOT NULL DEFAULT 0,
      privateChat INTEGER NOT NULL DEFAULT 0,
      superGroup INTEGER NOT NULL DEFAULT 0,
      searchable INTEGER NOT NULL DEFAULT 0,
      historyMessage INTEGER NOT NULL DEFAULT 0,
      maxMemberCount INTEGER NOT NULL DEFAULT 2000,
      v INTEGER NOT NULL
    );
    CREATE TABLE IF NOT EXISTS member (
      place INTEGER PRIMARY KEY,
      groupId TEXT NOT NULL,
      memberId TEXT NOT NULL,
      alias TEXT NOT NULL DEFAULT '',
      extra TEXT NOT NULL DEFAULT '',
      type INTEGER NOT NULL DEFAULT 0,
      updateDt INTEGER NOT NULL,
      createDt INTEGER NOT NULL,
      v INTEGER NOT NULL,
      UNIQUE (groupId, memberId)
    );
    CREATE INDEX IF NOT EXISTS memberOf ON member (memberId);
    CREATE TABLE IF NOT EXISTS channel (
      channelId TEXT PRIMARY KEY,
      name TEXT NOT NULL,
      portrait TEXT NOT NULL,
      "desc" TEXT NOT NULL,
      owner TEXT NOT NULL,
      status INTEGER NOT NULL,
      extra TEXT NOT NULL,
      updateDt INTEGER NOT NULL,
      menus TEXT NOT NULL DEFAULT '[]',
      v INTEGER NOT NULL
    );
    CREATE TABLE IF NOT EXISTS listener (
      channelId TEXT NOT NULL,
      userId TEXT NOT NULL,
      listened INTEGER NOT NULL,
      v INTEGER NOT NULL,
      PRIMARY KEY (channelId, userId)
    );
    CREATE INDEX IF NOT EXISTS listenerOf ON listener (userId);
    CREATE TABLE IF NOT EXISTS visitor (
      chatroomId TEXT NOT NULL,
      userId TEXT NOT NULL,
      joinDt INTEGER NOT NULL,
      PRIMARY KEY (chatroomId, userId)
    );
    CREATE TABLE IF NOT EXISTS application (
      appId TEXT NOT NULL,
      appType INTEGER NOT NULL,
      host TEXT NOT NULL,
      secret TEXT NOT NULL,
      PRIMARY KEY (appId, appType)
    );
    INSERT OR IGNORE INTO application VALUES ('admin', 2, '', '');
    CREATE TABLE IF NOT EXISTS authCode (
      code TEXT PRIMARY KEY,
      appId TEXT NOT NULL,
      userId TEXT NOT NULL,
      expires INTEGER NOT NULL
    );`,
  // Who comes back is told of what has changed: found by its number, and with those who have left groups.
  `
    CREATE INDEX changedFriend ON friend (userId, v);
    CREATE INDEX changedGroup ON grp (v);
    CREATE INDEX changedMember ON member (v);
    CREATE TABLE leaver (
      groupId TEXT NOT NULL,
      memberId TEXT NOT NULL,
      v INTEGER NOT NULL,
      PRIMARY KEY (groupId, memberId)
    );
    CREATE INDEX changedLeaver ON leaver (v);`,
  `
    -- how people get into the group who aren't in it, see Entry
    ALTER TABLE grp ADD COLUMN entry INTEGER NOT NULL DEFAULT 0;
    -- when a membership runs out that was paid for; 0 for never
    ALTER TABLE member ADD COLUMN ends INTEGER NOT NULL DEFAULT 0;
    CREATE INDEX endingMember ON member (ends) WHERE ends > 0;
    -- what the group calls somebody: a row of groupIdentity
    ALTER TABLE member ADD COLUMN identity INTEGER;
    CREATE TABLE joinRequest (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      groupId TEXT NOT NULL,
      userId TEXT NOT NULL,
      reason TEXT NOT NULL,
      time INTEGER NOT NULL,
      UNIQUE (groupId, userId)
    );`,
  `
    -- not by their own will: they come back only when somebody lets them in
    ALTER TABLE leaver ADD COLUMN removed INTEGER NOT NULL DEFAULT 0;`,
  `
    -- each of somebody's phones comes and goes by itself; there is one of a platform
    DROP TABLE visitor;
    CREATE TABLE visitor (
      chatroomId TEXT NOT NULL,
      userId TEXT NOT NULL,
      platform INTEGER NOT NULL,
      joinDt INTEGER NOT NULL,
      PRIMARY KEY (chatroomId, userId, platform)
    );`,
  'CREATE INDEX blockOf ON block (blockedId)',
  'ALTER TABLE joinRequest ADD COLUMN refused INTEGER NOT NULL DEFAULT 0',
  `
    -- what stood beside somebody whose membership has run out
    ALTER TABLE leaver ADD COLUMN extra TEXT NOT NULL DEFAULT '';`,
]
