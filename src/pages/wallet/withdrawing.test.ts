import { beforeEach, expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import { AppError, NoAnswer } from '@/base/errors'
import { ConnectionStatus } from '@/cvk'
import { topPage } from '@/host/pages'
import { store } from '@/store'
import { openInPhone } from '../openInPhone'
import AccountSettings from './AccountSettings.vue'
import WalletHome from './WalletHome.vue'
import WalletOpening from './WalletOpening.vue'
import WalletWithdraw from './WalletWithdraw.vue'

const bound = {
  balance: 1.15,
  gold: 0,
  hasPassword: true,
  openId: 'wx',
  alipayAccount: 'lin@example.com',
  realname: '林晓雨',
}
let data = bound
const withDraw = vi.spyOn(appServerApi, 'withDraw')
beforeEach(() => {
  data = bound
  vi.spyOn(appServerApi, 'getWallet').mockImplementation(async () => ({ code: 200, msg: '', data }))
  withDraw.mockReset().mockResolvedValue({})
})

type Phone = Awaited<ReturnType<typeof openInPhone>>
async function type(phone: Phone, keys: string) {
  for (const key of keys) await phone.tap(key)
}
const asksPassword = (phone: Phone) => phone.top().find('[aria-label="请输入支付密码"]').isVisible()

test.each([
  ['提现到支付宝', '1', '支付宝提现申请成功,请在右上角查看提现结果'],
  ['提现到微信', '2', '微信提现申请成功,请在右上角查看提现结果'],
])('%s takes the whole balance, to the cent, and says how it went', async (way, channel, outcome) => {
  const phone = await openInPhone(WalletWithdraw)
  await phone.tap(way)
  await phone.tap('提现')
  await type(phone, '012345')
  expect(withDraw).toHaveBeenLastCalledWith({ channel, amount: '1.15', password: '012345' })
  expect(phone.screen.text()).toContain(outcome)
})

test('the first digit begins a new amount', async () => {
  const phone = await openInPhone(WalletWithdraw)
  await type(phone, '0.5')
  await phone.tap('提现')
  await type(phone, '012345')
  expect(withDraw.mock.lastCall![0].amount).toBe('0.5')
})

test('a real keyboard types wherever the focus is on the page, but not for a menu over it', async () => {
  const phone = await openInPhone(WalletWithdraw)
  async function press(where: string, ...keys: string[]) {
    for (const key of keys) await phone.top().get(where).trigger('keydown', { key })
    await phone.settled()
    return phone.top().text().includes('请输入支付密码')
  }
  // There, Enter chooses what has the focus.
  expect(await press('[role=radio]', '0', '.', '5', 'x', 'Enter')).toBe(false)
  await phone.tap('更多')
  expect(await press('[role=menu]', '1', 'Enter')).toBe(false)
  expect(await press('.keys', 'Enter')).toBe(true)
  await type(phone, '012345')
  expect(withDraw.mock.lastCall![0].amount).toBe('0.5')
})

test('a wrong password leaves the pad open and empty, and going back waits for the answer', async () => {
  const phone = await openInPhone(WalletWithdraw)
  await phone.tap('提现')
  let refuse = (_: Error) => {}
  withDraw.mockReturnValueOnce(new Promise((_, fail) => (refuse = fail)))
  await type(phone, '111111')
  expect([topPage()!.handlesBack(), asksPassword(phone)]).toEqual([true, true])
  refuse(new AppError(403, '支付密码错误，请重试'))
  await phone.settled()
  expect(phone.screen.text()).toContain('支付密码错误')
  expect(asksPassword(phone)).toBe(true)
  await type(phone, '222222')
  expect(withDraw.mock.calls.map(([{ password }]) => password)).toEqual(['111111', '222222'])
  expect(phone.top().text()).not.toContain('￥222222')
})

test('a refusal shows the balance of now, once somebody sees the page', async () => {
  const phone = await openInPhone(WalletWithdraw)
  const refuse = async () => {
    await phone.tap('提现')
    withDraw.mockImplementationOnce(async () => {
      throw new AppError(400, '余额不足')
    })
    await type(phone, '012345')
  }
  data = { ...bound, balance: 0.95 }
  await refuse()
  expect(phone.screen.text()).toContain('提现申请失败: 余额不足')
  expect(phone.top().text()).toContain('当前余额¥0.95')
  data = { ...bound, balance: 0.75 }
  topPage()!.hide()
  await refuse()
  expect(phone.top().text()).toContain('当前余额¥0.95')
  topPage()!.show()
  await phone.settled()
  expect(phone.top().text()).toContain('当前余额¥0.75')
})

test('a wallet that can’t be opened is asked for once', async () => {
  vi.mocked(appServerApi.getWallet).mockResolvedValue({ code: 200, msg: '未开通钱包', data: undefined })
  const open = vi.spyOn(appServerApi, 'walletActivate').mockImplementation(async () => {
    if (open.mock.calls.length < 9) throw new AppError(500, '实名认证后才能开通钱包')
    return { code: 200, msg: '' }
  })
  const phone = await openInPhone(WalletHome)
  expect(phone.screen.text()).toContain('实名认证后才能开通钱包')
  expect(open).toHaveBeenCalledOnce()
})

test('who meets a pay password that was set on another phone is asked for a code, and types nothing twice', async () => {
  data = { ...bound, hasPassword: false }
  const phone = await openInPhone(WalletOpening)
  const field = (name: string) => phone.top().find<HTMLInputElement>(`[placeholder="${name}"]`)
  expect(field('短信验证码').exists()).toBe(false)
  for (const name of ['输入支付密码', '确认支付密码']) await field(name).setValue('246810')
  await phone.tap('钱包服务协议')
  data = bound
  vi.spyOn(appServerApi, 'setWalletpwd').mockRejectedValue(new AppError(403, '验证码错误'))
  await phone.top().get('form').trigger('submit')
  await phone.settled()
  expect([field('短信验证码').exists(), field('输入支付密码').element.value]).toEqual([true, '246810'])
})

test('without an answer nobody says how it went; a second try that finds it done says so', async () => {
  const phone = await openInPhone(WalletWithdraw)
  await phone.tap('提现')
  withDraw.mockRejectedValueOnce(new NoAnswer())
  data = { ...bound, balance: 0.05 }
  await type(phone, '111111')
  expect(phone.screen.text()).not.toContain('网络错误')
  expect(phone.screen.text()).toContain('提现申请可能已经提交')
  expect(phone.top().text()).toContain('当前余额¥0.05')
  await phone.tap('知道了')

  withDraw.mockResolvedValueOnce({ wasPaid: true })
  await phone.tap('提现')
  await type(phone, '111111')
  expect(phone.screen.text()).toContain('刚才那笔已成功，没有再次扣款')
  expect(phone.screen.text()).not.toContain('提现申请成功')
})

test('an account text without a holder is no account', async () => {
  data = { ...bound, realname: '' }
  const phone = await openInPhone(WalletWithdraw)
  await phone.tap('提现')
  expect(phone.screen.text()).toContain('请先在右上角进行账号设置')
  expect(withDraw).not.toHaveBeenCalled()
})

test('opened without a network, the page says nothing of the balance, and learns it when the line is back', async () => {
  store.state.misc.connectionStatus = ConnectionStatus.ConnectionStatusUnconnected
  vi.mocked(appServerApi.getWallet).mockRejectedValueOnce(new NoAnswer())
  const phone = await openInPhone(WalletWithdraw)
  await phone.tap('5')
  expect(phone.screen.text()).not.toMatch(/当前余额|可用余额/)
  store.state.misc.connectionStatus = ConnectionStatus.ConnectionStatusConnected
  await phone.settled()
  expect(phone.top().text()).toMatch(/￥5 当前余额¥1.15/)
})

test('a corrected name leaves the account that was bound on another phone meanwhile', async () => {
  const bind = vi.spyOn(appServerApi, 'bindAlipay').mockResolvedValue({ code: 200, msg: '', data: {} })
  const phone = await openInPhone(AccountSettings)
  data = { ...bound, alipayAccount: 'new@example.com' }
  await phone.top().get('[placeholder="请输入支付宝实名认证的姓名"]').setValue('林小雨')
  await phone.top().get('form').trigger('submit')
  await phone.settled()
  expect(bind).toHaveBeenCalledWith({ alipayAccount: 'new@example.com', realname: '林小雨' })
})

test('who puts the old account back after a lost answer has it saved', async () => {
  const phone = await openInPhone(AccountSettings)
  const bind = vi.spyOn(appServerApi, 'bindAlipay').mockImplementation(async (account) => {
    data = { ...data!, ...account }
    if (account.alipayAccount !== bound.alipayAccount) throw new NoAnswer()
    return { code: 200, msg: '', data: {} }
  })
  for (const alipayAccount of ['wrong@example.com', bound.alipayAccount]) {
    await phone.top().get('[placeholder="请输入支付宝账号"]').setValue(alipayAccount)
    expect(topPage()!.isUnsaved).toBe(true)
    await phone.top().get('form').trigger('submit')
    await phone.settled()
  }
  expect(bind.mock.lastCall).toEqual([{ alipayAccount: bound.alipayAccount, realname: bound.realname }])
})

test('the card that stands ticked in the list is the one that a withdrawal goes to', async () => {
  const cards = [{ id: 1, bankName: '招商银行', cardNo: '6225881234567890' }]
  vi.spyOn(appServerApi, 'getBankCardList').mockImplementation(async () => ({
    code: 200,
    msg: '',
    data: [...cards],
  }))
  const phone = await openInPhone(WalletWithdraw)
  await phone.tap('提现到银行卡')
  await phone.tap('请选择银行卡')
  expect(phone.top().text()).toContain('✓')
  vi.spyOn(appServerApi, 'addBankCard').mockImplementation(async ({ cardNo, bankName }) => {
    cards.push({ id: 2, bankName, cardNo })
    return { code: 200, msg: '', data: undefined }
  })
  await phone.tap('使用新卡提现')
  const fields = phone.top().findAll('input')
  for (const [i, words] of ['6217001234560002', '建设银行', '林晓雨'].entries())
    await fields[i]!.setValue(words)
  await phone.top().get('form').trigger('submit')
  await vi.waitFor(() => expect(phone.top().text()).toContain('使用新卡提现'))
  await phone.settled()
  expect(phone.top().text()).toMatch(/建设银行.*0002.*✓/)
  await phone.tap('关闭')
  expect(phone.top().text()).toContain('建设银行 (0002)')
  await phone.tap('提现')
  expect(asksPassword(phone)).toBe(true)
})
