import { account } from './account'
import { announcements } from './announcements'
import { _delete, _get, _post } from './core'
import { decorations } from './decorations'
import { favourites } from './favourites'
import { gifts } from './gifts'
import { giving } from './giving'
import { groups } from './groups'
import { identities } from './identities'
import { joining } from './joining'
import { placeNames } from './placeNames'
import { receipts } from './receipts'
import { signIn } from './signIn'
import { square } from './square'
import { stickerSearch } from './stickers'
import { uploads } from './uploads'
import { users } from './users'
import { version } from './version'
import { wallet } from './wallet'

/**
 * What pages of all kinds ask of the app's own server. Calls that one feature alone makes stay in its file, as `barsApi`
 * does, and load with its pages; their types stand below.
 */
export const appServerApi = {
  _get,
  _post,
  _delete,
  ...signIn,
  ...account,
  ...users,
  ...groups,
  ...announcements,
  ...square,
  ...joining,
  ...identities,
  ...placeNames,
  ...decorations,
  ...favourites,
  ...gifts,
  ...giving,
  ...receipts,
  ...stickerSearch,
  ...uploads,
  ...version,
  ...wallet,
}

export type { Envelope, Page, Toggled } from './core'
export { conferenceApi } from './conferences'
export type * from './account'
export type * from './activities'
export type * from './bars'
export type * from './cards'
export type * from './commission'
export type * from './complaints'
export type * from './conferences'
export type * from './decorations'
export type * from './favourites'
export type * from './feedback'
export type * from './gifts'
export type * from './groups'
export type * from './identities'
export type * from './joining'
export type * from './moments'
export type * from './placeNames'
export type * from './receipts'
export type * from './signIn'
export type * from './square'
export type * from './users'
export type * from './version'
export type * from './wallet'
