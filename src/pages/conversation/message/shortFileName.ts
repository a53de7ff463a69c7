/** What two lines hold, counted in letters. */
const ROOM = 36
const ENDING = 12

/** A Chinese character takes the place of two letters. */
const widthOf = (character: string) => (character < '\u2e80' ? 1 : 2)

function beginning(characters: string[], room: number) {
  let width = 0
  const end = characters.findIndex((character) => (width += widthOf(character)) > room)
  return end < 0 ? characters : characters.slice(0, end)
}

/** The ending tells what a file is, so a long name loses its middle. */
export function shortFileName(name: string) {
  const characters = [...name]
  if (beginning(characters, ROOM) === characters) return name
  const ending = beginning(characters.toReversed(), ENDING).toReversed()
  return [...beginning(characters, ROOM - ENDING - 1), '…', ...ending].join('')
}
