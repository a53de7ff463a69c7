/** What can turn the text around it: scripts that run from right to left, and the marks that steer the direction. */
const TURNS =
  /[\p{Bidi_Control}\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u

/**
 * A name as part of another text, whose order it leaves alone. Most names stay as they are. Where the text's own
 * beginning decides, browsers go by such a name too, but for the mark before it.
 */
export const isolated = (name: string) =>
  TURNS.test(name) ? `\u200e\u2068${name.replace(/[\u2066-\u2069]/g, '')}\u2069` : name
