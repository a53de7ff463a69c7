/** What is drawn on the letter before it, or not at all. */
const MARK = String.raw`[\p{M}\p{Emoji_Modifier}\p{Default_Ignorable_Code_Point}ำຳ]`
/** So many in a row a text must have of the letters that may be such, or needn't be looked through. */
const MANY = /[\xad\u0300-\u2e7f\u302a-\u302f\u3099\u309a\u3164\ud800-\udfff\ufe00-\uffff]{21}/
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
