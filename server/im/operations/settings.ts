import { SettingScope } from '../../../src/native/im/protocol'
import { flag, text, upTo } from '../../base/checks'
import { first, run } from '../../base/sql'
import { operation } from '../arguments'
import type { Call } from '../call'
import { settingRows } from '../peopleRows'

export const settings = {
  setUserSetting: operation([upTo(40), upTo(200), upTo(20_000)], (call, scope, key, value) => {
    write(call, call.me, scope, key, value)
  }),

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
