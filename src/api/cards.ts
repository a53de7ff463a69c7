import { _get, _post, type Page } from './core'
import { once } from './once'
import type { Author } from './users'
import { unlessGone } from './unlessGone'

/** A group that a card names: one of this app, or one elsewhere with the code that leads there. */
export type CardGroup =
  | { groupType: 1; gid: string; name: string; avatar: string }
  | { groupType: 2; gid: string; name: string; avatar: string; qrcode: string; intro: string }

/** How somebody shows themselves. The three long texts are made of lines, see `cardLines`. */
export interface BusinessCard {
  id: string
  userId: string
  avatar: string
  name: string
  /** province and city, with a blank between them */
  city: string
  company: string
  roleId: number | null
  roleName: string
  /** one sentence */
  introduction: string
  description: string
  /** what the person offers */
  advantage: string
  /** what they look for */
  defect: string
  income: string
  /** up to nine pictures, or one film */
  url: string[]
  /** only its owner gets it */
  phone: string
  /** for people in a group where the card is shown */
  wechatId: string
  /** addresses on other platforms, by the platform's key */
  platformIndex: Record<string, string>
  groups: CardGroup[]
}

/** As the server takes it. */
export interface SentCard extends Omit<
  BusinessCard,
  'id' | 'userId' | 'avatar' | 'roleId' | 'roleName' | 'groups'
> {
  id?: string
  roleId?: number
  groups: object[]
}

export interface CardRole {
  id: number
  roleName: string
}

/** A group of this app that a card names, as one who might join it sees it. */
export interface InnerGroup {
  id: string
  gid: string
  name: string
  avatar: string
  /** 0: the user isn't in it */
  joined: number
  creator: string
  price: number
  audit: number
  categoryName: string
}

export interface OuterGroup {
  id: string
  groupName: string
  avatar: string
  description: string
  qrcode: string
}

export interface CardReply {
  id: number
  content: string
  createTime: string
  user: Author
  toUser: Author
}

/** What somebody has left on a card. */
export interface CardComment {
  id: number
  content: string
  createTime: string
  user: Author
  /** the first answers, as they came */
  replies: CardReply[]
  replyCount: number
}

/** What a member tells one group of themselves. */
export interface GroupCard {
  /** without one it is new */
  id?: string
  gid: string
  userId: string
  name: string
  company: string
  job: string
  /** what they offer */
  advantage: string
  /** what they look for */
  defect: string
  hurryLevel: unknown
  global: unknown
}

interface Paging {
  pageNo?: number
  pageSize?: number
}

/** Business cards, where they are shown, and what people leave on them. */
export const cardsApi = {
  getMyCard: () => _get<BusinessCard[]>('/user/card'),
  getCardDetail: (id: string) => _get<BusinessCard>('/user/card/detail', { id }),
  getAllRoles: () => _get<CardRole[]>('/user/card/roles'),

  saveCard: once((card: SentCard) => _post('/user/card/save', card)),
  modifyCard: (card: SentCard) => _post('/user/card/update', card),
  deleteMyCard: (id: string) => unlessGone(_post('/user/card/remove', { id }, 'form')),
  /** Makes a card and shows it in a group. */
  publishCardIntoGroup: once((made: { gid: string; userCard: SentCard }) =>
    _post('/user/card/saveAndPublish', made),
  ),

  setCardIntoGroup: (cardId: string, gid: string) => _post('/group/user/card/set', { cardId, gid }, 'form'),
  cardIntoGroup: ({ cardId, gid }: { cardId: string; gid: string }) => cardsApi.setCardIntoGroup(cardId, gid),
  cancelCardIntoGroup: (gid: string) => _post('/group/user/card/disable', { gid }, 'form'),
  /** The user's own comes first. */
  getUserCard: (query: Paging & { gid: string; keyword?: string }) =>
    _get<Page<BusinessCard>>('/group/user/card/page', { pageNo: 1, pageSize: 20, ...query }),

  saveGroupCard: once((card: GroupCard) => _post('/group/card/save', card)),
  getGroupCards: (query: Paging & { gid: string }) => _get<Page<GroupCard>>('/group/card/page', query),

  getCardGroupsInner: (cardId: string) => _get<InnerGroup[]>('/card/display/group/inner', { cardId }),
  getCardGroupsOuter: (cardId: string) => _get<OuterGroup[]>('/card/display/group/outer', { cardId }),

  publishCardComment: once((made: { userId: string; cardId: string; content: string }) =>
    _post<CardComment>('/user/card/comment/publish', made),
  ),
  getCardCommentPage: (query: Paging & { cardId: string }) =>
    _get<Page<CardComment>>('/user/card/comment/page', query),
  getCardCommentReply: (query: Paging & { commentId: number }) =>
    _get<Page<CardReply>>('/user/card/comment/page', query),
  publishCardCommentReply: once(
    (made: { userId: string; toUserId: string; commentId: number; content: string }) =>
      _post<CardReply>('/user/card/comment/reply/publish', made),
  ),
  /** A message with its answers, or one answer. */
  deleteCardComment: (id: number) => unlessGone(_post('/user/card/comment/remove', { id }, 'form')),
}
