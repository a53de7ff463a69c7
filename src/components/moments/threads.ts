import type { MomentComment } from '@/api'

/** A comment, with what was answered in the talk that it began. */
export interface Thread {
  comment: MomentComment
  replies: MomentComment[]
}

/**
 * Comments as talks, each of them once: an answer stands in the talk in which the person answered has spoken last
 * before; where they haven't, it begins a talk of its own.
 */
export function threadsOf(comments: MomentComment[]): Thread[] {
  const threads: Thread[] = []
  const spokeLast = new Map<string, Thread>()
  for (const comment of comments) {
    let thread = comment.toUser?.userId ? spokeLast.get(comment.toUser.userId) : undefined
    if (thread) thread.replies.push(comment)
    else threads.push((thread = { comment, replies: [] }))
    spokeLast.set(comment.sendUser.userId, thread)
  }
  return threads
}
