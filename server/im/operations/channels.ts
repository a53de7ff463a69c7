import type { Database } from 'libsql'
import { flag, ids, text } from '../../base/checks'
import { first, run } from '../../base/sql'
import { operation } from '../arguments'
import { Refused } from '../act'
import { codes } from '../codes'
import { channelRows } from '../peopleRows'

export const channels = {
  /** Tells the asking user what these channels are. */
  getChannelInfos: operation([ids], (act, channelIds) => {
    act.tell([act.me], { channels: channelRows(act.db, act.me, channelIds) })
  }),

  listenChannel: operation([text, flag], (act, channelId, listen) => {
    const { db, me } = act
    if (!first(db, 'SELECT 1 FROM channel WHERE channelId = ?', channelId)) throw new Refused(codes.unknown)
    const sql = 'INSERT OR REPLACE INTO listener (channelId, userId, listened, v) VALUES (?, ?, ?, ?)'
    run(db, sql, channelId, me, Number(listen), act.v())
    act.tell([me], { channels: channelRows(db, me, [channelId]) })
  }),
}

/** Opens a channel that everybody named listens to. */
export function openChannel(
  db: Database,
  channel: { id: string; name: string; portrait: string; desc: string; owner: string },
  listeners: string[],
) {
  const { id, name, portrait, desc, owner } = channel
  const sql = `INSERT INTO channel (channelId, name, portrait, "desc", owner, status, extra, updateDt, v)
    VALUES (?, ?, ?, ?, ?, 0, '', ?, 0)`
  run(db, sql, id, name, portrait, desc, owner, Date.now())
  for (const userId of listeners) run(db, 'INSERT INTO listener VALUES (?, ?, 1, 0)', id, userId)
}
