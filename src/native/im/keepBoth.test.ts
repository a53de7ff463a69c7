import { expect, test } from 'vitest'
import { keepBoth } from './keepBoth'

const record = (content: string, quote = '', ...uids: string[]) =>
  JSON.stringify({
    content,
    mentions: uids.map((uid) => ({ uid })),
    quoteInfo: quote ? { messageUid: 'Q' } : null,
  }).replace('"Q"', quote)
const QUOTE = '9007199254740993'

test.each([
  ['nobody else has written', '明天', '明天', '明天见', '明天见'],
  ['another phone has emptied it', '', '明天', '明天见', record('明天见')],
  ['another text stands there', '长长的', '', '好的', record('长长的\n好的')],
  [
    'both stand there, and one goes on',
    record('长长的\n好的'),
    '好的',
    '好的，收到',
    record('长长的\n好的，收到'),
  ],
  ['so does the other one', record('长长的\n好的'), '长长的', '更长的', record('好的\n更长的')],
  ['both stand there, and one is sent', record('长长的\n好的'), '好的', '', record('长长的')],
  ['another text stands there, and this one is sent', '长长的', '好的', '', '长长的'],
  [
    'both change a line of several',
    '第一段\n\n第二段，带伞',
    '第一段\n\n第二段\n\n第三段',
    '第一段\n\n第二段，八点\n\n第三段',
    record('第二段，带伞\n第一段\n\n第二段，八点\n\n第三段'),
  ],
  ['both change it alike', '一\n二，好', '一\n二', '一\n二，好\n三', record('一\n二，好\n三')],
  ['the other one says a line again', '好\n\n好\n走', '好', '好的', record('好\n走\n好的')],
  ['the other one writes paragraphs', '三\n\n四\n\n一', '一\n二', '一二', record('三\n\n四\n一二')],
  ['both phones leave the same words', record('长长的\n好的'), '', '好的', record('长长的\n好的')],
  [
    'a quote goes with its words',
    record('长的\n好', QUOTE, 'gu'),
    record('好', QUOTE),
    '',
    record('长的', '', 'gu'),
  ],
  [
    'and stays with its words',
    record('长的', QUOTE, 'gu'),
    '',
    record('好', '', 'an'),
    record('长的\n好', QUOTE, 'gu', 'an'),
  ],
])('%s', (_, stored, known, written, kept) => {
  expect(keepBoth(stored, known, written)).toBe(kept)
})
