import { _get, _post, type Envelope, type Page } from './core'
import { furtherCommission } from './furtherCommission'
import { payOnce } from './payOnce'
import type { Paid } from './wallet'

export interface InviteOverview {
  inviteCount: number
  monthlyNewInviteCount: number
  /** in yuan, as the next one */
  totalCommission: number
  monthlyCommission: number
  /** how many of a hundred invitees have paid for a gift */
  conversionRate: number
  /** since the month began, in points */
  conversionRateChange: number
  /** 1 an ordinary user, 2 a VIP */
  levelType: 1 | 2
  levelName: string
  levelRewardDesc: string
  rebateRate: string
}

export interface InviteShare {
  inviteCode: string
  inviteLink: string
  /** a picture of the link */
  qrCodeUrl: string
  shareTitle: string
  shareContent: string
  shareDesc: string
}

export interface Invitee {
  id: string
  inviteeName: string
  inviteeAvatar: string
  level: number
  inviteTime: number
  /** whom the invitee has invited */
  subInviteCount: number
  /** what came through the invitee, in yuan */
  totalEarnings: number
  status: '活跃' | '待激活' | '已流失'
}

export interface UpgradeEligibility {
  canUpgrade: boolean
  /** what is missing */
  upgradeConditionDesc: string
  inviteCount: number
  inviteCountNeeded: number
  /** of this month, or of the best one once that was enough, in yuan */
  monthlyCommission: number
  commissionNeeded: number
}

export interface CommissionRecord {
  id: number
  /** 1 for an invitation, 2 from an invitee, 3 from an invitee's invitee, 4 for a level */
  commissionType: number
  commissionAmount: string
  /** 0 on its way, 1 there, 2 failed */
  status: number
  /** whose gift earned it */
  userId: string
  username: string
  createTime: string
}

export interface CommissionStats {
  totalCommission: string
  commissionCount: number
  averageCommission: string
}

export interface LeaderboardRow {
  userId: string
  rank: number
  avatar: string
  displayName: string
  levelType: 1 | 2
  levelBadge: string
  levelName: string
  inviteCount: number
  commissionAmount: number
  isCurrentUser: boolean
}

export interface OwnRank {
  /** 0 without an invitation this month */
  rank: number
  distanceToTop10: number
}

export interface WithdrawalConfig {
  /** in yuan, as all amounts here */
  minAmount: number
  maxAmount: number
  feeRate: number
  feeMin: number
  feeMax: number
  methods: { type: 1 | 2 | 3; name: string; icon: string }[]
}

export interface CommissionWithdrawal {
  id: number
  withdrawalMethod: 1 | 2 | 3
  withdrawalMethodName: string
  amount: number
  /** what of the amount didn't arrive */
  fee: number
  /** 0 on its way, 1 there, 2 failed, 3 cancelled */
  status: number
  statusName: string
  /** why it failed */
  remark: string
  createTime: string
}

/** These lists have names of their own for their pages. */
export interface RecordPage<T> {
  records: T[]
  total: number
  current: number
  pages: number
}

interface Paging {
  pageNo?: number
  pageSize?: number
}

type Query = Paging & Record<string, unknown>

/** The programme's lists count their pages under a name of their own. */
const counted = <Asked extends Paging>({ pageNo, ...query }: Asked) => ({ pageNum: pageNo, ...query })

async function paged<T>(path: string, query: Paging = {}): Promise<{ data: Page<T> }> {
  const { data } = await _get<RecordPage<T>>(path, counted(query))
  return { data: { result: data.records, total: data.total } }
}

/** Inviting others and what that earns. Some calls have several names. */
export const commission = {
  ...furtherCommission,

  getInviteOverviewInfo: (): Promise<Envelope<InviteOverview>> => _get('/invite/overview/info'),
  getInviteShareInfo: (): Promise<Envelope<InviteShare>> => _get('/invite/overview/share'),
  /** `shareType`: 1 to WeChat, 3 as a copied link */
  recordShareAction: (fields: { shareType: number; shareContent: string }) =>
    _post('/invite/overview/share/record', fields),
  getMyInvitees: (query?: Paging) => paged<Invitee>('/invite/relation/my/invitees', query),
  getMyInviteCodes: (query: Query = {}) => _get<unknown>('/invite/code/my', counted(query)),

  checkUpgradeEligibility: (): Promise<Envelope<UpgradeEligibility>> => _get('/commission/upgrade/check'),
  upgradeToVip: () =>
    _post<{ message?: string }>('/commission/upgrade/vip', { upgradeType: 1, remark: '用户主动申请升级' }),
  getUpgradeRecords: (query: Query = {}) => _get<unknown>('/commission/upgrade/records', counted(query)),

  getCommissionRecordList: (query?: Paging & { commissionType?: number }) =>
    paged<CommissionRecord>('/commission/record/list', query),
  exportCommissionRecords: (query: Query = {}) => _get<unknown>('/commission/export/records', counted(query)),
  getCommissionStats: (): Promise<Envelope<CommissionStats>> => _get('/commission/record/stats'),

  getPromotionLeaderboard: (query: { limit?: number } = {}): Promise<Envelope<LeaderboardRow[]>> =>
    _get('/leaderboard/promotion', query),
  getMyRank: (): Promise<Envelope<OwnRank>> => _get('/leaderboard/my/rank'),

  getWithdrawalBalance: (): Promise<Envelope<number>> => _get('/withdrawal/balance'),
  getWithdrawalConfig: (): Promise<Envelope<WithdrawalConfig>> => _get('/withdrawal/config'),
  getWithdrawalRecords: (query?: Paging) => paged<CommissionWithdrawal>('/withdrawal/records', query),
  applyWithdrawal: payOnce(
    'commission',
    (fields: { amount: number; withdrawalMethod: number; accountInfo: string; password: string }) =>
      _post<Paid>('/withdrawal/apply', fields),
  ),

  getOverview: () => commission.getInviteOverviewInfo(),
  getUserLevel: () => commission.getInviteOverviewInfo(),
  getInvitationLink: () => commission.getInviteShareInfo(),
  getInvitationQRCode: () => commission.getInviteShareInfo(),
  shareInvitationLink: (fields: { shareType: number; shareContent: string }) =>
    commission.recordShareAction(fields),
  getInvitedUsers: (query?: Paging) => commission.getMyInvitees(query),
  getInvitationStats: () => commission.getInviteCount(),
  generateInvitationCode: () => commission.generateInviteCode({ type: 1 }),
  applyVipUpgrade: () => commission.upgradeToVip(),
  getCommissionHistory: (query?: Paging & { commissionType?: number }) =>
    commission.getCommissionRecordList(query),
  getInvitationRewards: (query?: Paging) =>
    commission.getCommissionRecordList({ ...query, commissionType: 1 }),
  getLeaderboard: (query?: { limit?: number }) => commission.getPromotionLeaderboard(query),
  getUserCommissionRanking: () => commission.getMyRank(),
}
