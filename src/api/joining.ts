import { _get, _post } from './core'
import { once } from './once'
import { payOnce } from './payOnce'
import type { Paid, Payment, PaymentOrder } from './wallet'

/** Somebody's wish to join a group, for those who run it. */
export interface JoinRequest {
  id: number
  reason: string
  createTime: number
  userId: string
  userName: string
  userAvatar: string
  groupId: string
  groupName: string
}

interface Membership extends Payment {
  gid: string
  /** as it was shown to the buyer: the server refuses when that has changed */
  price: number
  duration: number
}

export const joining = {
  setGroupAudit: (gid: string, audit: boolean) =>
    _post('/group/setAudit', { gid, audit: audit ? '1' : '0' }, 'form'),

  requestJoinGroup: (gid: string, reason: string) => _post('/group/request', { gid, reason }, 'form'),

  /** Those that the user may decide, of all groups. */
  getGroupAuditRequestList: () => _get<JoinRequest[]>('/group/request/list'),

  /** 1 lets them in, 2 doesn't. */
  auditJoinGroupRequest: once((answer: { id: number; status: 1 | 2; remark?: string }) =>
    _post('/group/request/audit', { remark: '', ...answer }, 'form'),
  ),

  /** Buys a membership; answers the order for a payment app. */
  joinPayGroup: payOnce('group', (membership: Membership) =>
    _post<PaymentOrder | Paid>('/group/pay', membership, 'form'),
  ),
}
