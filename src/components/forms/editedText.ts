import type { JSONContent } from '@tiptap/core'
import { cutAtPictures, isPicture, pictureMark } from '../groups/groupText'

/** The editor's document of a text: a paragraph for each line. `isShown` says which marks are pictures. */
export const documentOf = (text: string, isShown = isPicture): JSONContent => ({
  type: 'doc',
  content: text.split('\n').map((line) => ({
    type: 'paragraph',
    content: cutAtPictures(line)
      .filter((piece) => piece.text)
      .map((piece) =>
        piece.picture && isShown(piece.picture)
          ? { type: 'picture', attrs: { src: piece.picture } }
          : { type: 'text', text: piece.text },
      ),
  })),
})

/** The text of a document, or of a part of one: the same to the letter as the one that it was made of. */
export const textOf = ({ content = [] }: JSONContent): string =>
  content
    .map((node) => {
      if (node.type === 'text') return node.text
      return node.type === 'picture' ? pictureMark(node.attrs!.src) : textOf(node)
    })
    .join(content[0]?.type === 'paragraph' ? '\n' : '')
