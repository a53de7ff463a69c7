/** What is drawn on the letter before it, or not at all. */
const MARK = String.raw`[\p{M}\p{Emoji_Modifier}\p{Default_Ignorable_Code_Point}ำຳ]`
/** So few are drawn in no time, and most texts needn't be looked through. */
const FEW = 1000
const TOO_MANY = new RegExp(`(${MARK}{20})${MARK}+`, 'gu')

/** What somebody else has written, without what no letter needs: under thousands of marks a single one takes seconds. */
export const legible = (text: string) => (text.length > FEW ? text.replace(TOO_MANY, '$1') : text)

/** The same for all texts in JSON: `JSON.parse(text, legibly)`. */
export const legibly = (_key: string, value: unknown) => (typeof value === 'string' ? legible(value) : value)
