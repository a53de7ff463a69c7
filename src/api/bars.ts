import { AppError } from '@/base/errors'
import { _get, _post, type Envelope, type Page, type Toggled } from './core'
import { once } from './once'
import type { Author } from './users'
import { unlessGone } from './unlessGone'
import { change } from './upToDate'

export interface BarCategory {
  id: number
  name: string
}

/** What a bar's row shows. */
export interface BarInShort {
  id: string
  name: string
  avatar: string
  /** how many have joined */
  fansNum: number
  topicNum: number
  /** 1: the user has joined */
  follow: number
}

export interface Bar extends BarInShort {
  cover: string
  intro: string
  rules: string
  /** of chat groups that belong to it */
  groupCount: number
  tags: { id: string; name: string }[]
  /** who alone manages it */
  creator: Author
}

/** Topics are filed under sections. */
export interface Section {
  id: string
  name: string
  /** an emoji, the address of a picture, or empty */
  icon: string
}

interface Written {
  id: string
  simpleUserInfo: Author
  content: string
  createdAt: string
}

export interface Topic extends Written {
  title: string
  /** addresses of its pictures, or of its film */
  url: string[]
  /** from where it was written, roughly */
  ipAddress: string
  moduleName: string
  tags: { id: string; imageUrl: string; name: string }[]
  bbs: BarInShort
  hasLike: boolean
  likeNum: number
  shareNum: number
  /** how many have answered it */
  floorNum: number
  favoriteCount: number
  /** the user's own favourite, if it is one */
  favoriteId: number | null
  /** how often it was read */
  views: number
}

/** An answer to a floor, or to somebody who answered there. */
export interface FloorReply extends Written {
  toUser: Author | null
}

/** An answer to a topic, with the newest answers that it has got. */
export interface Floor extends Written {
  isLiked: boolean
  likeNum: number
  commentNum: number
  comments: { result: FloorReply[]; pageNo: number; pageSize: number }
}

/** "0" as they came, "1" the newest first, "2" the best liked first, "3" those by the topic's author */
export type FloorOrder = '0' | '1' | '2' | '3'

export interface NewTopic {
  title: string
  content: string
  /** the section; "" for none */
  moduleId: string
  bbsId: string
  url: string[]
}

/** What others may see of one's life in the bars. */
export interface BarPrivacy {
  profilePublic: boolean
  followedBarsPublic: boolean
  postsPublic: boolean
  followingPublic: boolean
}

interface Paging {
  pageNo: number
  pageSize: number
}

/** Some servers name the same things differently. */
type Sent<T> = T & Record<string, any>

const bar = <T extends BarInShort>(sent: Sent<T>): T => ({
  ...sent,
  id: String(sent.id ?? sent.bbsId ?? ''),
  fansNum: Number(sent.fansNum) || 0,
  topicNum: Number(sent.topicNum) || 0,
  follow: Number(sent.follow) || 0,
})

const written = <T extends Written>(sent: Sent<T>): T => ({
  ...sent,
  simpleUserInfo: sent.simpleUserInfo ?? sent.userInfo ?? sent.sendUser,
  createdAt: String(sent.createdAt ?? sent.createTime ?? '').replace('CST', 'GMT+0800'),
})

const topic = (sent: Sent<Topic>): Topic => ({
  ...written(sent),
  id: String(sent.id ?? sent.topicId),
  url: sent.url ?? [],
  tags: sent.tags ?? [],
  ipAddress: place(sent.ipAddress ?? sent.ipLocation),
  bbs: bar(sent.bbs ?? { id: sent.bbsId, name: sent.bbsName }),
  hasLike: !!sent.hasLike,
  likeNum: Number(sent.likeNum) || 0,
})

/** What stands there when nobody knows. */
const place = (text = '') => (/^(null|undefined)?(·null)?$/.test(text) ? '未知' : text)

const reply = (sent: Sent<FloorReply>): FloorReply => ({
  ...written(sent),
  id: String(sent.id ?? sent.commentId),
})

const floor = (sent: Sent<Floor>): Floor => ({
  ...written(sent),
  id: String(sent.id ?? sent.floorId),
  comments: { ...sent.comments, result: (sent.comments?.result ?? []).map(reply) },
})

/** The whole answer, with each of its records in the one form. */
async function each<T>(asking: Promise<Envelope<Page<T> | T[]>>, form: (sent: any) => T) {
  const answer = await asking
  const { result, total } = Array.isArray(answer.data)
    ? { result: answer.data, total: answer.data.length }
    : answer.data
  return { ...answer, data: { result: (result ?? []).map(form), total } }
}

const ofUser = (userId: string) => encodeURIComponent(userId)

