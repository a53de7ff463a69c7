import { appVersion } from '@/base/version'
import { _get, _post, type Envelope, type Page } from './core'
import { once } from './once'

interface Said {
  id: string
  content: string
  /** addresses of pictures, or of one film */
  url: string[]
  createTime: string
}

/** What a user has to say to the people behind the app. */
export interface Feedback extends Said {
  replyCount: number
}

export interface FeedbackReply extends Said {
  /** "admin" for the operators */
  userId: string
  isAdmin: boolean
}

interface Paging {
  pageNo: number
  pageSize: number
}

export const feedbackApi = {
  submitFeedback: once((said: { content: string; url: string[] }) =>
    _post('/feedback', { ...said, version: appVersion }),
  ),

  /** One's own, the oldest first. */
  getFeedbackList: (query: Paging): Promise<Envelope<Page<Feedback>>> => _get('/feedback/list', query),

  /** The oldest first. */
  getFeedbackReplyList: (query: Paging & { feedbackId: string }): Promise<Envelope<FeedbackReply[]>> =>
    _get('/feedback/reply/list', query),

  submitFeedbackReply: once((reply: { feedbackId: string; content: string; url: string[] }) =>
    _post('/feedback/reply/save', reply),
  ),
}
