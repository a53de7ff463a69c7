import type { Feature } from '../context'
import { commissions as earned } from './commissions'
import { invitations } from './invitations'
import { leaderboard } from './leaderboard'
import { commissionWithdrawals } from './withdrawals'

/** Who invites others has a part of what their gifts cost. */
export const commissions: Feature[] = [invitations, earned, leaderboard, commissionWithdrawals]
