import { appServerApi, once, type Review } from '@/api'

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

const reply = once(appServerApi.replyComment)
export const replyTo = (review: Review, content: string) => reply({ parentId: review.id, content })

const like = once(appServerApi.likeComment)
export const likeIt = ({ id }: { id: string }) => like({ commentId: id })
