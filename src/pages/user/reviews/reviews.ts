import { appServerApi, type Review } from '@/api'

declare global {
  interface StorageItems {
    /** the review whose own page is open */
    curUserComment: Review
  }
}

/** The verdicts, with their faces. */
export const verdicts = [
  { score: -1, name: '差评', face: 'mood-sad' },
  { score: 0, name: '中评', face: 'mood-neutral' },
  { score: 1, name: '好评', face: 'mood-smile' },
] as const

export const verdictOf = ({ score }: Review) => verdicts.find((one) => one.score === score) ?? verdicts[1]

/** To the minute, with its day. */
export const timeOf = ({ createTime }: { createTime: string }) => createTime?.slice(0, 16) || '刚刚'

export const replyTo = (review: Review, content: string) =>
  appServerApi.replyComment({ parentId: review.id, content })

export const likeIt = ({ id }: { id: string }) => appServerApi.likeComment({ commentId: id })
