import { nextTick, type Ref, ref } from 'vue'
import type { Floor, FloorOrder, Topic } from '@/api'
import { barsApi } from '@/api/bars'
import { withRest } from '@/api/talk'
import { usePagedList } from '@/components/lists/usePagedList'
import { useEvent } from '@/components/useEvent'
import { cvk } from '@/cvk'
import { appEvents } from '@/host'

/** What has been answered to a topic, in an order that the reader chooses. */
export function useFloors(topicId: string, topic: Ref<Topic | undefined>) {
  const order = ref<FloorOrder>('0')
  const list = usePagedList(barsApi.getAllFollowUps, () => ({ topicId, order: order.value }), {
    keeps: ({ comments }, now) => ({
      comments: { ...comments, result: withRest(now.comments.result, now.commentNum, comments.result) },
    }),
  })

  // Blocked on a page above: what they said goes, and the reader's place stays.
  useEvent(appEvents, 'authorHidden', (userId) => {
    if (!cvk.isBlackListed(userId)) return
    const isTheirs = ({ simpleUserInfo }: Pick<Floor, 'simpleUserInfo'>) => simpleUserInfo.userId === userId
    list.remove(isTheirs)
    for (const floor of list.rows) {
      const left = floor.comments.result.filter((reply) => !isTheirs(reply))
      floor.commentNum -= floor.comments.result.length - left.length
      floor.comments.result = left
    }
  })

  function count(change: number) {
    if (!topic.value) return
    topic.value.floorNum += change
    appEvents.emit('topicChanged', topicId, { floorNum: topic.value.floorNum })
  }

  return {
    order,
    list,
    /** The user has answered the topic. */
    async add(floor: Floor) {
      if (order.value === '3' && topic.value?.simpleUserInfo.userId !== cvk.getUserId()) {
        // Only the author's answers show there.
        order.value = '1'
        await nextTick()
      }
      const shown = list.add(floor, order.value !== '1')
      if (shown === floor) count(1)
      return shown
    },
    /** An answer is gone. */
    drop(floor: Floor) {
      list.remove(({ id }) => id === floor.id)
      count(-1)
    },
  }
}

export type Floors = ReturnType<typeof useFloors>
