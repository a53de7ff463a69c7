import { expect } from 'vitest'
import { ask } from '../server/testClient'
import { at, go, said, top } from './browser'
import { it } from './it'

const NUMBER = '13912345678'

it('leads by an invitation link to a new account, whose gift earns half of its price at once', async ({
  town,
  lin,
}) => {
  await go(lin, 'discovery/DiscoveryPage')
  await lin.getByText('邀请分佣').click()
  await at(lin, 'commission/CommissionPage')
  await top(lin).getByText('¥426.40').waitFor()
  await lin.getByRole('button', { name: '复制' }).click()
  await said(lin, '链接已复制')
  const link = await lin.evaluate(() => navigator.clipboard.readText())

  // In another window of the same browser, beside 林晓雨's phone.
  const newcomer = await lin.context().newPage()
  await newcomer.goto(link)
  await newcomer.getByRole('heading', { name: '林晓雨邀请你加入 Tessaly' }).waitFor()
  await newcomer.getByRole('link', { name: '在一部空闲的手机上打开' }).click()
  await at(newcomer, 'login/LoginPage')
  await newcomer.getByLabel('手机号码').fill(NUMBER)
  await newcomer.getByRole('checkbox').click()
  await newcomer.getByRole('button', { name: '获取验证码' }).click()
  await newcomer.getByRole('button', { name: `发给 ${NUMBER}` }).click()
  await at(newcomer, 'chat/index')
  expect(newcomer.url()).not.toContain('ref=')

  const token = await newcomer.evaluate(async () => {
    const name = `phone-${new URLSearchParams(location.search).get('phone')}`
    const ended = (request: IDBRequest) =>
      new Promise<any>((done) => Object.assign(request, { onsuccess: () => done(request.result) }))
    const db = await ended(indexedDB.open(name))
    return ended(db.transaction('values').objectStore('values').get('token'))
  })
  const call = (path: string, body?: unknown) => ask(town.url + path, body, token)
  const { data: order } = await call('/wallet/charge/gold', { amount: '10', payType: '2' })
  await call('/phone/cashier', { order: order.prepayId })
  expect(await call('/gift/send', { userId: 'lin', giftId: 3, num: 10 })).toMatchObject({ code: 200 })

  await lin.bringToFront()
  await lin.getByRole('tab', { name: '总览' }).click()
  await top(lin).getByText('¥431.40').waitFor()
  await top(lin).getByText('共 7 人').waitFor()
  await top(lin).getByText('贡献收益: ¥5.00').waitFor()
})

it('withdraws a hundred yuan of commission, of which 98 arrive', async ({ lin }) => {
  await go(lin, 'commission/CommissionPage')
  await lin.getByRole('tab', { name: '提现' }).click()
  await lin.getByPlaceholder('最低￥100').fill('100')
  await lin.getByRole('button', { name: '立即提现' }).click()
  await lin.getByText('¥98.00').waitFor()
  expect(await lin.getByRole('button', { name: '确认提现' }).isDisabled()).toBe(true)
  await lin.getByPlaceholder('请输入支付宝账号').fill('13800000001')
  await lin.getByRole('button', { name: '确认提现' }).click()
  await lin.getByRole('button', { name: '去设置' }).click()
  await lin.getByPlaceholder('输入支付密码').fill('012345')
  await lin.getByPlaceholder('确认支付密码').fill('012345')
  await lin.getByRole('checkbox').click()
  await lin.getByRole('button', { name: '确认', exact: true }).click()
  await at(lin, 'commission/CommissionPage')
  await lin.getByRole('button', { name: '确认提现' }).click()
  for (const key of '012345') await lin.getByRole('button', { name: key, exact: true }).last().click()
  await said(lin, '提现申请已提交')
  await top(lin).getByText('¥226.40', { exact: true }).waitFor()
  await top(lin).getByText('处理中').waitFor()
})
