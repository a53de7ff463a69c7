import { logAt } from '@/base/log'
import { phoneId } from '@/host/phone'
import { settingId } from '../copy'
import type { SettingRow } from '../protocol'

/** Newer than every row of the server's, so that what the user set here holds here. */
const AHEAD = 2 ** 52

/** A user's settings that have no way to the server and stay on this phone. */
export function phoneSettings(userId: string) {
  const place = `im-settings:${phoneId()}:${userId}`
  const all = (): SettingRow[] => JSON.parse(localStorage.getItem(place) ?? '[]')

  return {
    all,
    set(scope: string, key: string, value: string): SettingRow {
      const rows = all()
      const last = rows.reduce((v, row) => Math.max(v, row.v), AHEAD + Date.now())
      const row = { scope, key, value, v: last + 1 }
      const others = rows.filter((one) => settingId(one.scope, one.key) !== settingId(scope, key))
      try {
        localStorage.setItem(place, JSON.stringify([...others, row]))
      } catch (error) {
        logAt('warn', __AT__, 'the phone is full; the setting will not outlast a reload', error)
      }
      return row
    },
  }
}
