import { mergedList } from '../../../src/base/mergedList'
import { SettingScope } from '../../../src/native/im/protocol'
import { flag, text, upTo } from '../../base/checks'
import { first, run } from '../../base/sql'
import { operation } from '../arguments'
import type { Call } from '../call'
import { settingRows } from '../peopleRows'

const set = operation(
  [upTo(40), upTo(200), upTo(20_000), (before) => (before === undefined ? undefined : text(before))],
  (call, scope, key, value, before?: string) => {
    const sql = 'SELECT value FROM setting WHERE userId = ? AND scope = ? AND key = ?'
    const present = first<{ value: string }>(call.db, sql, call.me, scope, key)?.value ?? ''
    write(call, call.me, scope, key, before === undefined ? value : merged(present, before, value))
  },
)

function merged(present: string, before: string, after: string) {
  const [is, was, wanted] = [present, before, after].map(listIn)
  return is && was && wanted ? JSON.stringify(mergedList(is, was, wanted)) : after
}

/** Undefined for a value that isn't a list. */
function listIn(value: string): unknown[] | undefined {
  try {
    const list = JSON.parse(value || '[]')
    return Array.isArray(list) ? list : undefined
  } catch {
    return undefined
  }
}

export const settings = {
  /** `before` is the value from which the given one was made. */
  setUserSetting: (call: Call, scope: string, key: string, value: string, before?: string) =>
    set(call, scope, key, value, before),

  setFavGroup: operation([text, flag], (call, groupId, favourite) => {
    write(call, call.me, SettingScope.FavouriteGroup, groupId, favourite ? '1' : '0')
  }),
}

export function forgetFavouriteGroup(call: Call, userId: string, groupId: string) {
  const sql = `SELECT 1 FROM setting WHERE userId = ? AND scope = ? AND key = ? AND value = '1'`
  if (first(call.db, sql, userId, SettingScope.FavouriteGroup, groupId))
    write(call, userId, SettingScope.FavouriteGroup, groupId, '0')
}

function write(call: Call, userId: string, scope: string, key: string, value: string) {
  const v = call.v()
  const sql = 'INSERT OR REPLACE INTO setting (userId, scope, key, value, v) VALUES (?, ?, ?, ?, ?)'
  run(call.db, sql, userId, scope, key, value, v)
  call.tell([userId], { settings: settingRows(call.db, userId, v) })
}
