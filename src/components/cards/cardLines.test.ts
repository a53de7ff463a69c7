import { expect, it } from 'vitest'
import type { PickedMedia } from '@/host'
import { fieldOf, firstText, lineOf, linesOf, mediaAt, summaryOf } from './cardLines'

const photo = {
  path: 'file:///picked/1/山.HEIC',
  url: 'blob:1',
  name: '山.HEIC',
  size: 1,
  type: 'image',
} as PickedMedia
lineOf(photo)

it.each([
  ['a picture', '/files/ab-800x600.jpg', 'image'],
  ['an ending in capitals', ' /files/ab.PNG ', 'image'],
  ['a film', '/files/ab.mov', 'video'],
  ['a film that was long forgotten', '/files/ab.mkv', 'video'],
  ['a film with its proportions', '/files/ab.webm?videoRatio=1.7', 'video'],
  ['a picked file', 'file:///picked/1/山.HEIC', 'image'],
  ['a picked file under a doubled scheme', 'file:file:///picked/1/山.HEIC', 'image'],
  ['a sentence about a video', '我做 video 剪辑', undefined],
  ['a sentence about a file', '请看 logo.png', undefined],
  ['a sentence that begins like an upload', '/files/ 里有 a.png', undefined],
  ['a picture of elsewhere', 'https://elsewhere.example/a.png', undefined],
  ['our files under another host', 'https://elsewhere.example/files/a.png', undefined],
  ['a script', 'javascript:alert(1)//a.png', undefined],
  ['a path that nobody picked', 'file:///etc/a.png', undefined],
  ['an upload that is neither', '/files/ab.pdf', undefined],
])('takes %s for what it is', (_, line, type) => {
  expect(mediaAt(line)?.type).toBe(type)
})

it('keeps all lines but empty ones, in their order', () => {
  const field = '第一段\\n  \\n/files/a.jpg\\n两行\n文字\\nfile:///gone.txt'
  expect(linesOf(field)).toEqual([
    { text: '第一段' },
    { media: { url: '/files/a.jpg', type: 'image' } },
    { text: '两行\n文字' },
    { text: 'file:///gone.txt' },
  ])
  expect(fieldOf(linesOf(field))).toBe(field.replace('  \\n', ''))
})

it('keeps a typed separator in its line', () => {
  expect(linesOf(fieldOf([{ text: 'C:\\new' }, { text: 'b' }]))).toHaveLength(2)
})

it('sums a field up by its first words', () => {
  expect(firstText('/files/a.jpg\\n 你好 ')).toBe('你好')
  expect(summaryOf('一二三四五六七八九十一二')).toBe('一二三四五六七八九十...')
  expect(summaryOf('一二三四五六七八九😀一二')).toBe('一二三四五六七八九😀...')
  expect(summaryOf('/files/a.jpg')).toBe('')
})
