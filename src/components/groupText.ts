import { webAddress } from '@/host'

/** A stretch of text, or a picture in its place. */
interface Piece {
  text: string
  picture?: string
}

const PICTURE = /\[图片:(.*?)\]/g

/** Some editors keep their texts as markup. What it says stays, the tags go. */
const plain = (text: string) =>
  text
    .replace(/<br\b[^>]*>|<\/(?:p|div|li)>/gi, '\n')
    .replace(/<\/?[a-z][^>]*>/gi, '')
    .replaceAll('&nbsp;', ' ')

/** Cuts an announcement or a description of a group at its pictures. */
export function piecesOfGroupText(written: string): Piece[] {
  const parts = plain(written).split(PICTURE)
  return parts
    .map((part, i): Piece => (i % 2 ? { text: '[图片]', picture: pictureAt(part) } : { text: part.trim() }))
    .filter(({ text }) => text)
}

/** Pictures come from the web or from the app's own server. */
function pictureAt(url: string) {
  return /^\/(?!\/)/.test(url) || webAddress(url) ? url : undefined
}

/** The same in one line, for where there is no room for pictures. */
export const groupTextLine = (written: string) =>
  plain(written).replace(PICTURE, '[图片]').replace(/\s+/g, ' ').trim()
