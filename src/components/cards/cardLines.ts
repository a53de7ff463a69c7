import { Config } from '@/base/config'
import { session } from '@/base/session'
import type { PickedMedia } from '@/host'
import { sizeOf } from '../posts/media'
import type { PostMedia } from '../posts/uploadMedia'

/** Between the lines of a card's long texts: two characters, since a line may have line breaks of its own. */
const SEPARATOR = '\\n'

/** What was picked for a card and isn't on the server yet, by its path, which stands in the card meanwhile. */
const picked = new Map<string, PickedMedia>()
session.attach({ end: () => picked.clear() })

const pictures = /^(jpe?g|png|gif|webp|heic|heif|avif|bmp|svg)$/i
const films = /^(mp4|mov|m4v|3gp|avi|webm|mkv)$/i

/** The picture or film that a line names: one that was picked, or one of our uploads. Every other line is text. */
export function mediaAt(line: string): PostMedia | undefined {
  // Some phones name the scheme twice.
  const address = line.trim().replace(/^n?file:(?=n?file:\/{3})/, '')
  if (picked.has(address)) return picked.get(address)
  if (!address.startsWith(Config.FILES) && !address.startsWith('/files/')) return
  const [, ending = ''] = /^[^\s?]+\.(\w+)(?:\?\S*)?$/.exec(address) ?? []
  if (pictures.test(ending)) return { url: address, type: 'image' }
  if (films.test(ending)) return { url: address, type: 'video' }
}

/** Stands for a picture or film in a card until it is uploaded. */
export function lineOf(media: PostMedia): string {
  if (!('path' in media)) return media.url
  picked.set(media.path, media)
  return media.path
}

/** The picked files that a card, as JSON, still names. */
export const pickedIn = (card: string) =>
  [...picked].flatMap(([path, media]) => (card.includes(JSON.stringify(path).slice(1, -1)) ? [media] : []))

/** A paragraph, or a picture or film in its place. */
export type CardLine = { text: string; media?: undefined } | { text?: undefined; media: PostMedia }

export const linesOf = (field: string): CardLine[] =>
  field
    .split(SEPARATOR)
    .map((line): CardLine => {
      const media = mediaAt(line)
      return media ? { media } : { text: line }
    })
    .filter(({ text, media }) => media || text.trim())

/** Who types the separator means it as text: an invisible mark between its characters keeps it one. */
export const fieldOf = (lines: CardLine[]) =>
  lines
    .filter(({ text, media }) => media || text.trim())
    .map(({ text, media }) => (media ? lineOf(media) : text.replaceAll(SEPARATOR, '\\\u2060n')))
    .join(SEPARATOR)

/** What a field begins with, for where there is one line of room. */
export const firstText = (field: string) =>
  linesOf(field)
    .find(({ text }) => text)
    ?.text?.trim() ?? ''

const SUMMARY = 10

export function summaryOf(field: string) {
  const text = firstText(field)
  const characters = [...text]
  return characters.length > SUMMARY ? `${characters.slice(0, SUMMARY).join('')}...` : text
}

/** Width by height, where that is known before it has loaded. */
export function shapeOf(media: PostMedia) {
  const { width, height } = 'path' in media ? media : sizeOf(media.url)
  return width && height ? width / height : undefined
}
