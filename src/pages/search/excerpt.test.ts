import { expect, it } from 'vitest'
import { excerpt } from './excerpt'

const long = '一二三四五六七八九十'.repeat(5)

it.each([
  ['去吃烤鱼吧', '烤鱼', ['去吃', '烤鱼', '吧']],
  [`${long}烤鱼${long}${long}`, '烤鱼', ['…三四五六七八九十', '烤鱼', (long + long).slice(0, 80)]],
  ['Hello\nWorld', ' WORLD ', ['Hello ', 'World', '']],
  ['[聊天记录]群的聊天记录', '烤鱼', ['[聊天记录]群的聊天记录', '', '']],
  [`${'😀'.repeat(20)}好`, '好', [`…${'😀'.repeat(8)}`, '好', '']],
])('%s', (text, word, parts) => expect(excerpt(text, word)).toEqual(parts))
