import { randomInt } from 'node:crypto'

const moods = [
  '爱笑的',
  '早起的',
  '安静的',
  '远行的',
  '发光的',
  '慢悠悠的',
  '追风的',
  '好奇的',
  '晒太阳的',
  '会唱歌的',
]
const beings = [
  '小鹿',
  '云朵',
  '海豚',
  '松果',
  '橘猫',
  '山雀',
  '星星',
  '蒲公英',
  '企鹅',
  '柠檬',
  '月亮',
  '刺猬',
]

/** A name for somebody who hasn't chosen one yet. */
export function pleasantName() {
  return moods[randomInt(moods.length)]! + beings[randomInt(beings.length)]!
}
