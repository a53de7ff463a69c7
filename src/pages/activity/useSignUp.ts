import type { ActivityRecord } from '@/api'
import { activityApi } from '@/api/activities'
import { useSubmit } from '@/components/forms/useSubmit'
import { confirm, toast, useOnTop } from '@/host'
import { tellChange } from './changes'
import { changedTerms } from './facts'
import { joinState, waitingText } from './joinState'

/** Signs up for an activity as its user has read it, or has agreed to it since. */
export function useSignUp(activity: ActivityRecord) {
  /** The page itself follows each change, also while nobody looks. */
  let read = activity
  const isOnTop = useOnTop()

  /** Whether they want to come on the terms of now. */
  async function agrees(): Promise<boolean> {
    const newest = await tellChange(read.id)
    if (!joinState(newest).canJoin) {
      toast('无法报名此活动')
      return false
    }
    const changed = changedTerms(read, newest)
    if (!changed.length) {
      read = newest
      return true
    }
    if (!isOnTop()) return false
    const content = changed.map(([label, value]) => `${label}: ${value || '无'}`).join('\n')
    if (!(await confirm({ title: '活动已更改', content, confirmText: '仍要报名' }))) return false
    read = newest
    return agrees()
  }

  return useSubmit(
    async () => {
      if (!(await agrees())) return
      const { id: activityId, version } = read
      await activityApi.joinActivity({ activityId, message: '我想参加这个活动', version })
      const joined = await tellChange(read.id).catch(() => undefined)
      toast(['报名成功', joined && waitingText(joined)].filter(Boolean).join('\n'), { icon: 'success' })
    },
    { failed: '报名失败' },
  )
}
