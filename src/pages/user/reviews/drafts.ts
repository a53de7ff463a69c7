import { reactive } from 'vue'
import { session } from '@/base/session'
import type { PostMedia } from '@/components/posts/uploadMedia'

export const emptyReview = () => ({
  overallRating: 1,
  commentText: '',
  images: [] as PostMedia[],
  isHideName: false,
  靠谱: 5,
  热情: 5,
  能力: 5,
})

/** What was written about somebody and not sent yet outlives the page. */
const drafts = new Map<string, ReturnType<typeof emptyReview>>()
session.attach({ end: () => drafts.clear() })

export function draftFor(userId: string) {
  const draft = drafts.get(userId) ?? reactive(emptyReview())
  drafts.set(userId, draft)
  return draft
}
