import { AppError } from '@/base/errors'
import { _delete, _get, _post, type Envelope, type Page, type Toggled } from './core'
import { once } from './once'
import type { SeenProfile } from './account'

export interface Place {
  longitude: number
  latitude: number
  /** in kilometres */
  distance: number
}

/** Who wrote something; without id and portrait when nobody may know. */
export interface Author {
  userId: string
  displayName: string
  avatar: string
}

/** Those who follow one another, whom the user follows, and who follows the user. */
export type FollowKind = 'mutual' | 'followed' | 'fans'

/** What came of somebody's life among others. */
export interface UserStatistics {
  /** how often they were liked */
  likeNum: number
  /** unless the person keeps it private */
  followNum?: number
  fansNum: number
}

interface Written {
  id: string
  user: Author
  content: string
  createTime: string
  likeNum: number
}

/** What somebody wrote about a person. */
export interface Review extends Written {
  /** addresses of pictures */
  url: string[]
  hasLike: boolean
  subCommentNum: number
  /** -1, 0 or 1 */
  score: number
}

export interface Reply extends Written {
  isLiked: boolean
}

export interface NearbyPerson {
  userId: string
  displayName: string
  avatar: string
  gender: number
  /** in kilometres */
  distance: number
  /** the signature */
  need: string
  /** the labels, with commas between them */
  supply: string
}

export interface UserScore {
  score: number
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
  async getOtherUserInfo(userId: string): Promise<SeenProfile> {
    const { data } = await _get<SeenProfile | null>(`/user/info/${encodeURIComponent(userId)}`)
    if (!data) throw new AppError(0, '获取用户信息失败')
    return data
  },

  /** Follows somebody, or follows them no more. */
  toggleUserFollow: once((fields: { targetId: string }) =>
    _post<Toggled>('/bbs/user/relation/follow', fields, 'form'),
  ),

  getFollows: (query: { kind: FollowKind; pageNo: number; pageSize: number }) =>
    _get<Page<Author>>('/bbs/user/relation/page', query),

  /** Whether the user follows somebody */
  getCheckUserFollow: (targetId: string) => _get<boolean>('/bbs/user/relation/check', { targetId }),

  async getUserStatistics(userId: string): Promise<UserStatistics> {
    const { data } = await _get<UserStatistics | null>('/bbs/statistic/user/relation', { userId })
    if (!data) throw new AppError(0, '获取用户统计数据失败')
    return data
  },

  /** Whoever looks around can be found too, until they forget their position. */
  fetchNearbyPeople: (place: Place) => _get<NearbyPerson[]>('/user/info/near', place),
  forgetPosition: () => _delete('/user/info/near'),

  getUserScore: (userId: string) => _get<UserScore>('/user/comment/score', { userId }),

  getUserCommentList: (query: {
    userId: string
    pageNo: number
    pageSize: number
    score?: number
  }): Promise<Envelope<Page<Review>>> =>
    _get(`/user/comment/user/${encodeURIComponent(query.userId)}`, query),

  getAllCommentsSub: (pageNo: number, pageSize: number, commentId: string) =>
    _get<Page<Reply>>('/user/comment/sub', { pageNo, pageSize, commentId }),

  postUserComment: once((review: NewReview) => _post<{ id: string }>('/user/comment', review)),

  replyComment: once((reply: { parentId: string; content: string }) =>
    _post<Reply>('/user/comment/sub', reply),
  ),

  /** Likes a review or a reply, or likes it no more. */
  likeComment: once((fields: { commentId: string }) => _post<Toggled>('/user/comment/like', fields, 'form')),
}
