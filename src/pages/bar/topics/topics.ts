import type { Topic } from '@/api'
import { barsApi } from '@/api/bars'
import { Config } from '@/base/config'
import { isGone } from '@/base/isGone'
import type { PagedList } from '@/components/lists/usePagedList'
import { isVideo, posterOf } from '@/components/posts/media'
import type { SharedPage } from '@/components/posts/ShareSheet.vue'
import { useLike } from '@/components/posts/useLike'
import { useEvent } from '@/components/useEvent'
import { appEvents, openPage, pageUrl } from '@/host'

declare global {
  interface AppEvents {
    /** with the bar's id */
    barPostPublished: [barId: string]
    topicLikeChanged: [{ topicId: string; hasLike: boolean; likeNum: number }]
    /** with the topic's id */
    postDeleted: [topicId: string, barId?: string]
    /** it was answered here, or passed on */
    topicChanged: [topicId: string, now: Partial<Topic>]
  }
}

/** Likes a topic, or likes it no more; other lists that show it hear of it. */
export function useTopicLike() {
  const send = ({ id }: Topic) =>
    barsApi.likeTopic({ topicId: id }).catch((error) => {
      if (isGone(error)) appEvents.emit('postDeleted', id)
      throw error
    })
  const like = useLike(send, { on: 'hasLike', count: 'likeNum' })
  return async (topic: Topic) => {
    await like(topic)
    const { id: topicId, hasLike, likeNum } = topic
    appEvents.emit('topicLikeChanged', { topicId, hasLike, likeNum })
  }
}

/** Keeps a list of topics in step with what happens to them on the pages above it. */
export function keepTopics(list: PagedList<Topic>) {
  const change = (topicId: string, now: Partial<Topic>) =>
    Object.assign(list.rows.find(({ id }) => id === topicId) ?? {}, now)
  useEvent(appEvents, 'topicLikeChanged', ({ topicId, ...now }) => void change(topicId, now))
  useEvent(appEvents, 'topicChanged', (topicId, now) => void change(topicId, now))
  useEvent(appEvents, 'postDeleted', (topicId) => list.remove(({ id }) => id === topicId))
  useEvent(appEvents, 'authorHidden', (userId) =>
    list.remove(({ simpleUserInfo }) => simpleUserInfo.userId === userId),
  )
}

/** Counts that a topic was passed on. */
export async function countShare({ id }: Topic) {
  const shared = await barsApi.sharePost({ topicId: id }).catch(() => undefined)
  if (shared) appEvents.emit('topicChanged', id, { shareNum: shared.count })
}

/** The page that others see of a topic. */
export function sharedTopic({ id, title, content, url: [first = ''], simpleUserInfo }: Topic): SharedPage {
  return {
    title,
    summary: content.slice(0, 100),
    href: `${Config.SHARE_URL}/share/topic.html?topicId=${id}`,
    imageUrl: (isVideo(first) ? posterOf(first) : first) || simpleUserInfo.avatar || '/static/logo.png',
  }
}

let opened: Topic | undefined

/** What the list before has shown of a topic: its page begins with that. */
export const topicFromList = (id: string) => (opened?.id === id ? { ...opened } : undefined)

export function openTopic(topic: Topic, from: 'BarHome' | 'MyBarHome', showComment?: 'true') {
  opened = topic
  return openPage(pageUrl('/pages/bar/BarDetail', { topicId: topic.id, showComment, from }))
}
