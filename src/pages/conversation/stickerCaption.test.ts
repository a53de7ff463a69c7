import { expect, test } from 'vitest'
import { stickerCaption } from './stickerCaption'

test.each([
  ['/sticker/p/%E6%B0%94%E6%AD%BB%E6%88%91%E4%BA%86.gif', '气死我了'],
  ['/files/0f8c7e6b5a4d3c2b1a09.png', '表情'],
  ['/sticker/%E6%B0.gif', '表情'],
  ['', '表情'],
])('a sticker at "%s" says %s', (address, words) => {
  expect(stickerCaption(address)).toBe(words)
})
