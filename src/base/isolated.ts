/** What can turn the text around it: scripts that run from right to left, and the marks that steer the direction. */
const TURNS =
  /[\p{Bidi_Control}\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u

/** A name as part of another text, whose order it leaves alone. Most names stay as they are. */
export const isolated = (name: string) =>
  TURNS.test(name) ? `\u2068${name.replace(/[\u2066-\u2069]/g, '')}\u2069` : name
