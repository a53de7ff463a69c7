import { Config } from '@/base/config'
import { legible } from '@/base/legible'
import { countScans, isPhoto, MOST_SCANS, pictureSize, withoutBlanks } from '@/base/pictureSize'
import { fromBase64, toBase64 } from '../base64'
import { type LongValue, longToString, toLong } from '../long'

/** How a value is written into a payload and read again. Absent values are never written. */
export interface Kind<T> {
  initial: T
  write(value: T): unknown
  read(raw: any): T
  /** Its digits stand bare in JSON, more of them than an ordinary number holds. */
  long?: true
}

const same = (value: unknown) => value

export const text: Kind<string> = { initial: '', write: same, read: (raw) => legible(String(raw ?? '')) }
export const number: Kind<number> = { initial: 0, write: same, read: (raw) => Number(raw ?? 0) }
/** Kept in the form in which it came. */
export const scalar: Kind<string | number> = { initial: '', write: same, read: (raw) => raw ?? '' }
export const truth: Kind<boolean> = { initial: false, write: same, read: Boolean }
/** A yes or no written as 1 or 0. */
export const bit: Kind<boolean> = { initial: false, write: Number, read: (raw) => Number(raw) === 1 }
/** A number written as text; anything else reads as NaN, which equals no code. */
export const decimal: Kind<number> = {
  initial: 0,
  write: String,
  read: (raw) => (String(raw ?? '').trim() ? Number(raw) : NaN),
}
export const long: Kind<LongValue | undefined> = {
  initial: undefined,
  write: longToString,
  read: (raw) => (raw ? toLong(raw) : undefined),
  long: true,
}
const drawings = [
  Config.DEFAULT_ORGANIZATION_PORTRAIT_URL,
  Config.DEFAULT_DEPARTMENT_PORTRAIT_URL,
  Config.DEFAULT_VIDEO_POSTER,
]

/** What lies in a message itself is a small picture. */
const MOST_PIXELS = 1_000_000

/** Whether it is quickly drawn: a few bytes can unpack to more than a phone holds. */
export function isSmallPicture(base64: string) {
  try {
    const data = atob(base64)
    const [width = NaN, height = NaN] = pictureSize(data) ?? []
    return width * height <= MOST_PIXELS && countScans(data) <= MOST_SCANS
  } catch {
    return false
  }
}

/** A drawing can be so made that it takes minutes, unless it is the app's own. */
function isHarmless(url: string) {
  const bare = withoutBlanks(url)
  if (!/^data:/i.test(bare) || drawings.includes(url)) return true
  return isSmallPicture(bare.replace(/^data:image\/(png|jpe?g|gif|webp);base64,/i, ''))
}

/** A web address, which a deployment may lead elsewhere, or a picture that lies in it. */
export const address: Kind<string> = {
  ...text,
  read(raw) {
    const url = text.read(raw)
    return isHarmless(url) ? Config.urlRedirect(url) : ''
  },
}

/** The address of a picture that is drawn as it is: not of a photo that only its own message shows, in small. */
export const picture: Kind<string> = {
  ...text,
  read(raw) {
    const url = address.read(raw)
    return isPhoto(url) ? '' : url
  },
}

export function list<T = string>(): Kind<T[]> {
  return {
    get initial() {
      return []
    },
    write: same,
    read(raw) {
      if (!Array.isArray(raw ?? [])) throw new TypeError('not a list')
      return raw ?? []
    },
  }
}

export function optional<T>(kind: Kind<T>): Kind<T | undefined> {
  return {
    initial: undefined,
    write: (value) => kind.write(value as T),
    read: (raw) => (raw === undefined || raw === null ? undefined : kind.read(raw)),
  }
}

/** The value's text as base64. */
export function packed<T>(kind: Kind<T>): Kind<T> {
  return {
    initial: kind.initial,
    write: (value) => toBase64(String(kind.write(value))),
    read: (raw) => kind.read(fromBase64(raw)),
  }
}
