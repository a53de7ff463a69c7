import { reactive, shallowReactive, shallowRef } from 'vue'
import type { Moment, MomentComment, NewMoment, Page } from '@/api'
import { momentsApi } from '@/api/moments'
import { readTalk } from '@/api/talk'
import { upToDate } from '@/api/upToDate'
import { isGone } from '@/base/isGone'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'

/** Posts by their ids. Each exists once, so that what happens to one shows wherever it stands. */
const known = shallowReactive(new Map<number, Moment>())
/** deleted, or not for the user any more: what pages have stored of them counts no longer */
const gone = new Set<number>()
/** the one that the user has published last */
const newest = shallowRef<Moment>()

session.attach({
  end() {
    known.clear()
    gone.clear()
    newest.value = undefined
  },
})

function drop(id: number) {
  const author = known.get(id)?.userInfo.userId
  known.delete(id)
  gone.add(id)
  keep(id, author)
}

/** What pages keep for the next start follows what the user does. */
function keep(id: number, author = known.get(id)?.userInfo.userId) {
  for (const key of ['moments_cache', 'sights_cache', `moments_cache_${author}`] as const) {
    const kept = getStorageItem(key)
    if (!kept?.some((post) => post.id === id)) continue
    setStorageItem(
      key,
      kept.flatMap((post) => (post.id === id ? (known.get(id) ?? []) : post)),
    )
  }
}

/** Something done to a post, which may be gone by now. */
async function write<Answer>(id: number, send: () => Promise<Answer>): Promise<Answer> {
  try {
    const answer = await send()
    // Whoever sent it shows it first.
    setTimeout(() => keep(id))
    return answer
  } catch (error) {
    if (isGone(error)) drop(id)
    throw error
  }
}

/** Comments as they are now, with later ones that were there already. Each stays where the user has seen it. */
function renewed({ result, total }: Page<MomentComment>, shown: MomentComment[] = []) {
  const end = result.length < total ? result.at(-1)!.id : Infinity
  const now = new Map(result.map((comment) => [comment.id, comment]))
  const there = shown.flatMap((comment) => now.get(comment.id) ?? (comment.id > end ? comment : []))
  return { result: [...new Set([...there, ...now.values()])], total }
}

function take(post: Moment): number {
  const shown = known.get(post.id)
  const comments = renewed(post.comments, shown?.comments.result)
  if (!shown) known.set(post.id, reactive(post))
  else if (JSON.stringify(shown) !== JSON.stringify({ ...post, comments })) {
    Object.assign(shown, post, { comments })
  }
  return post.id
}

const readComments = (momentId: number, wanted: number) =>
  readTalk(momentsApi.getMomentComments, { momentId }, wanted)

/** What friends post, as this phone knows it. Feeds and pages hold ids. */
export const moments = {
  get newest() {
    return newest.value
  },

  get: (id: number) => known.get(id),
  write,

  /** What the server says of them, in the order of the ids that come back. */
  take: (posts: Moment[]) => posts.map(take),

  /** What was stored some time ago; what is known by now stays. */
  takeOld: (posts: Moment[]) =>
    posts
      .filter(({ id }) => known.has(id) || !gone.has(id))
      .map((post) => (known.has(post.id) ? post.id : take(post))),

  /** The post as it is now, with as many comments as were read. One that is gone disappears from every page. */
  async load(id: number) {
    const read = known.get(id)?.comments.result.length ?? 0
    try {
      const post = await upToDate(async () => {
        const { data } = await momentsApi.getMomentDetail(id)
        const { result, total } = data.comments
        if (result.length < Math.min(read, total)) data.comments = await readComments(id, read)
        return data
      })
      take(post)
    } catch (error) {
      if (isGone(error)) drop(id)
      throw error
    }
  },

  async publish(made: NewMoment) {
    const post = await momentsApi.publishMoment(made)
    take(post)
    newest.value = known.get(post.id)
  },

  async remove(id: number) {
    await momentsApi.deleteMoment(id)
    drop(id)
  },

  /** Answers the comment as it stands there: sent again after its answer was lost, it may have come before. */
  async comment(made: { momentId: number; content: string; toUserId?: string }) {
    const said = write(made.momentId, () => momentsApi.publishMomentComment(made))
    const comment = await said.catch((error) => {
      // What it answers may be gone.
      if (made.toUserId) void moments.load(made.momentId).catch(() => {})
      throw error
    })
    const comments = known.get(made.momentId)?.comments
    const there = comments?.result.find(({ id }) => id === comment.id)
    if (!comments || there) return there
    comments.result.push(comment)
    comments.total++
    return comment
  },

  async loadComments(id: number) {
    const comments = await readComments(id, known.get(id)!.comments.result.length + 100)
    const post = known.get(id)
    if (post) post.comments = renewed(comments, post.comments.result)
  },

  async removeComment({ id, momentId }: MomentComment) {
    const forget = () => {
      const comments = known.get(momentId)?.comments
      if (!comments?.result.some((comment) => comment.id === id)) return
      comments.result = comments.result.filter((comment) => comment.id !== id)
      comments.total--
      keep(momentId)
    }
    try {
      await momentsApi.deleteComment(id)
    } catch (error) {
      if (isGone(error)) forget()
      throw error
    }
    forget()
  },
}
