import { _delete, _get, _post, type Page } from './core'
import { once } from './once'
import type { GroupCategory } from './groups'
import type { PayType } from './wallet'

/** Somebody as the activity pages show them. */
export interface ActivityPerson {
  /** "" for a closed account */
  userId: string
  avatar: string
  displayName: string
  /** with their real name */
  verified: boolean
  /** 1 male, 2 female, 0 not told */
  gender: number
  age: number | null
  /** how far one can rely on them, 100 at most; missing as long as nobody knows better */
  reputation?: number
}

type SignUp = 'pending' | 'approved' | 'rejected'

export interface ActivityParticipant extends ActivityPerson {
  nickname: string
  joinTime: string
  message: string
  status: SignUp
}

export interface ActivityMessage {
  id: number
  content: string
  createTime: string
  user: ActivityPerson
}

export type ActivityStatus = 'pending' | 'approved' | 'rejected' | 'ongoing' | 'ended' | 'cancelled'

/** The times of an activity in milliseconds, which are the same everywhere. Older phones and servers tell none. */
export interface ActivityInstants {
  startAt?: number | null
  /** also of one whose organiser named no end */
  endAt?: number | null
  deadlineAt?: number | null
}

/** What its organiser says of it. Times are those of the place where it was written: "2026-03-07 09:05:12". */
export interface ActivityPlan extends ActivityInstants {
  title: string
  content: string
  categoryId: number
  meetingAddress: string
  meetingLongitude: number
  meetingLatitude: number
  activityAddress: string
  activityLongitude: number
  activityLatitude: number
  /** the organiser included */
  maxParticipants: number
  /** goes on without a start or an end */
  isLongTerm: boolean
  startTime: string | null
  endTime: string | null
  registrationDeadline: string
  costType: number
  /** what people agree that one pays who stays away, in yuan */
  pigeonFee: string
  images: string[]
  /** "" for none */
  video: string
}

export interface ActivityRecord extends ActivityPlan {
  id: number
  /** another one after each change of the plan */
  version?: string
  categoryName: string
  /** for one without pictures, if the server has something to show */
  cover?: string
  /** in kilometres, from the place that was asked from */
  distance?: number
  currentParticipants: number
  isHot: boolean
  isJoined: boolean
  /** how the user's own sign-up stands; "" without one */
  joinStatus: SignUp | ''
  creator: ActivityPerson
  /** in lists only the first few */
  participants: ActivityParticipant[]
  status: ActivityStatus
  viewCount: number
  messageCount: number
  joinCount: number
  createTime: string
}

export interface ActivitySearch {
  pageNo: number
  pageSize: number
  keyword: string
  categoryId: number | ''
  /** 1 the whole city, 2 so far around, 3 a district */
  scope: number
  filterOptionId: number | ''
  districtCode: string
  sortType: number
  costType: number | ''
  /** of the organiser */
  minAge: number | ''
  maxAge: number | ''
  /** a day: "2026-03-07" */
  startTime: string
  /** its first moment where the user is, in milliseconds */
  startAt: number | ''
  /** longitude and latitude, with a comma between them; "" when nobody knows */
  location: string
}

/** Lists come as `records`. */
const paged = async (answer: Promise<{ data: { records: ActivityRecord[]; total: number } }>) => {
  const { data } = await answer
  return { data: { result: data.records, total: data.total } satisfies Page<ActivityRecord> }
}

/** Things to do together: found, published, joined and talked about. */
export const activityApi = {
  getActivityCategories: () => _get<GroupCategory[]>('/activity/category/list'),
  getCategoryList: () => activityApi.getActivityCategories(),
  getActivityList: (query: ActivitySearch) => paged(_get('/activity/page', query)),
  getActivitiesByPage: (pageNo: number, pageSize: number, categoryId: number) =>
    paged(_get('/activity/page', { pageNo, pageSize, categoryId })),
  getActivityDetail: (query: { id: number }) => _get<ActivityRecord>('/activity/detail', query),

  createActivity: once((plan: ActivityPlan & { costTypeText: string }) =>
    _post<{ id: number }>('/activity/create', plan),
  ),
  updateActivity: (plan: ActivityPlan & { id: number }) => _post('/activity/update', plan),
  cancelActivity: (query: { activityId: number }) => _post('/activity/cancel', query),
  endActivity: (query: { activityId: number }) => _post('/activity/end', query),

  /** `version`: of the plan that the user has read */
  joinActivity: (query: { activityId: number; message: string; version?: string }) =>
    _post('/activity/join', query),
  getActivityParticipants: (query: { activityId: number }) =>
    _get<ActivityParticipant[]>('/activity/participants', query),
  approveParticipant: (query: { activityId: number; userId: string }) =>
    _post('/activity/participant/approve', query),
  rejectParticipant: (query: { activityId: number; userId: string }) =>
    _post('/activity/participant/reject', query),

  sendMessage: once((sent: { activityId: number; content: string }) =>
    _post<ActivityMessage>('/activity/message/send', sent),
  ),
  getMessageList: (query: { pageNo: number; pageSize: number; activityId: number }) =>
    _get<Page<ActivityMessage>>('/activity/message/list', query),
  deleteMessage: (query: { messageId: number }) => _delete('/activity/message/delete', query),

  /** 1 published, 2 joined, 3 not approved yet, 4 over */
  getMyActivities: (query: { pageNo: number; pageSize: number; type: string }) =>
    paged(_get('/activity/my', query)),

  createOrder: once((order: object) => _post<unknown>('/activity/order/create', order)),
  createActivityOrder: (items: unknown[]) => activityApi.createOrder({ items }),
  payOrder: once((query: { orderNo: string; payType: PayType }) =>
    _get<unknown>('/activity/order/pay', query),
  ),
  payActivityOrder: (orderNo: string, payType: PayType) => activityApi.payOrder({ orderNo, payType }),
}
