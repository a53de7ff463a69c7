import { wallet } from './wallet'

/** WeChat answers the app server alone, which has the app's secret. */
export const wxApi = { getWxOpenId: wallet.getWxOpenId }
