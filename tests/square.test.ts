import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, go, said, tap, top } from './browser'
import { open, write } from './chatSteps'
import { it } from './it'

const row = (phone: Page, name: string) => top(phone).getByRole('article').filter({ hasText: name })

it('lets somebody in who asked, calls them something and hands the group over; all phones follow', async ({
  gu,
  mia,
  lin,
  chen,
}) => {
  await go(gu, 'group/GroupSettings?groupId=hike')
  await top(gu).getByRole('switch', { name: '群聊邀请确认' }).click()
  await top(gu).getByText('待审批申请').waitFor()
  await go(mia, 'group/GroupDetailPage?groupId=hike')
  await tap(mia, '立即加入')
  await said(mia, '申请已提交，等待审核')
  await top(mia).getByRole('button', { name: '已申请，等待审核' }).waitFor()

  await gu.bringToFront()
  await top(gu).getByText('待审批申请').click()
  await tap(gu, '拒绝')
  await tap(gu, '直接拒绝')
  await top(gu).getByText('已拒绝', { exact: true }).waitFor()
  await go(mia, 'group/GroupDetailPage?groupId=hike')
  await top(mia).getByText('群主拒绝了您的申请').waitFor()
  await tap(mia, '立即加入')
  await top(mia).getByRole('button', { name: '已申请，等待审核' }).waitFor()

  await gu.bringToFront()
  await tap(gu, '返回')
  await top(gu).getByText('待审批申请').click()
  await top(gu).getByRole('article').filter({ hasText: 'Mia' }).getByRole('button', { name: '通过' }).click()
  await top(gu).getByText('已通过', { exact: true }).waitFor()
  await mia.bringToFront()
  await tap(mia, '进入聊天')
  await write(mia, '大家好，我是 Mia')
  await tap(mia, '聊天信息')
  await open(lin, '周末徒步小队')
  const speaker = top(lin).getByRole('log').getByText('Mia', { exact: true })
  await speaker.waitFor()

  await go(gu, 'group/GroupRoleSettings?groupId=hike')
  await top(gu).getByRole('button', { name: '领队(1)' }).click()
  await at(gu, 'group/GroupMemberList')
  await top(gu).getByRole('button', { name: '新增' }).click()
  await gu.getByRole('checkbox', { name: 'Mia' }).click()
  await tap(gu, '确定(1)')
  await top(gu).getByRole('button', { name: '领队(2)' }).waitFor()
  await lin.bringToFront()
  await speaker.locator('..').getByText('领队').waitFor()
  await top(mia).locator('.van-cell', { hasText: '我在群内的身份' }).getByText('领队').waitFor()

  await go(chen, 'group/GroupSettings?groupId=hike')
  expect(await top(chen).getByText('群主管理权转让').count()).toBe(0)
  await go(gu, 'group/GroupSettings?groupId=hike')
  await top(gu).getByText('群主管理权转让').click()
  await top(gu).getByText('陈一舟').click()
  await tap(gu, '确定')
  await chen.bringToFront()
  await top(chen).getByText('群主管理权转让').waitFor()
  await at(gu, 'group/GroupSettings')
  await top(gu).getByText('群主管理权转让').waitFor({ state: 'detached' })
})

it('joins for a fee once it is paid, and the owner has the money; a free group hears a greeting', async ({
  lin,
  wang,
}) => {
  await lin.bringToFront()
  await tap(lin, '兴趣群组')
  await tap(lin, '允许')
  await tap(lin, '美食')
  const lessons = row(lin, '王大勇的家常菜课')
  await lessons.getByRole('button', { name: '加入' }).click()
  await tap(lin, '立即加入 ¥9.9')
  await tap(lin, '确认支付')
  await tap(lin, '取消支付')
  await said(lin, '支付失败')
  expect(await lessons.getByText('已加入').count()).toBe(0)
  await tap(lin, '确认支付')
  await lin.getByText('9.90').waitFor()
  await tap(lin, '确认支付')
  await lessons.getByText('已加入').waitFor()
  await go(wang, 'wallet/balance')
  await top(wang).getByText('9.9').first().waitFor()

  await lin.bringToFront()
  await tap(lin, '读书')
  await row(lin, '慢读会').getByRole('button', { name: '加入' }).click()
  await tap(lin, '立即加入')
  await row(lin, '慢读会').getByText('已加入').waitFor()
  await row(lin, '慢读会').click()
  await top(lin).getByText('📍 群组分类：读书').waitFor()
})
