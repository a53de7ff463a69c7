/** What is drawn on the letter before it, or not at all. */
const MARK = String.raw`[\p{M}\p{Emoji_Modifier}\p{Default_Ignorable_Code_Point}ำຳ]`
/** So many others than Latin letters, signs and characters a text must have in a row, or needn't be looked through. */
const MANY = /[^ -\xac\u3400-\ud7ff]{21}/
/** It takes a browser some milliseconds to make it. */
let tooMany: RegExp | undefined

/** What somebody else has written, without what no letter needs: under thousands of marks a single one takes seconds. */
export function legible(text: string) {
  if (!MANY.test(text)) return text
  tooMany ??= new RegExp(`(${MARK}{20})${MARK}+`, 'gu')
  return text.replace(tooMany, '$1')
}

/** The same for all texts in JSON: `JSON.parse(text, legibly)`. */
export const legibly = (_key: string, value: unknown) => (typeof value === 'string' ? legible(value) : value)
