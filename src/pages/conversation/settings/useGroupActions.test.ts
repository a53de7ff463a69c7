import { expect, test, vi } from 'vitest'
import { appServerApi, type GroupDetail } from '@/api'
import { NoAnswer } from '@/base/errors'
import type { Group } from '@/components/people/useGroup'
import { dismissQuestions, openQuestion } from '@/host/dialogs'
import { openInPhone } from '../../openInPhone'
import { useGroupActions } from './useGroupActions'

test.each([
  [9.9, '是否确认退出该群？此操作不可恢复。退出后，剩余的有效期作废，再次加入需要重新付费'],
  [0, '是否确认退出该群？此操作不可恢复'],
  [undefined, '是否确认退出该群？此操作不可恢复。如果是付费群，剩余的有效期作废，再次加入需要重新付费'],
])('who leaves a group that costs %s yuan is asked: %s', async (price, question) => {
  const ask = vi.spyOn(appServerApi, 'getGroupDetail')
  if (price === undefined) ask.mockRejectedValue(new NoAnswer())
  else ask.mockResolvedValue({ code: 200, msg: '', data: { price } as GroupDetail })
  let actions!: ReturnType<typeof useGroupActions>
  await openInPhone({
    setup() {
      actions = useGroupActions('g', { value: { isOwner: false } } as Group)
      return () => ''
    },
  })
  void actions.quit()
  await vi.waitFor(() => expect(openQuestion()?.content).toBe(question))
  dismissQuestions()
})