/** Interest forums: bars with sections and topics, which are answered by floors, which are answered by replies. */
export const barsApi = {
  getAllBbsCategories: () => _get<BarCategory[]>('/bbs/category/list'),

  createBbs: once(async (made: { name: string; categoryId: number; avatar: string }) =>
    bar(await _post<Bar>('/bbs/info/create', made)),
  ),

  toggleBbsFollow({ id, follow }: { id: string; follow: 0 | 1 }) {
    const query = new URLSearchParams({ id, follow: String(follow) })
    return change(() => _post<Toggled>(`/bbs/user/follow?${query}`))
  },

  queryBbsList: (query: Paging & { categoryId?: number; keyword?: string }) =>
    each(_get<Page<BarInShort>>('/bbs/info/page', query), bar),
  getAllBbsList: (pageNo: number, pageSize: number) => barsApi.queryBbsList({ pageNo, pageSize }),
  searchBars: (query: Record<string, unknown>) => _get<unknown>('/bbs/topic/search', query),
  /** Bars and topics together */
  searchAll: (query: Paging & { keyword: string }) => _get<unknown>('/bbs/search', query),

  async getBbsDetail(id: string) {
    const answer = await _get<Bar>('/bbs/info/detail', { id })
    return { ...answer, data: bar(answer.data) }
  },

  getRecommendBars: () => each(_get<BarInShort[]>('/bbs/info/random5'), bar),
  getUserCreatedBars: ({ userId, ...query }: Paging & { userId: string }) =>
    each(_get<Page<BarInShort>>(`/bbs/info/created/${ofUser(userId)}`, query), bar),
  getUserFollowedBars: ({ userId, ...query }: Paging & { userId: string }) =>
    each(_get<Page<BarInShort>>(`/bbs/info/followed/${ofUser(userId)}`, query), bar),

  createBbsModule: once((made: { bbsId: string; name: string; icon: string }) =>
    _post('/bbs/module/create', made),
  ),
  updateBbsModule: (changed: { id: string; bbsId: string; name: string; icon: string }) =>
    _post('/bbs/module/edit', changed),
  getBbsModuleList: (bbsId: string) => _get<Section[]>('/bbs/module/list', { bbsId }),

  queryBbsTopicList: (query: Paging & { bbsId: string }) =>
    each(_get<Page<Topic>>('/bbs/topic/page', query), topic),
  getRecommendedTopics: (query: Paging) => each(_get<Page<Topic>>('/bbs/topic/recommend', query), topic),
  getUserPosts: (query: Paging & { userId: string }) =>
    each(_get<Page<Topic>>('/bbs/topic/user', query), topic),
  /** How many topics of somebody's the user may read */
  async getUserPostCount(userId: string): Promise<number> {
    const { data } = await _get<number | null>('/bbs/statistic/count/user', { userId })
    if (data == null) throw new AppError(0, '获取用户吧贴数失败')
    return data
  },

  async getPostsDetail(topicId: string) {
    const answer = await _get<Topic>('/bbs/topic/detail', { topicId })
    return { ...answer, data: topic(answer.data) }
  },

  publishPost: once(async (made: NewTopic) => topic(await _post<Topic>('/bbs/topic/publish', made))),
  deletePost: (topicId: string) => unlessGone(_post('/bbs/topic/del', { topicId }, 'form')),
  likeTopic: once((fields: { topicId: string }) => _post<Toggled>('/bbs/topic/like', fields, 'form')),
  /** Counts that it was passed on. */
  sharePost: once((fields: { topicId: string }) =>
    _post<{ count: number }>('/bbs/topic/share', fields, 'form'),
  ),

  getAllFollowUps: (query: Paging & { topicId: string; order: FloorOrder }) =>
    each(_get<Page<Floor>>('/bbs/floor/page', query), floor),
  publishFollowUp: once(async (made: { topicId: string; content: string; url: string[] }) =>
    floor(await _post<Floor>('/bbs/floor/publish', made)),
  ),
  deleteFloor: (floorId: string) => unlessGone(_post('/bbs/floor/del', { floorId }, 'form')),
  likeFloor: once((fields: { floorId: string }) => _post<Toggled>('/bbs/floor/like', fields, 'form')),

  getCommentsByPage: (query: Paging & { floorId: string }) =>
    each(_get<Page<FloorReply>>('/bbs/comment/page', query), reply),
  publishComment: once(async (made: { floorId: string; content: string; toUserId: string; url: string[] }) =>
    reply(await _post<FloorReply>('/bbs/comment/publish', made)),
  ),

  getBarPrivacy: () => _get<BarPrivacy>('/bbs/user/settings'),
  setBarPrivacy: (changed: Partial<BarPrivacy>) => _post<BarPrivacy>('/bbs/user/settings', changed),
}
