import { longToString, type Message } from '@/cvk'
import { _post } from './core'

/** A message as the app server keeps it. */
export interface FavouriteRecord {
  messageUid: string
  /** the code of its kind */
  type: number
  convType: number
  convTarget: string
  convLine: number
  origin: string
  sender: string
  title: string
  url: string
  thumbUrl: string
  data: string
}

export const favourites = {
  /** `known`: what the message itself doesn't tell of what is kept. */
  async favMessage(message: Message, known: Partial<FavouriteRecord> = {}): Promise<{ id: number }> {
    // Few people keep messages, so the phone learns how when it is first asked to.
    const { FavItem } = await import('@/cvk/client/FavItem')
    const item = FavItem.fromMessage(message)
    const { conversation, favType: type, origin = '', sender, title = '', url = '', thumbUrl = '' } = item
    const record: FavouriteRecord = {
      messageUid: longToString(message.messageUid),
      type,
      convType: conversation.type,
      convTarget: conversation.target,
      convLine: conversation.line,
      origin,
      sender,
      title,
      url,
      thumbUrl,
      data: item.data ?? '',
    }
    return _post('/fav/add', { ...record, ...known })
  },

  /** From one on, by its id. */
  getFavList: (startId: number, count = 20) => _post<unknown>('/fav/list', { id: startId, count }),

  delFav: (favItemId: number) => _post(`/fav/del/${favItemId}`),
}
