import { fieldOf, linesOf } from '@/components/cards/cardLines'
import type { PostMedia } from '@/components/posts/uploadMedia'

/** A paragraph that is being written, or a picture or film between them. */
export interface Block {
  id: number
  text: string
  media?: PostMedia
}

let nextId = 1
const textBlock = (text = ''): Block => ({ id: nextId++, text })

/** There is always room to write on at the end. */
export function blocksOf(field: string): Block[] {
  const blocks = linesOf(field).map(({ text = '', media }): Block => ({ ...textBlock(text), media }))
  return [...blocks, textBlock()]
}

export const fieldOfBlocks = (blocks: Block[]) =>
  fieldOf(blocks.map(({ text, media }) => (media ? { media } : { text })))

/** Puts a picture or film behind a block, or at the end, with room to write on after it. */
export function withMedia(blocks: Block[], media: PostMedia, after?: number): Block[] {
  const index = blocks.findIndex(({ id }) => id === after)
  const place = index < 0 ? blocks.length : index + 1
  return blocks.toSpliced(place, 0, { ...textBlock(), media }, textBlock())
}

/** Without a block; one to write in always stays. */
export function withoutBlock(blocks: Block[], gone: number): Block[] {
  const left = blocks.filter(({ id }) => id !== gone)
  return left.some(({ media }) => !media) ? left : [...left, textBlock()]
}
