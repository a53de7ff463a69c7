import { LinkifyIt } from 'linkify-it'

interface Piece {
  text: string
  url?: string
}

const finder = new LinkifyIt({ fuzzyLink: true, fuzzyEmail: false })
// Others could start programs or reach the phone's files.
for (const schema of ['ftp:', 'mailto:', '//']) finder.add(schema, null)

/** Chinese is written without blanks around an address, so its characters end one as blanks do. */
const CHINESE = /[\u2e80-\u9fff\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]/g

/** Cuts a text where its web addresses begin and end. */
export function piecesOf(text: string): Piece[] {
  // Every address has one of them, and most texts have none.
  if (!/[.:]/.test(text)) return [{ text }]
  const pieces: Piece[] = []
  let end = 0
  for (const link of finder.match(text.replace(CHINESE, ' ')) ?? []) {
    if (link.index > end) pieces.push({ text: text.slice(end, link.index) })
    pieces.push({ text: link.text, url: link.url })
    end = link.lastIndex
  }
  if (end < text.length) pieces.push({ text: text.slice(end) })
  return pieces
}
