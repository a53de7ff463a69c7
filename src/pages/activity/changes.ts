import type { ActivityRecord } from '@/api'
import { activityApi } from '@/api/activities'
import type { PagedList } from '@/components/lists/usePagedList'
import { useEvent } from '@/components/useEvent'
import { appEvents } from '@/host'

declare global {
  interface PageQueries {
    '/pages/activity/ActivityDetailPage': { id: number }
    /** `id`, with the mode "edit": the activity to change */
    '/pages/activity/ActivityPublishPage': { id?: number; mode?: 'edit' }
  }
  interface AppEvents {
    activityChanged: [activity: ActivityRecord]
  }
}

/** Has the lists below follow what was done with an activity. */
export async function tellChange(id: number): Promise<ActivityRecord> {
  const { data } = await activityApi.getActivityDetail({ id })
  appEvents.emit('activityChanged', data)
  return data
}

export function followChanges(list: PagedList<ActivityRecord>) {
  useEvent(appEvents, 'activityChanged', (activity) => {
    const row = list.rows.find(({ id }) => id === activity.id)
    if (row) Object.assign(row, activity)
  })
}
