/** Small drawn portraits, so that people are told apart at a glance. */
export interface Face {
  /**
   * Fills the whole square behind the portrait.
   */
  back: string
  skin: string
  /**
   * Paints both layers of the hair, so they match in colour.
   */
  hair: string
  /**
   * Clothing over the shoulders; the neck is painted on top of it.
   */
  top: string
  /**
   * Limited to the keys of cuts, so a new haircut added there can be used here without touching
   * this type.
   */
  cut: keyof typeof cuts
  glasses?: boolean
}

/** Hair behind the head, and hair over the forehead. */
const cuts = {
  short: ['', 'M72 108c-6-48 20-70 50-70s56 22 48 70c-4-14-8-24-14-32-22 8-52 8-70 0-6 8-12 18-14 32z'],
  side: ['', 'M71 112c-8-52 20-76 52-74 30 0 54 24 46 74-3-16-8-28-16-36-20 4-44-2-54-14-6 18-22 26-28 50z'],
  bob: [
    'M60 104c0-44 26-68 60-68s60 24 60 68v42c0 14-12 20-24 20H84c-12 0-24-6-24-20z',
    'M73 112c0-36 18-58 47-58s47 22 47 58c-6-18-16-28-24-32-20 10-46 10-58 2-6 8-10 18-12 30z',
  ],
  long: [
    'M56 110c0-50 28-76 64-76s64 26 64 76c0 40 6 66 12 92H44c6-26 12-52 12-92z',
    'M73 114c-2-38 18-60 47-60s49 22 47 60c-4-20-18-36-40-42-8 18-38 22-54 42z',
  ],
  bun: [
    'M120 14a24 24 0 1 1 0 48 24 24 0 0 1 0-48z',
    'M72 110c-6-46 18-68 48-68s54 22 48 68c-4-22-20-38-48-38s-44 16-48 38z',
  ],
  curly: [
    'M62 112a22 22 0 0 1 2-40 26 26 0 0 1 30-32 30 30 0 0 1 52 0 26 26 0 0 1 30 32 22 22 0 0 1 2 40z',
    'M160 82a44 44 0 0 0-80 0zM73 110c-4-16 2-26 12-28 4-12 18-14 24-6 8-10 22-8 26 2 14-4 26 4 24 14 8 4 10 12 8 18-2-30-18-50-47-50s-47 20-47 50z',
  ],
} as const

/**
 * Joins fixed shapes into one SVG text; only the four colours, the haircut and the glasses differ
 * between people. The colours are put into the markup as they are given, so they must be valid SVG
 * colours.
 */
export function drawFace({ back, skin, hair, top, cut, glasses }: Face) {
  // A cut is a pair in fixed order: first the path behind the head, then the one over the
  // forehead. Swapping them would hide the fringe behind the face and lay the back hair across it.
  const [behind, front] = cuts[cut]
  // SVG paints in document order, so the sequence of these elements is what gives depth. The hair
  // at the back comes before the clothes, neck and face, and the fringe after them. The faint
  // black shape shades the neck from y 156 down, and the face, which ends at y 162, covers its
  // upper part. The glasses come last, with their rings centred on the eyes at 102,114 and
  // 138,114; whoever moves the eyes must move the rings too.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="240" viewBox="0 0 240 240">
<rect width="240" height="240" fill="${back}"/>
<path fill="${hair}" d="${behind}"/>
<path fill="${top}" d="M28 240c2-44 36-66 92-66s90 22 92 66z"/>
<path fill="${skin}" d="M100 142h40v32c0 12-8 20-20 20s-20-8-20-20z"/>
<path fill="#000" opacity=".08" d="M100 156c12 8 28 8 40 0v8c-12 8-28 8-40 0z"/>
<ellipse cx="120" cy="110" rx="46" ry="52" fill="${skin}"/>
<path fill="${hair}" d="${front}"/>
<g fill="#2b2f36"><circle cx="102" cy="114" r="4.5"/><circle cx="138" cy="114" r="4.5"/></g>
<g fill="#f0806a" opacity=".35"><circle cx="92" cy="130" r="8"/><circle cx="148" cy="130" r="8"/></g>
<path d="M108 136c6 8 18 8 24 0" fill="none" stroke="#2b2f36" stroke-width="4" stroke-linecap="round"/>
${glasses ? '<g fill="none" stroke="#2b2f36" stroke-width="3.5"><circle cx="102" cy="114" r="14"/><circle cx="138" cy="114" r="14"/><path d="M116 112h8"/></g>' : ''}
</svg>`
}
