import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import { phoneId } from './phone'

interface PhoneDatabase extends DBSchema {
  values: { key: string; value: unknown }
  files: { key: string; value: File }
}

let opened: Promise<IDBPDatabase<PhoneDatabase>> | undefined

/** Each phone has its own. */
export function openDatabase() {
  return (opened ??= openDB<PhoneDatabase>(`phone-${phoneId()}`, 1, {
    upgrade(database) {
      database.createObjectStore('values')
      database.createObjectStore('files')
    },
  }))
}
