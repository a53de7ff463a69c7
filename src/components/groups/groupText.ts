import { webAddress } from '@/host'

/** A stretch of text, or a picture in its place. */
interface Piece {
  text: string
  picture?: string
}

const OPENING = '[图片:'
const PICTURE = /\[图片:(.*?)\]/g

export const pictureMark = (url: string) => `${OPENING}${url}]`

/** Cuts an announcement or a description of a group at its pictures; together the pieces are the whole text. */
export const cutAtPictures = (written: string): Piece[] =>
  written
    .split(PICTURE)
    .map((part, i) => (i % 2 ? { text: pictureMark(part), picture: part } : { text: part }))

/** What there is to show of it. */
export const piecesOfGroupText = (written: string): Piece[] =>
  cutAtPictures(written)
    .map(({ text, picture }): Piece => {
      if (picture === undefined) return { text: text.trim() }
      return { text: '[图片]', picture: isPicture(picture) ? picture : undefined }
    })
    .filter(({ text }) => text)

/** Pictures come from the web or from the app's own server. */
export const isPicture = (url: string) => /^\/(?!\/)/.test(url) || !!webAddress(url)

export const withoutPictures = (written: string) => written.replace(PICTURE, '').trim()

/** The same in one line, for where there is no room for pictures. */
export const groupTextLine = (written: string) =>
  written.replace(PICTURE, '[图片]').replace(/\s+/g, ' ').trim()

const SUMMARY = 3

/** How it begins, and how many pictures it has; empty for nothing. */
export function summaryOfGroupText(written: string) {
  const characters = [...withoutPictures(written).replace(/\s+/g, ' ')]
  const isLong = characters.length > SUMMARY
  const pictures = written.split(OPENING).length - 1
  return {
    text: characters.slice(0, SUMMARY).join('') + (isLong ? '...' : ''),
    pictures: pictures ? `[${pictures}张图片]` : '',
  }
}
