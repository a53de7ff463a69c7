import { AppError } from '@/base/errors'
import { _get, _post, type Envelope, type Page, type Toggled } from './core'
import type { Profile } from './account'

export interface Place {
  longitude: number
  latitude: number
  /** in kilometres */
  distance: number
}

/** A review of a person, or a reply to one. */
export interface Review {
  id: string
  user: { displayName: string; avatar: string }
  content: string
  url: string[]
  createTime: string
  likeNum: number
  subCommentNum: number
  /** -1, 0 or 1 */
  score: number
}

export interface NearbyPerson {
  userId: string
  displayName: string
  avatar: string
  gender: number
  /** in kilometres */
  distance: number
}

export interface UserScore {
  score: number
  level: number
  /** the signed-in user has reviewed this one */
  hasComment: boolean
}

export interface NewReview {
  targetId: string
  content: string
  /** three star ratings */
  value1: number
  value2: number
  value3: number
  baseScore: number
  anonymous: 0 | 1
  url: string[]
}

/** Other people: their profiles, who is near, and what users write about one another. */
export const users = {
  async getOtherUserInfo(userId: string): Promise<Profile> {
    const { data } = await _get<Profile | null>(`/user/info/${encodeURIComponent(userId)}`)
    if (!data) throw new AppError(0, '获取用户信息失败')
    return data
  },

  /** Follows somebody, or follows them no more. */
  toggleUserFollow: (targetId: string, requestId = ''): Promise<Toggled> =>
    _post('/bbs/user/relation/follow', { targetId, requestId }, 'form'),

  fetchNearbyPeople: (place: Place) => _get<NearbyPerson[]>('/user/info/near', place),

  getUserScore: (userId: string) => _get<UserScore>('/user/comment/score', { userId }),

  getUserCommentList: (query: {
    userId: string
    pageNo: number
    pageSize: number
    score?: number
  }): Promise<Envelope<Page<Review>>> =>
    _get(`/user/comment/user/${encodeURIComponent(query.userId)}`, query),

  getAllCommentsSub: (pageNo: number, pageSize: number, commentId: string): Promise<Envelope<Page<Review>>> =>
    _get('/user/comment/sub', { pageNo, pageSize, commentId }),

  postUserComment: (review: NewReview) => _post('/user/comment', review),

  replyComment: (reply: { parentId: string; content: string }) => _post('/user/comment/sub', reply),

  likeComment: (fields: { commentId: string }) => _post('/user/comment/like', fields, 'form'),
}
