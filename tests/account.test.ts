import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, CHEN, go, LIN, said, top, type Town } from './browser'
import { it } from './it'

/** one of Lin's */
const GROUP = '周末徒步小队'

/** A new window that says yes to the phone's questions. */
async function openPhone(town: Town, id = 'a') {
  const phone = await town.phone(id)
  // One question may follow another, and the last one fades away.
  await phone.addLocatorHandler(
    phone.getByText('由这部模拟手机的系统询问'),
    () =>
      phone
        .getByRole('button', { name: '允许' })
        .click({ timeout: 1000 })
        .catch(() => {}),
    { noWaitAfter: true },
  )
  return phone
}

async function askForCode(phone: Page, number: string) {
  await at(phone, 'login/LoginPage')
  await phone.getByLabel('手机号码').fill(number)
  const consent = phone.getByRole('checkbox', { name: '阅读并同意' })
  if (!(await consent.isChecked())) await consent.click()
  await phone.getByRole('button', { name: '获取验证码' }).click()
}

/** A tap on the SMS fills in the code, which signs in. */
async function signIn(phone: Page, number: string, first = 'chat/index') {
  await askForCode(phone, number)
  await phone.getByRole('button', { name: `发给 ${number}` }).click()
  await at(phone, first)
}

async function signOut(phone: Page) {
  await go(phone, 'settings/Settings')
  await phone.getByRole('button', { name: '退出登录' }).click()
  await phone.getByRole('button', { name: '确定' }).click()
  await at(phone, 'login/LoginPage')
}

/** All that the phone keeps, as text. */
function storedOn(phone: Page): Promise<string> {
  return phone.evaluate(async () => {
    const ended = (request: IDBRequest) =>
      new Promise<any>((done, fail) =>
        Object.assign(request, { onsuccess: () => done(request.result), onerror: fail }),
      )
    const name = `phone-${new URLSearchParams(location.search).get('phone')}`
    const values = (await ended(indexedDB.open(name))).transaction('values').objectStore('values')
    const all = await Promise.all([ended(values.getAllKeys()), ended(values.getAll())])
    return JSON.stringify([all, { ...localStorage }])
  })
}

it('shows somebody new what a link leads to, as soon as they have signed in', async ({ town }) => {
  const phone = await openPhone(town)
  await at(phone, 'login/LoginPage')
  for (const [link, number, page, words] of [
    ['topic.html?topicId=1', '13900000011', 'bar/BarDetail', '周六走香八拉，还差两个人'],
    ['bar.html?barId=1', '13900000012', 'bar/BarHome', '加入贴吧'],
  ] as const) {
    await phone.goto(`${town.url}/share/${link}`)
    await phone.getByText('在 Tessaly 中打开').click()
    await signIn(phone, number, page)
    await top(phone).getByText(words).waitFor()
    await signOut(phone)
  }
})

it('signs in by SMS and stays in; the next person finds nothing of the one before', async ({ town }) => {
  const phone = await openPhone(town)
  await signIn(phone, LIN)
  await phone.getByText(GROUP).first().waitFor()
  await phone.reload()
  await phone.getByText(GROUP).first().waitFor()
  expect(await storedOn(phone)).toContain('lin:')

  // Browsers close what the app has opened, as in the background.
  await phone.evaluate(() => {
    const { transaction } = IDBDatabase.prototype
    IDBDatabase.prototype.transaction = function (...asked) {
      IDBDatabase.prototype.transaction = transaction
      this.close()
      return transaction.apply(this, asked)
    }
  })
  await signOut(phone)
  await signIn(phone, '13912345678')
  await go(phone, 'me/MePage')
  await phone.getByText('Veyra号').waitFor()
  expect(await phone.getByText(/林晓雨|周末徒步小队/).count()).toBe(0)
  expect(await storedOn(phone)).not.toMatch(/lin:|周末徒步小队/)
})

it('sets a password, signs in with it, and closes the account', async ({ town }) => {
  const phone = await openPhone(town)
  await signIn(phone, CHEN)
  await go(phone, 'settings/AccountSecurity')
  await phone.getByText('138****0002').waitFor()
  await phone.getByText('修改密码').click()
  await phone.getByLabel('新密码').fill('correct horse')
  await phone.getByLabel('确认密码').fill('correct horse')
  await phone.getByRole('button', { name: '获取验证码' }).click()
  await phone.getByRole('button', { name: `发给 ${CHEN}` }).click()
  await phone.getByRole('button', { name: '确认修改' }).click()
  await at(phone, 'settings/AccountSecurity')
  await signOut(phone)

  await phone.getByLabel('手机号码').fill(CHEN)
  await phone.getByRole('button', { name: '密码登录' }).click()
  await phone.getByLabel('密码').fill('wrong horse')
  await phone.getByLabel('密码').press('Enter')
  await said(phone, '手机号或密码错误')
  await phone.getByLabel('密码').fill('correct horse')
  await phone.getByLabel('密码').press('Enter')
  await at(phone, 'chat/index')

  await go(phone, 'settings/CancelAccount')
  await phone.getByRole('checkbox').click()
  await phone.getByRole('button', { name: '注销账号' }).click()
  await phone.getByRole('button', { name: '确认注销' }).click()
  await said(phone, '注销成功')
  await at(phone, 'login/LoginPage')
})

