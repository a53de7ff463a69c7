import { type Sticker, stickers } from '../src/base/stickers'
import { ok } from './base/answers'
import { text } from './base/checks'
import { input } from './base/input'
import { paging } from './base/paging'
import type { Feature } from './context'

/** Finds the stickers of the app by a keyword. */
export const stickerSearch: Feature = {
  name: 'stickers',
  serve(app) {
    app.get('/img', (request) => {
      const { keyword, pageNo, pageSize } = input(request, { ...paging, keyword: text })
      const base = `${request.protocol}://${request.host}/sticker`
      const result = findStickers(keyword.trim())
        .slice((pageNo - 1) * pageSize, pageNo * pageSize)
        .map(({ set, file }) => `${base}/${set}/${encodeURIComponent(file)}`)
      return ok({ result })
    })
  },
}

/** Those with the keyword in their caption come first. */
function findStickers(keyword: string) {
  if (!keyword) return []
  const says = ({ caption }: Sticker) => caption.includes(keyword)
  const means = ({ words }: Sticker) => words.some((word) => word.includes(keyword) || keyword.includes(word))
  return [...stickers.filter(says), ...stickers.filter((sticker) => !says(sticker) && means(sticker))]
}
