import { expect, it } from 'vitest'
import { blocksOf, fieldOfBlocks, withMedia, withoutBlock } from './blocks'

const photo = { url: '/files/a.jpg', type: 'image' as const }
const look = (blocks: ReturnType<typeof blocksOf>) => blocks.map(({ text, media }) => media?.url ?? text)

it('opens a field with room to write on, and gives it back unchanged', () => {
  expect(look(blocksOf(''))).toEqual([''])
  const field = '一\\n/files/a.jpg\\n 二 '
  expect(look(blocksOf(field))).toEqual(['一', '/files/a.jpg', ' 二 ', ''])
  expect(fieldOfBlocks(blocksOf(field))).toBe(field)
  expect(fieldOfBlocks(blocksOf('一\\n\\n二'))).toBe('一\\n二')
})

it('puts a picture behind the paragraph that is being written, or at the end', () => {
  const blocks = blocksOf('一\\n二')
  expect(look(withMedia(blocks, photo, blocks[0]!.id))).toEqual(['一', '/files/a.jpg', '', '二', ''])
  expect(look(withMedia(blocks, photo))).toEqual(['一', '二', '', '/files/a.jpg', ''])
})

it('always leaves a paragraph to write in', () => {
  const [only] = blocksOf('')
  expect(look(withoutBlock([only!], only!.id))).toEqual([''])
})
