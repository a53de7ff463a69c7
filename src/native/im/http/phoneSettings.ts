import { type KeyValueStore, platformStore } from '@/base/platformStore'
import { phoneId } from '@/host/phone'
import { settingId } from '../copy'
import { mergedSetting } from '../mergedSetting'
import { settingsPlace } from '../outbox'
import type { SettingRow } from '../protocol'

/** Of the whole numbers, which are the server's, a row is newer than the last one known, and older than the next. */
const STEP = 2 ** -11

/** Rows were once numbered from here on, and hid whatever was set elsewhere after them. */
const ONCE = 2 ** 52

interface OwnRow extends SettingRow {
  /** the server's value from which this one was made */
  before?: string
}

/** A user's settings that have no way to the server, and stay on this phone as long as it has no IM module. */
export function phoneSettings(userId: string, storage: KeyValueStore = platformStore, phone = phoneId()) {
  const place = settingsPlace(phone, userId)
  const all = (): OwnRow[] => JSON.parse(String(storage.get(place) ?? '[]'))
  const keep = (rows: OwnRow[]) => storage.set(place, JSON.stringify(rows))

  return {
    all,
    forget: () => storage.remove(place),

    /**
     * The server's rows, and over them those that were set here since. `newest`: the server's last number. What was put
     * into a list or a note here, or taken out of it, also holds for what another phone has made of it since.
     */
    over(known: SettingRow[], newest: number): SettingRow[] {
      const there = new Map(known.map((row) => [idOf(row), row]))
      const own = all().map((row) => {
        const { value, v } = there.get(idOf(row)) ?? { value: '', v: 0 }
        const isBehind = v > row.v && row.before !== undefined
        const merged = isBehind ? mergedSetting(row.scope, value, row.before!, row.value) : undefined
        if (merged !== undefined) return { ...row, value: merged, before: value, v: newest + STEP }
        return row.v < ONCE ? row : { ...row, v: newest + STEP }
      })
      keep(own)
      return [...known, ...own.filter((row) => row.v > (there.get(idOf(row))?.v ?? 0))]
    },

    set(scope: string, key: string, value: string, newest: number, known?: string): SettingRow {
      const rows = all()
      const last = rows.reduce((v, row) => Math.max(v, row.v), newest)
      const earlier = rows.find((row) => idOf(row) === settingId(scope, key))
      const before = earlier?.value === known ? earlier?.before : known
      const row = { scope, key, value, v: last + STEP, before }
      keep([...rows.filter((one) => one !== earlier), row])
      return row
    },
  }
}

const idOf = ({ scope, key }: SettingRow) => settingId(scope, key)
