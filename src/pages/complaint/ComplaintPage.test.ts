import { expect, test } from 'vitest'
import { topPage } from '@/host/pages'
import { openInPhone } from '../openInPhone'
import ComplaintPage from './ComplaintPage.vue'

test('what is written counts as unsaved on each step, and is given up only on the way off the page', async () => {
  const phone = await openInPhone(ComplaintPage, { type: 'user', id: 'gu' })
  await phone.tap('冒充他人')
  await phone.top().get('textarea').setValue('不是本人')
  expect(topPage()!.isUnsaved).toBe(true)
  await phone.tap('返回')
  expect(phone.screen.text()).not.toContain('修改还没有保存')
  await phone.tap('返回')
  expect(phone.screen.text()).toContain('修改还没有保存')
})
