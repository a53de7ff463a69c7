import { _get, _post, type Envelope, type Page } from './core'
import { once } from './once'
import { payOnce } from './payOnce'

/** The wallet's balance, Alipay, WeChat Pay, a bank card, gold. */
export type PayType = 0 | 1 | 2 | 3 | 5

/** What a payment app takes: WeChat's order, or Alipay's order text. */
export type PaymentOrder = WxOrder | string

export interface WxOrder {
  nonceStr: string
  mchId: string | number
  prepayId: string
  timestamp: string | number
  sign: string
}

/** What the server answers to a payment that needs no payment app. */
export interface Paid {
  /** an earlier try had worked, and nothing was paid now */
  wasPaid?: boolean
}

/** How something is paid. */
export interface Payment {
  payType: PayType
  /** the pay password, for what leaves the balance */
  password?: string
}

export interface Wallet {
  /** in yuan */
  balance: number
  gold: number
  hasPassword: boolean
  /** the accounts for withdrawals, empty until they are bound */
  openId: string
  alipayAccount: string
  realname: string
}

export interface BalanceRecord {
  id: number
  createTime: string
  description: string
  amount: string
  transactionType: 'in' | 'out'
}

export interface Withdrawal {
  id: number
  /** 1 Alipay, 2 WeChat, 3 a bank card; so does `payType` */
  channel: 1 | 2 | 3
  payType: 1 | 2 | 3
  amount: string
  createTime: string
  /** on its way, there, or failed */
  state: 0 | 1 | -1
  /** why it failed */
  remark: string
}

export interface BankCard {
  id: number
  bankName: string
  cardNo: string
}

interface Recharge extends Payment {
  amount: string
}

interface CardWithdrawal extends Recharge {
  payType: 3
  password: string
  bankCardId: number
}

/** Amounts are sent as texts of yuan. */
export const wallet = {
  /** Without data for a user who has no wallet yet. */
  getWallet: (): Promise<Envelope<Wallet | undefined>> => _get('/wallet'),
  mywallet: () => wallet.getWallet(),

  walletActivate: () => _post('/wallet/new', {}, 'form'),

  /** A first password needs no code, a new one the code of an SMS to the user's own number. */
  setWalletpwd: once((fields: { pwd: string; code?: string }) => _post('/wallet/pwd', fields, 'form')),

  /** Recharges through a payment app, whose order it answers, or withdraws to a bank card. */
  walletCharge: payOnce('charge', (fields: Recharge | CardWithdrawal) =>
    _post<PaymentOrder | Paid>('/wallet/charge', fields, 'form'),
  ),

  /** Withdraws to Alipay (1) or WeChat (2). */
  withDraw: payOnce('withdrawal', (fields: { channel: '1' | '2'; amount: string; password: string }) =>
    _post<Paid>('/wallet/withdraw', fields, 'form'),
  ),

  buyGold: payOnce('gold', (fields: Recharge) =>
    _post<PaymentOrder | Paid>('/wallet/charge/gold', fields, 'form'),
  ),

  /** Gold for what was bought in an iPhone's store: the receipt alone says what that was, and by whom. */
  creditPurchase: (receipt: string): Promise<{ coins: number }> =>
    _post('/iap/gold/charge', { 'receipt-data': receipt }),

  walletRecordpage: (query: { pageNo: number; pageSize: number }): Promise<Envelope<Page<BalanceRecord>>> =>
    _get('/wallet/page', query),

  withdrawRecords: (query: { pageNo: number; pageSize: number }): Promise<Envelope<Page<Withdrawal>>> =>
    _get('/withdraw/list', query),

  bindAlipay: (fields: { alipayAccount: string; realname: string }) =>
    _post('/wallet/bind/alipay', fields, 'form'),

  bindWx: (fields: { openId: string }) => _post('/wallet/bindWx', fields, 'form'),

  /** The open id of whoever gave the authorisation code. */
  getWxOpenId: async (code: string): Promise<string> =>
    (await _get<{ openid: string }>('/weixin/decode', { code })).data.openid,

  addBankCard: (card: { cardNo: string; bankName: string; realName: string }) =>
    _post('/user/bankcard/add', card),

  getBankCardList: (): Promise<Envelope<BankCard[]>> => _get('/user/bankcard/list'),
}