it('signs off the older phone of the same system once, and lets another system be', async ({ town }) => {
  const android = await openPhone(town, 'b')
  await signIn(android, LIN)
  const iphone = await openPhone(town, 'c')
  await iphone.evaluate(() => localStorage.setItem('phone:c', JSON.stringify({ platform: 'ios' })))
  await iphone.reload()
  await signIn(iphone, LIN)

  await android.bringToFront()
  await android.getByText(GROUP).first().click()
  await android.getByRole('textbox', { name: '消息' }).fill('只写了一半')
  await go(android, 'settings/Settings')
  await android.getByRole('button', { name: '退出登录' }).click()

  const newer = await openPhone(town, 'd')
  await signIn(newer, LIN)
  await android.bringToFront()
  await at(android, 'login/LoginPage')
  // What was asked and written last is gone with its user.
  expect(await storedOn(android)).not.toContain('只写了一半')
  expect(await android.getByRole('dialog').innerText()).toMatch(/^你的账号已在另一部手机上登录\s+知道了$/)
  await android.getByRole('button', { name: '知道了' }).click()
  await android.reload()
  await at(android, 'login/LoginPage')
  expect(await android.getByRole('dialog').count()).toBe(0)
  for (const phone of [iphone, newer]) {
    await go(phone, 'me/MePage')
    await top(phone).getByText('林晓雨').first().waitFor()
  }
})

it('says what is wrong with a code or the network, and stays usable', async ({ town }) => {
  const phone = await openPhone(town, 'e')
  await phone.route('**/auth/**', (route) => route.abort())
  await askForCode(phone, LIN)
  await said(phone, '网络请求失败')
  await phone.unroute('**/auth/**')

  await phone.getByRole('button', { name: '获取验证码', exact: true }).click()
  const sms = phone.getByRole('button', { name: `发给 ${LIN}` })
  const right = /验证码 (\d{4})/.exec(await sms.innerText())![1]!
  const wrong = right === '0000' ? '1111' : '0000'
  const field = phone.getByLabel('短信验证码')
  for (let i = 0; i < 5; i++) {
    await field.fill(wrong)
    await phone.waitForFunction(() => document.activeElement?.ariaLabel === '短信验证码')
    expect(await field.inputValue()).toBe('')
  }
  await said(phone, '验证码错误次数过多，请重新获取')
  expect(await phone.getByRole('button', { name: /获取验证码\(\d+\)/ }).isDisabled()).toBe(true)
})

it('signs in with the number of the SIM card by one tap, and with another one by SMS', async ({ town }) => {
  const phone = await openPhone(town)
  await phone.setViewportSize({ width: 1100, height: 900 })
  await at(phone, 'login/LoginPage')
  await phone.getByText('SIM 卡', { exact: true }).click()
  await phone.getByLabel('换成').selectOption(LIN)
  const number = phone.getByText('138 **** 0001')
  await number.waitFor()
  const signInByCard = phone.getByRole('button', { name: '本机号码一键登录' }).last()
  const yes = phone.getByRole('button', { name: '同意并继续' })
  await signInByCard.click()
  // The phone's back ends what is on top: the agreement, then the question.
  await phone.getByRole('button', { name: '《用户服务协议》' }).last().click()
  await phone.getByRole('heading', { name: '用户服务协议' }).waitFor()
  await phone.goBack()
  await phone.getByRole('heading', { name: '用户服务协议' }).waitFor({ state: 'detached' })
  await yes.waitFor()
  await phone.goBack()
  await yes.waitFor({ state: 'detached' })
  await signInByCard.click()
  await yes.click()
  await at(phone, 'chat/index')
  await phone.getByText(GROUP).first().waitFor()
  await number.waitFor({ state: 'detached' })

  await signOut(phone)
  await phone.getByRole('button', { name: '其他手机号登录' }).click()
  await number.waitFor({ state: 'detached' })
  await signIn(phone, CHEN)
})
