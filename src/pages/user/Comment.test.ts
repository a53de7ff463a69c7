import { expect, test, vi } from 'vitest'
import { appServerApi, type Review } from '@/api'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import Comment from './Comment.vue'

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
