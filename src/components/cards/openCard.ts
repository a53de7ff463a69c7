import type { BusinessCard } from '@/api'
import { openPage, pageUrl } from '@/host'

declare global {
  interface PageQueries {
    /** `card`: what is known of it, as JSON; it fills the first frame */
    '/pages/card/CardDetails': { id?: string; card?: string }
    '/pages/card/CardDetail': { id?: string; card?: string }
    /** `groupId`: where a new card is shown */
    '/pages/card/EditCard': { id?: string; card?: string; groupId?: string }
  }
  interface AppEvents {
    /** what a group shows of cards has changed: whether one was put there */
    refreshGroupCard: [isNew: boolean]
  }
}

export const openCard = (card: BusinessCard) =>
  openPage(pageUrl('/pages/card/CardDetails', { id: card.id, card: JSON.stringify(card) }))

export const editCard = (card: BusinessCard) =>
  openPage(pageUrl('/pages/card/EditCard', { id: card.id, card: JSON.stringify(card) }))

/** For a group, in which it is shown at once, or for none. */
export const newCard = (groupId?: string) => openPage(pageUrl('/pages/card/EditCard', { groupId }))

export const blankCard = (): BusinessCard => ({
  id: '',
  userId: '',
  avatar: '',
  name: '',
  city: '',
  company: '',
  roleId: null,
  roleName: '',
  introduction: '',
  description: '',
  advantage: '',
  defect: '',
  income: '',
  url: [],
  phone: '',
  wechatId: '',
  platformIndex: {},
  groups: [],
})

/** The card that an opener hands over; nothing when it can't be read. */
export function handedCard(json = ''): BusinessCard | undefined {
  try {
    const card = JSON.parse(json)
    return card && typeof card === 'object' ? { ...blankCard(), ...card } : undefined
  } catch {
    return undefined
  }
}
