/** Above and below the words of a row. */
const AIR = 24

const letters = parseFloat(getComputedStyle(document.documentElement).fontSize) / 16

/** What a row takes whose height was chosen for letters of the usual size. */
export const rowSize = (height: number) => height && AIR + (height - AIR) * letters
