import { LinkifyIt } from 'linkify-it'

interface Piece {
  text: string
  url?: string
  /** It goes on in the middle of a word, where a line may end. */
  isInWord?: boolean
}

const finder = new LinkifyIt({ fuzzyLink: true, fuzzyEmail: false })
// Others could start programs or reach the phone's files.
for (const schema of ['ftp:', 'mailto:', '//']) finder.add(schema, null)

/** Chinese is written without blanks around an address, so its characters end one as blanks do … */
const CHINESE = /[\u2e80-\u9fff\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]/g
/** … but right behind a "/" or "=" begins a name, which goes on to the next blank or Chinese punctuation. */
const NAMED =
  /(?<![!-~])(?=[!-~]*?(?:https?:\/\/[!-~]|[a-z\d]\.[a-z]{2,9}\/))([!-~]*[/=])(\p{Script=Han}[^\s\u3000-\u303f\ufe30-\ufe4f\uff00-\uffef“”‘’—…]*)/giu
const withoutName = (_: string, start: string, name: string) => start + name.replace(CHINESE, 'x')

/** Endings of files that are also those of countries. */
const FILE = /^(?!www\.)[^/]+\.(md|ml|mm|pl|pm|ps|py|rs|sh|so)$/i

/** A letter that joins its neighbours, with its marks. */
const JOINED =
  /(?![\p{M}\p{Cf}])[\p{scx=Arab}\p{scx=Syrc}\p{scx=Nkoo}\p{scx=Mong}\p{scx=Adlm}][\p{M}\p{Cf}]*/u
/** For the end of each line browsers shape all of a joined word anew: one of 20,000 letters takes them seconds. */
const LONG = 200
const LONG_WORD = new RegExp(`((?:${JOINED.source}){${LONG}})`, 'u')
const inLines = (piece: Piece): Piece[] =>
  piece.text.length < LONG
    ? [piece]
    : piece.text
        .split(LONG_WORD)
        .filter(Boolean)
        .map((text, i) => ({ ...piece, text, isInWord: i > 0 }))

/** Cuts a text where its web addresses begin and end, and in joined words that no line can hold. */
export const piecesOf = (text: string) => cutAtAddresses(text).flatMap(inLines)

function cutAtAddresses(text: string): Piece[] {
  // Every address has one of them, and most texts have none.
  if (!/[.:]/.test(text)) return [{ text }]
  const readable = text.replace(NAMED, withoutName).replace(CHINESE, ' ')
  const pieces: Piece[] = []
  let end = 0
  for (const { schema, index, lastIndex } of finder.match(readable) ?? []) {
    const address = text.slice(index, lastIndex)
    if (!schema && FILE.test(address)) continue
    if (index > end) pieces.push({ text: text.slice(end, index) })
    pieces.push({ text: address, url: schema ? address : `http://${address}` })
    end = lastIndex
  }
  if (end < text.length) pieces.push({ text: text.slice(end) })
  return pieces
}
