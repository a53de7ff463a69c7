/** What a bar is about, drawn in white on its colour. */
const signs = {
  mountain: '<path d="M36 172 92 84l32 44 22-28 58 72z"/><circle cx="168" cy="66" r="14"/>',
  camera:
    '<path fill-rule="evenodd" d="M52 86h32l12-18h48l12 18h32q12 0 12 12v66q0 12-12 12H52q-12 0-12-12V98q0-12 12-12zm68 14a31 31 0 1 0 0 62 31 31 0 0 0 0-62z"/><circle cx="120" cy="131" r="18"/>',
  bowl: '<path d="M44 118h152c0 36-22 56-46 62v10H90v-10c-24-6-46-26-46-62z"/><path d="M92 102c-10-14 10-22 0-38M120 102c-10-14 10-22 0-38M148 102c-10-14 10-22 0-38" fill="none" stroke="#fff" stroke-width="9" stroke-linecap="round"/>',
  pencil:
    '<path d="m58 182 8-38 86-86 30 30-86 86z"/><path d="M104 186h82" stroke="#fff" stroke-width="10" stroke-linecap="round"/>',
  plant:
    '<path d="M76 138h88l-10 52H86z"/><path d="M116 130V92c-32 4-48-12-50-40 30-2 48 12 52 34 4-26 22-42 54-40 0 32-18 50-48 48v36z"/>',
  book: '<path d="M116 78v108c-18-14-42-18-72-16V66c30-2 56 0 72 12zm8 0c16-12 42-14 72-12v104c-30-2-54 2-72 16z"/>',
  chip: '<path fill-rule="evenodd" d="M70 70h100v100H70zm26 26v48h48V96z"/><path d="M92 70V48M120 70V48M148 70V48M92 192v-22M120 192v-22M148 192v-22M70 92H48M70 120H48M70 148H48M192 92h-22M192 120h-22M192 148h-22" stroke="#fff" stroke-width="9" stroke-linecap="round"/>',
  print:
    '<path fill-rule="evenodd" d="M48 48h144v144H48zm72 24c-26 10-40 28-40 52s18 40 40 44c22-4 40-20 40-44s-14-42-40-52z"/><path d="M120 92v60" stroke="#fff" stroke-width="9" stroke-linecap="round"/>',
}

/**
 * Taken from the keys of the drawings, so adding a drawing is enough to allow its name, and a
 * misspelt name fails to compile wherever a Sign is expected.
 */
export type Sign = keyof typeof signs

/** For a drawing of 240 by 240 that is filled white. */
export const signShape = (sign: Sign) => signs[sign]

/**
 * Wraps a drawing as a complete image on a full square of the given colour, whereas signShape
 * returns bare shapes for use inside another image. The group sets just the fill, so lines within
 * a drawing have to bring their own white stroke. Holes cut with the evenodd rule, as in the
 * camera, let this colour show through. The colour goes into the markup as it stands.
 */
export const drawSign = (sign: Sign, colour: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="240" viewBox="0 0 240 240">
<rect width="240" height="240" fill="${colour}"/><g fill="#fff">${signs[sign]}</g></svg>`
