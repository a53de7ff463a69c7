import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { appServerApi, type GroupDetail } from '@/api'
import type { Group } from '@/components/people/useGroup'
import { openPage } from '@/host'
import { dismissQuestions, openQuestion } from '@/host/dialogs'
import { openInPhone } from '../../openInPhone'
import { useGroupActions } from './useGroupActions'

test.each([
  [9.9, '是否确认退出该群？此操作不可恢复。退出后，剩余的有效期作废，再次加入需要重新付费'],
  [0, '是否确认退出该群？此操作不可恢复'],
])('who leaves a group that costs %d yuan is asked: %s', async (price, question) => {
  const data = { price } as GroupDetail
  vi.spyOn(appServerApi, 'getGroupDetail').mockResolvedValue({ code: 200, msg: '', data })
  await openInPhone({ render: () => '' })
  void useGroupActions('g', { value: { isOwner: false } } as Group).quit()
  await flushPromises()
  expect(openQuestion()!.content).toBe(question)
  dismissQuestions()
  void useGroupActions('g', { value: { isOwner: false } } as Group).quit()
  await openPage('/pages/settings/AboutUs')
  expect(openQuestion()).toBeUndefined()
})
