/** Drawn in colour by itself, by a mark that asks for it, or by a colour of skin; "♥" alone is a letter. */
const COLOURED = String.raw`(?:\p{EPres}\p{EMod}?|\p{ExtPict}(?:\ufe0f|\p{EMod}))`
/** What one emoji is put together from. */
const JOINED = String.raw`(?:\u200d\p{ExtPict}[\ufe0f\p{EMod}]?)*`
const FEW = new RegExp(`^(?:\\p{RI}{2}|${COLOURED}${JOINED}){1,3}$`, 'u')

/** Most texts have one, and the pattern above takes its time to build. */
const LETTER = /[\w\u3400-\ud7ff]/

/** One to three emoji and nothing else. */
export const isFewEmoji = (text: string) => !LETTER.test(text) && FEW.test(text)
