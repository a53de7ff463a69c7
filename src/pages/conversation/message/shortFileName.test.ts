import { expect, it } from 'vitest'
import { shortFileName } from './shortFileName'

it.each([
  ['香八拉路线和时间.pdf', '香八拉路线和时间.pdf'],
  ['a'.repeat(32) + '.pdf', 'a'.repeat(32) + '.pdf'],
  ['a'.repeat(33) + '.pdf', `${'a'.repeat(23)}…${'a'.repeat(8)}.pdf`],
  ['很长的名字'.repeat(8) + '.tar.gz', '很长的名字很长的名字很…名字.tar.gz'],
  ['😀'.repeat(40) + '.png', `${'😀'.repeat(11)}…${'😀'.repeat(4)}.png`],
])('%s', (name, short) => expect(shortFileName(name)).toBe(short))
