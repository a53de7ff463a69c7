import { AppError } from '@/base/errors'

const labels = ['上联', '下联', '横批']
const anyLabel = `(?:${labels.join('|')})\\s*[*_]*\\s*[：:]`

/** Marks of emphasis around a line, and white space. */
const bare = (line = '') => line.replace(/^[\s*_#>-]+|[\s*_]+$/g, '')

/** Upper line, lower line and horizontal scroll: by their labels, or else by their order. */
export function splitCouplets(answer: string) {
  const named = labels.map((label) => {
    const [, part] =
      new RegExp(`${label}\\s*[*_]*\\s*[：:]([\\s\\S]*?)(?=[*_\\s]*${anyLabel}|$)`).exec(answer) ?? []
    return part?.split('\n').map(bare).find(Boolean)
  })
  const inOrder = answer
    .split('\n')
    .map((line) => bare(bare(line).replace(new RegExp(`^${anyLabel}`), '')))
    .filter(Boolean)
  const [first, second, horizontal] = named.every(Boolean) ? named : inOrder
  if (!first || !second || !horizontal) throw new AppError(0, '生成失败')
  return { first, second, horizontal }
}
