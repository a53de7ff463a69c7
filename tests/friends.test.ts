import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { at, go, LIN, openTown } from './browser'

const NEWCOMER = '13900000001'

let town: Awaited<ReturnType<typeof openTown>>
let lin: Page
let new_: Page
beforeAll(async () => {
  town = await openTown()
  lin = await town.phoneOf(LIN, 'a')
  new_ = await town.phoneOf(NEWCOMER, 'b')
})
afterAll(() => town.close())

const top = (phone: Page) => phone.locator('.page:not([inert])')

it('finds somebody by number and becomes friends, with a reason, an alias and a group', async () => {
  await go(new_, 'contact/SearchUserPage')
  await top(new_).getByPlaceholder('账号/手机号').fill('13800000000')
  await new_.keyboard.press('Enter')
  await top(new_).getByText('很遗憾该用户不存在').waitFor()
  await top(new_).getByPlaceholder('账号/手机号').fill(LIN)
  await new_.keyboard.press('Enter')
  await top(new_).getByRole('button', { name: '林晓雨' }).click()
  await at(new_, 'contact/UserDetailPage')
  await top(new_).getByRole('button', { name: '关注', exact: true }).click()
  await top(new_).getByRole('button', { name: '已关注' }).waitFor()

  const ask = async () => {
    await top(new_).getByRole('button', { name: '添加好友' }).click()
    await top(new_).getByLabel('发送添加好友申请').fill('我们在山上见过')
    await top(new_).getByLabel('设置备注').fill('小雨')
  }
  await ask()
  await top(new_).getByRole('button', { name: '设置分组' }).click()
  await top(new_).getByText('新建分组').click()
  await top(new_).getByPlaceholder('请输入分组名称').fill('山友')
  await new_.keyboard.press('Enter')
  await top(new_).getByRole('radio', { name: '山友', checked: true }).waitFor()
  await top(new_).getByRole('button', { name: '完成' }).click()
  await top(new_).getByRole('button', { name: '设置分组 山友' }).waitFor()
  await top(new_).getByRole('button', { name: '发送' }).click()
  await at(new_, 'contact/UserDetailPage')

  await ask()
  await top(new_).getByRole('button', { name: '发送' }).click()
  await new_.getByText('已发送过好友请求').waitFor()

  await top(lin).getByRole('tab', { name: /关系/ }).click()
  await top(lin).getByRole('button', { name: '新的朋友 3' }).click()
  const request = top(lin).getByRole('listitem').filter({ hasText: '我们在山上见过' })
  await request.getByRole('button', { name: '添加' }).click()
  await top(lin).getByRole('button', { name: '发起会话' }).click()
  await top(lin).getByText('我们在山上见过').waitFor()

  await go(new_, 'contact/UserDetailPage?userId=lin')
  await top(new_).getByRole('heading', { name: '小雨' }).waitFor()
  await top(new_).getByText('山友').waitFor()
  await top(new_).getByRole('button', { name: '发起会话' }).click()
  await top(new_).getByText('我们在山上见过').waitFor()
  expect(await top(new_).getByText('添加好友可畅聊').count()).toBe(0)
})
