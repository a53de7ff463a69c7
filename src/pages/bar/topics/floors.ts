import { ref } from 'vue'
import type { Floor, FloorOrder } from '@/api'
import { barsApi } from '@/api/bars'
import { usePagedList } from '@/components/lists/usePagedList'
import { useEvent } from '@/components/useEvent'
import { cvk } from '@/cvk'
import { appEvents } from '@/host'

/** What has been answered to a topic, in an order that the reader chooses. */
export function useFloors(topicId: string) {
  const order = ref<FloorOrder>('0')
  const list = usePagedList(barsApi.getAllFollowUps, () => ({ topicId, order: order.value }))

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
  return { order, list }
}
