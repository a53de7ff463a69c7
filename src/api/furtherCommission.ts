import { _get, _post } from './core'
import { once } from './once'

type Fields = Record<string, unknown>
type Id = string | number

const at = encodeURIComponent

/** What a deployment's server may offer of the programme besides. */
export const furtherCommission = {
  generateQRCode: (query: Fields) => _get<unknown>('/invite/overview/qrcode', query),
  getInviteCount: () => _get<unknown>('/invite/relation/count'),
  generateInviteCode: once((fields: { type: number }) => _post<unknown>('/invite/code/generate', fields)),
  validateInviteCode: (query: Fields) => _get<unknown>('/invite/code/validate', query),
  getInvitationPoster: () => _get<unknown>('/commission/invitation/poster'),
  getInvitationDetail: (id: Id) => _get<unknown>(`/commission/invitation/${at(id)}`),
  getInvitationLinkStats: (id: Id) => _get<unknown>(`/commission/invitation/link/${at(id)}/stats`),
  getInvitationRewardConfig: () => _get<unknown>('/commission/invitation/reward-config'),

  getUserLevelInfo: () => _get<unknown>('/commission/upgrade/level'),
  manualUpgradeCheck: () => _post<unknown>('/commission/upgrade/manual'),
  getUpgradeStats: () => _get<unknown>('/commission/upgrade/stats'),
  getUpgradeConditions: () => _get<unknown>('/commission/upgrade/conditions'),
  getLevelBenefits: () => _get<unknown>('/commission/upgrade/benefits'),
  getLeaderboardStats: () => _get<unknown>('/leaderboard/stats'),

  getCommissionDetail: (id: Id) => _get<unknown>(`/commission/detail/${at(id)}`),
  getMonthlyCommissionReport: (month: Id) => _get<unknown>(`/commission/report/monthly/${at(month)}`),
  getYearlyCommissionReport: (year: Id) => _get<unknown>(`/commission/report/yearly/${at(year)}`),
  getCommissionRules: () => _get<unknown>('/commission/rules'),
  getCommissionCalculationRules: () => _get<unknown>('/commission/calculation-rules'),
  getCommissionFAQ: () => _get<unknown>('/commission/faq'),
  submitCommissionFeedback: once((fields: Fields) => _post<unknown>('/commission/feedback', fields)),
  getCommissionNotificationSettings: () => _get<unknown>('/commission/notification/settings'),
  updateCommissionNotificationSettings: (fields: Fields) =>
    _post<unknown>('/commission/notification/settings', fields),

  validateWithdrawal: (fields: Fields) => _post<unknown>('/commission/withdrawal/validate', fields),
  getWithdrawalDetail: (id: Id) => _get<unknown>(`/commission/withdrawal/${at(id)}`),
  cancelWithdrawal: (id: Id) => _post<unknown>(`/commission/withdrawal/${at(id)}/cancel`),
  getBankList: () => _get<unknown>('/commission/banks'),
  bindBankCard: (fields: Fields) => _post<unknown>('/commission/bank/bind', fields),
  getBoundBankCards: () => _get<unknown>('/commission/bank/cards'),
  unbindBankCard: (id: Id) => _post<unknown>(`/commission/bank/${at(id)}/unbind`),
  getAlipayBindingStatus: () => _get<unknown>('/commission/alipay/binding-status'),
  bindAlipay: (fields: Fields) => _post<unknown>('/commission/alipay/bind', fields),
  getWechatBindingStatus: () => _get<unknown>('/commission/wechat/binding-status'),
  bindWechat: (fields: Fields) => _post<unknown>('/commission/wechat/bind', fields),
}
