import { AppError } from '@/base/errors'
import { _get, _post, type Page, type Toggled } from './core'
import { once } from './once'
import type { Author } from './users'
import { unlessGone } from './unlessGone'
import { change } from './upToDate'

export interface MomentComment {
  id: number
  momentId: number
  content: string
  createTime: string
  sendUser: Author
  /** whom it answers */
  toUser: Author | null
}

/** A post for the author's friends. */
export interface Moment {
  id: number
  userInfo: Author
  content: string
  /** addresses of its pictures, or of its film with "?videoRatio=" and its width by its height */
  url: string[]
  createTime: string
  /** who likes it, the newest first */
  likeUser: Author[]
  /** the first of them, as they came */
  comments: Page<MomentComment>
  favoriteCount: number
  /** the user's own favourite, if it is one */
  favoriteId: number | null
}

/** What somebody did with a post of the user's. */
export interface MomentNotice {
  /** later ones have higher ones */
  id: number
  momentId: number
  type: 'like' | 'comment'
  fromUserId: string
  fromUserInfo: Author
  commentContent: string
  momentInfo: { content: string }
  createTime: string
}

export interface MomentReport {
  momentId: number
  /** counts once the post is gone */
  authorId?: string
  reason?: string
}

export interface NewMoment {
  content: string
  url: string[]
}

interface Paging {
  pageNo?: number
  pageSize?: number
  /** the last post that the phone has: what follows it makes the page, whatever has come or gone meanwhile */
  before?: number
}

type MomentPage = Promise<{ data: Page<Moment> }>

/** Posts for friends, and what friends do with them. */
export const momentsApi = {
  publishMoment: once((made: NewMoment) =>
    _post<Moment>('/moment/publish', { address: '', longitude: '', latitude: '', ...made }),
  ),

  getMomentList: (query: Paging = {}): MomentPage =>
    _get('/moment/page', { pageNo: 1, pageSize: 30, userId: '', ...query }),

  /** Posts that begin with a picture. */
  getSightList: (query: Paging = {}): MomentPage =>
    _get('/moment/page/vision', { pageNo: 1, pageSize: 10, userId: '', ...query }),

  async getUserMomentList(query: Paging & { userId: string }): MomentPage {
    if (!query.userId) throw new AppError(0, 'userId参数为必填项')
    return _get('/moment/page/user', { pageNo: 1, pageSize: 10, ...query })
  },

  getMomentDetail: (momentId: number) => _get<Moment>('/moment/detail', { momentId }),
  getSightDetail: (id: number) => _get<Moment>(`/moment/detail/${id}`),

  async getMomentComments(query: { momentId: number; pageNo?: number; pageSize?: number }) {
    if (!query.momentId) throw new AppError(0, 'momentId参数为必填项')
    return _get<Page<MomentComment>>('/moment/comment/page', { pageNo: 1, pageSize: 10, ...query })
  },

  publishMomentComment: once((made: { momentId: number; content: string; toUserId?: string }) =>
    _post<MomentComment>('/moment/comment/publish', made),
  ),

  async deleteComment(commentId: number) {
    const fields = { commentId: String(commentId) }
    const answer = await change(() =>
      _post<{ data?: { code: number; msg?: string } }>('/moment/comment/del', fields, 'form'),
    )
    if (answer.data?.code === 500) throw new AppError(500, answer.data.msg || '操作失败')
    return answer
  },

  /** Likes a post, or likes it no more. */
  toggleMomentLike: once((fields: { momentId: number }) =>
    _post<Toggled>(`/moment/like?momentId=${fields.momentId}`, fields),
  ),

  deleteMoment: (momentId: number) => unlessGone(_post('/moment/del', { momentId }, 'form')),
  dislikeMoment: (momentId: number) =>
    _post<string>('/moment/dislike', { momentId: String(momentId) }, 'form'),
  reportMoment: ({ momentId, authorId = '', reason = '' }: MomentReport) =>
    _post<string>('/moment/report', { momentId: String(momentId), authorId, reason }, 'form'),

  /** The newest three pictures that somebody has posted. */
  getThreePic: (userId: string) => _get<string[]>('/moment/three', { userId }),
}
