export interface Found {
  userId: string
  name: string
  /** pixels from the middle of the disc */
  x: number
  y: number
}

const RADIUS = 130
const MOST = 40
const TRIES = 2000
/** room for a portrait with its name */
const SIZE = 28
const APART = SIZE + 6
const GOLDEN = (1 + Math.sqrt(5)) / 2

const names = ['小鹿', '阿树', '南风', '木木', '星野', '青柠', '可乐', '山川', '小满', '拾光']

/** Invents people and spreads them over the disc; fewer than forty where there is no more room. */
export function dealPeople(): Found[] {
  const people: Found[] = []
  for (let failed = 0; people.length < MOST && failed < TRIES; failed++) {
    const index = people.length
    const angle = (2 * Math.PI * index) / GOLDEN
    const radius = SIZE / 2 + (RADIUS - SIZE) * Math.sqrt(Math.random())
    const [x, y] = [radius * Math.cos(angle), radius * Math.sin(angle)]
    if (people.some((other) => Math.hypot(other.x - x, other.y - y) < APART)) continue
    const name = `${names[Math.floor(Math.random() * names.length)]}${index}`
    people.push({ userId: `user_${index}`, name, x, y })
    failed = -1
  }
  return people
}
