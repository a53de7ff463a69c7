/** What stands for somebody without a picture: the first character of the name on the name's own colour. */

const colours = ['#386BF6', '#F6A638', '#38B2F6', '#F64D38', '#9E38F6', '#3AF638', '#F638B2', '#B2F638']

/** Always the same for a name; other clients reckon the same way. */
export function colourOf(name: string) {
  let hash = 0
  for (let i = 0; i < name.length; i++) hash = name.charCodeAt(i) + ((hash << 5) - hash)
  return colours[Math.abs(hash) % colours.length]!
}

/** Most names begin with it, and the segmenter takes a while to load. */
const plain = /^[\p{Script=Han}\w](?!\p{M})/u

/** As a reader counts: an emoji or a letter with its accent is one. */
export function firstCharacter(name: string) {
  const text = name.trimStart()
  return plain.exec(text)?.[0] ?? new Intl.Segmenter().segment(text).containing(0)?.segment ?? ''
}
