import type { Face } from './faces'
import type { Person } from './people'

const names = `方晴 老魏 江小满 许知远 沈默 唐果 赵婶 石头 阿北 柳叶儿 豆豆妈 严安 毛毛 鲁师傅 孟柯 白露 早点王 金山
  宋凛 小梁 葛大爷 秦简 丁一 何夕`
const backs = ['#cfe0ff', '#ffe3c2', '#d5f0e3', '#fbd5de', '#dcd6fb', '#f7e9b4', '#cdeaf2', '#e3f2c9']
const skins = ['#f6cfb0', '#eab68f', '#f3c4a0']
const GREY = '#8a8a92'
const hairs = ['#2b2727', '#3a2c28', '#6b4431', GREY, '#1f1d1d']
const tops = ['#f2788f', '#3f7d6e', '#4a63b8', '#f5c451', '#e07a4d', '#7a68c9', '#c8553d']
const cuts: Face['cut'][] = ['long', 'short', 'bob', 'side', 'bun', 'curly']

/** Those whose names tell that they are older than the rest, with the cut of their grey hair. */
const elders: Record<string, Face['cut']> = { 葛大爷: 'short', 老魏: 'side', 赵婶: 'bob' }

/** People in town whom nobody knows yet. They have no phones. */
export const neighbours: Person[] = names.split(/\s+/).map((displayName, i) => ({
  id: `n${i + 1}`,
  displayName,
  face: {
    back: backs[(i * 3) % backs.length]!,
    skin: skins[i % skins.length]!,
    hair: elders[displayName] ? GREY : hairs[(i * 2) % hairs.length]!,
    top: tops[(i * 5) % tops.length]!,
    cut: elders[displayName] ?? cuts[i % cuts.length]!,
    glasses: i % 5 === 2,
  },
}))

export const agesOfNeighbours = neighbours.map(
  ({ id, displayName }, i) => [id, elders[displayName] ? 61 + (i % 9) : 19 + ((i * 7) % 34)] as const,
)
