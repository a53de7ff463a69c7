/** What stands for somebody without a picture: the first character of the name on the name's own colour. */

/** The colours by which names are told apart, each with the pale and the deep tone that it is drawn in. */
const tones: Record<string, { paper: string; ink: string }> = {
  '#386BF6': { paper: '#c7dbff', ink: '#3a579b' },
  '#F6A638': { paper: '#f5d5b0', ink: '#834c00' },
  '#38B2F6': { paper: '#b7e1fe', ink: '#006293' },
  '#F64D38': { paper: '#ffcdc3', ink: '#903d31' },
  '#9E38F6': { paper: '#e3d2fc', ink: '#68488f' },
  '#3AF638': { paper: '#c5e6c1', ink: '#2e6a2b' },
  '#F638B2': { paper: '#facbe3', ink: '#873c67' },
  '#B2F638': { paper: '#cfe3b9', ink: '#486610' },
}
const colours = Object.keys(tones)

export const tonesOf = (colour: string) => tones[colour] ?? { paper: colour, ink: '#fff' }

/** Always the same for a name; other clients reckon the same way. */
export function colourOf(name: string) {
  let hash = 0
  for (let i = 0; i < name.length; i++) hash = name.charCodeAt(i) + ((hash << 5) - hash)
  return colours[Math.abs(hash) % colours.length]!
}

/** Most names begin with it, and the segmenter takes a while to load. */
const plain = /^[\p{Script=Han}\w](?!\p{M})/u

/** Blanks and marks that show nothing, such as those that steer the direction of a text. */
const unseen = /^[\s\p{Default_Ignorable_Code_Point}]+/u

/** As a reader counts: an emoji or a letter with its accent is one. */
export function firstCharacter(name: string) {
  const text = name.replace(unseen, '')
  return plain.exec(text)?.[0] ?? new Intl.Segmenter().segment(text).containing(0)?.segment ?? ''
}
