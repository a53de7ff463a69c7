import { _post } from './core'
import { payOnce } from './payOnce'
import type { Paid } from './wallet'

export const giving = {
  /** Pays for a gift in gold and writes it into the group named, or else into the chat with its receiver. */
  sendGift: payOnce('gift', (gift: { userId: string; groupId?: string; giftId: number; num: number }) =>
    _post<Paid>('/gift/send', gift, 'form'),
  ),
}
