const palette: Record<string, string[]> = {
  primary: ['#386BF6', '#F56C6C', '#67C23A', '#E6A23C', '#909399'],
  extended: ['#9B59B6', '#3498DB', '#1ABC9C', '#FF6B6B', '#4ECDC4'],
  soft: ['#45B7D1', '#96CEB4', '#FFEEAD', '#D4A5A5', '#C3447A'],
  vibrant: ['#7BDFF2', '#B2E061', '#F7DB4F', '#F98B88', '#4B77BE'],
  dark: ['#2ECC71', '#9B4F0F', '#8E44AD', '#F62459', '#4B77BE'],
}

const allColours = Object.values(palette).flat()

const anyOf = <T>(list: T[]): T => list[Math.floor(Math.random() * list.length)]!

/** Colours for what should look different each time. */
export const ColorHelper = {
  /** Of a kind, or of "all"; a kind that there isn't counts as "primary". */
  getRandomColor: (type = 'primary') =>
    anyOf(type === 'all' ? allColours : (palette[type] ?? palette.primary!)),

  /** Each kind has the same chance. */
  getSmartColor: () => anyOf(anyOf(Object.values(palette))),

  getMultiColors: (count = 1) =>
    Array.from({ length: Math.max(count, 0) }, () => ColorHelper.getSmartColor()),

  getGradientColor: (first?: string, second?: string, direction = 'to right') =>
    `linear-gradient(${direction}, ${first || ColorHelper.getRandomColor()}, ${second || ColorHelper.getRandomColor()})`,
}
