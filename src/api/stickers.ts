import { AppError } from '@/base/errors'
import { send } from './core'

/** The list may lie at several places of an answer; the first that holds one counts. */
function addressesIn(body: any): string[] {
  const inEnvelope = body.code === 200 && body.data?.result
  const places = [inEnvelope, body, body.result, body.data, body.list, ...Object.values(body)]
  return places.find(Array.isArray) ?? []
}

export const stickerSearch = {
  /** The addresses of stickers that a keyword finds. */
  async findStickers(keyword: string, pageNo: number, pageSize: number): Promise<string[]> {
    const { status, data } = await send({ path: '/img', query: { pageNo, pageSize, keyword } })
    if (status !== 200 || typeof data !== 'object') throw new AppError(status, '搜索失败: 无效响应')
    return addressesIn(data)
  },
}
