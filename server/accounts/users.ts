import { randomInt, randomUUID } from 'node:crypto'
import type Database from 'libsql'
import { first, run } from '../base/sql'
import type { Step } from '../base/tables'
import { pleasantName } from './pleasantName'

type Db = Database.Database

/** What only the app side knows of a user. */
interface Profile {
  cover?: string
  signature?: string
  city?: string
  school?: string
  tags?: string
  age?: number
  /** with their real name */
  verified?: boolean
}

/** One record for the app side and the IM side. */
export interface User {
  id: string
  phone: string | null
  /** the public number by which others find the user */
  veyraId: string
  displayName: string
  portrait: string
  gender: number
  email: string
  address: string
  company: string
  social: string
  extra: string
  type: number
  deleted: number
  updateDt: number
  /** the IM server's change number */
  v: number
  profile: Profile
  passwordHash: string
}

type Row = Omit<User, 'profile'> & { profile: string }

export const FILE_HELPER = 'cvk_file_transfer'
export const ASSIST_BOT = 'AssistBot'

/** They are there for everybody, and nobody's friends or guests. */
export const isHelper = (userId: string) => userId === FILE_HELPER || userId === ASSIST_BOT

export const userTables: Step[] = [
  `
    CREATE TABLE IF NOT EXISTS user (
      id TEXT PRIMARY KEY,
      phone TEXT UNIQUE,
      veyraId TEXT NOT NULL UNIQUE,
      displayName TEXT NOT NULL,
      portrait TEXT NOT NULL DEFAULT '',
      gender INTEGER NOT NULL DEFAULT 0,
      email TEXT NOT NULL DEFAULT '',
      address TEXT NOT NULL DEFAULT '',
      company TEXT NOT NULL DEFAULT '',
      social TEXT NOT NULL DEFAULT '',
      extra TEXT NOT NULL DEFAULT '',
      type INTEGER NOT NULL DEFAULT 0,
      deleted INTEGER NOT NULL DEFAULT 0,
      updateDt INTEGER NOT NULL,
      v INTEGER NOT NULL DEFAULT 0,
      profile TEXT NOT NULL DEFAULT '{}',
      passwordHash TEXT NOT NULL DEFAULT ''
    )`,
  (db) => {
    if (!getUser(db, FILE_HELPER)) {
      createUser(db, { id: FILE_HELPER, veyraId: FILE_HELPER, displayName: '文件传输助手' })
    }
  },
  'CREATE INDEX changedUser ON user (v)',
  (db) => {
    const portrait = '/static/image/assist-bot.svg'
    createUser(db, { id: ASSIST_BOT, veyraId: ASSIST_BOT, displayName: '智能机器人', portrait })
  },
]

export function getUser(db: Db, id: string) {
  return userFrom(first<Row>(db, 'SELECT * FROM user WHERE id = ?', id))
}

export function findByPhone(db: Db, phone: string) {
  return userFrom(first<Row>(db, 'SELECT * FROM user WHERE phone = ?', phone))
}

export const isNumber = (text: string) => /^1\d{10}$/.test(text)

/** A phone number as accounts have it, from how people and address books write it: "+86 138-0000-0001". */
export const bareNumber = (written: string) =>
  /^(?:(?:\+|00)?86)?(1\d{10})$/.exec(plainSigns(written))?.[1] ?? written

/** Numbers without what people put between their digits, which may be wide ones. */
export const plainSigns = (written: string) => written.normalize('NFKC').replace(/[\s\p{Pd}\p{Cf}().]/gu, '')

function userFrom(row: Row | undefined): User | undefined {
  return row && { ...row, profile: JSON.parse(row.profile) }
}

/** Gives a user who isn't described further an id, a public number and a name. */
export function createUser(db: Db, known: Partial<User> = {}): User {
  const user = {
    id: randomUUID().replaceAll('-', '').slice(0, 16),
    veyraId: freeNumber(db),
    displayName: pleasantName(),
    updateDt: Date.now(),
    ...known,
  }
  const fields = columns(user)
  const names = Object.keys(fields)
  run(db, `INSERT INTO user (${names}) VALUES (${names.map(() => '?')})`, ...Object.values(fields))
  return getUser(db, user.id)!
}

export function updateUser(db: Db, id: string, changed: Partial<Omit<User, 'id'>>) {
  const fields = columns({ updateDt: Date.now(), ...changed })
  const set = Object.keys(fields).map((name) => `${name} = ?`)
  run(db, `UPDATE user SET ${set} WHERE id = ?`, ...Object.values(fields), id)
}

function columns({ profile, ...rest }: Partial<User>) {
  return profile ? { ...rest, profile: JSON.stringify(profile) } : rest
}

function freeNumber(db: Db): string {
  for (;;) {
    const number = String(randomInt(10_000_000, 100_000_000))
    if (!first(db, 'SELECT 1 FROM user WHERE veyraId = ?', number)) return number
  }
}
