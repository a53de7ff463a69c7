import { mergedSetting } from '../../../src/native/im/mergedSetting'
import { SettingScope } from '../../../src/native/im/protocol'
import { flag, text, upTo } from '../../base/checks'
import { first, run } from '../../base/sql'
import { before, operation } from '../arguments'
import type { Act } from '../act'
import { settingRows } from '../peopleRows'

const set = operation([upTo(40), upTo(200), upTo(20_000), before], (act, scope, key, value, known) => {
  const sql = 'SELECT value FROM setting WHERE userId = ? AND scope = ? AND key = ?'
  const present = first<{ value: string }>(act.db, sql, act.me, scope, key)?.value ?? ''
  const merged = known === undefined ? undefined : mergedSetting(scope, present, known, value)
  write(act, act.me, scope, key, merged ?? value)
})

export const settings = {
  /** `before` is the value from which the given one was made. */
  setUserSetting: (act: Act, scope: string, key: string, value: string, before?: string) =>
    set(act, scope, key, value, before),

  setFavGroup: operation([text, flag], (act, groupId, favourite) => {
    write(act, act.me, SettingScope.FavouriteGroup, groupId, favourite ? '1' : '0')
  }),
}

export function forgetFavouriteGroup(act: Act, userId: string, groupId: string) {
  const sql = `SELECT 1 FROM setting WHERE userId = ? AND scope = ? AND key = ? AND value = '1'`
  if (first(act.db, sql, userId, SettingScope.FavouriteGroup, groupId))
    write(act, userId, SettingScope.FavouriteGroup, groupId, '0')
}

function write(act: Act, userId: string, scope: string, key: string, value: string) {
  const v = act.v()
  const sql = 'INSERT OR REPLACE INTO setting (userId, scope, key, value, v) VALUES (?, ?, ?, ?, ?)'
  run(act.db, sql, userId, scope, key, value, v)
  act.tell([userId], { settings: settingRows(act.db, userId, v) })
}
