import { expect, test, vi } from 'vitest'
import { appServerApi, type Review } from '@/api'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import Comment from './Comment.vue'
import ReviewForm from './reviews/ReviewForm.vue'

test('an answer that was begun is still there when the page opens again', async () => {
  installImDouble({ getUserId: () => 'lin' })
  const review = { id: '7', content: '靠谱', url: [], score: 1, user: { displayName: '苏禾' } }
  const data = { result: [review as unknown as Review], total: 1 }
  vi.spyOn(appServerApi, 'getUserCommentList').mockResolvedValue({ code: 200, msg: '', data })
  const answer = async () => {
    const phone = await openInPhone(Comment, { userId: 'lin' })
    await phone.top().get('[aria-label^="回复"]').trigger('click')
    return phone.top().get<HTMLTextAreaElement>('textarea')
  }
  await (await answer()).setValue('那天风很大')
  expect((await answer()).element.value).toBe('那天风很大')
})

test.each(['全部', '好评'])(
  'a review that was written from “%s” has all of them asked for, once',
  async (kind) => {
    installImDouble({ getUserId: () => 'lin' })
    const ask = vi.spyOn(appServerApi, 'getUserCommentList')
    ask.mockResolvedValue({ code: 200, msg: '', data: { result: [], total: 0 } })
    const phone = await openInPhone(Comment, { userId: 'gu' })
    const tabs = phone.top().findAll('[role=tab]')
    await tabs.find((tab) => tab.text() === kind)!.trigger('click')
    await phone.settled()
    ask.mockClear()
    phone.screen.getComponent(ReviewForm).vm.$emit('written')
    await phone.settled()
    expect(ask.mock.calls.map(([{ score }]) => score)).toEqual([undefined])
  },
)
