import { type KeyValueStore, platformStore } from '@/base/platformStore'
import { phoneId } from '@/host/phone'
import { settingId } from '../copy'
import { settingsPlace } from '../outbox'
import type { SettingRow } from '../protocol'

/** Of the whole numbers, which are the server's, a row is newer than the last one known, and older than the next. */
const STEP = 2 ** -11

/** Rows were once numbered from here on, and hid whatever was set elsewhere after them. */
const ONCE = 2 ** 52

/** A user's settings that have no way to the server, and stay on this phone as long as it has no IM module. */
export function phoneSettings(userId: string, storage: KeyValueStore = platformStore, phone = phoneId()) {
  const place = settingsPlace(phone, userId)
  const all = (): SettingRow[] => JSON.parse(String(storage.get(place) ?? '[]'))
  const keep = (rows: SettingRow[]) => storage.set(place, JSON.stringify(rows))

  return {
    all,
    forget: () => storage.remove(place),

    /** The server's rows, and over them those that were set here since. `newest`: the server's last number. */
    over(known: SettingRow[], newest: number): SettingRow[] {
      const own = all().map((row) => (row.v < ONCE ? row : { ...row, v: newest + STEP }))
      keep(own)
      const numbers = new Map(known.map(({ scope, key, v }) => [settingId(scope, key), v]))
      return [...known, ...own.filter(({ scope, key, v }) => v > (numbers.get(settingId(scope, key)) ?? 0))]
    },

    set(scope: string, key: string, value: string, newest: number): SettingRow {
      const rows = all()
      const last = rows.reduce((v, row) => Math.max(v, row.v), newest)
      const row = { scope, key, value, v: last + STEP }
      keep([...rows.filter((one) => settingId(one.scope, one.key) !== settingId(scope, key)), row])
      return row
    },
  }
}
