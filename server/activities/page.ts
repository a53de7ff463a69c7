import type { ActivityStatus } from '../../src/api'
import { whole } from '../base/checks'
import { servePage } from '../base/sharePage'
import { timeText } from '../base/timeText'
import type { Feature } from '../context'
import { activityShown, findActivity } from './reading'

const over: Partial<Record<ActivityStatus, string>> = { cancelled: '（已取消）', ended: '（已结束）' }

/** What somebody without the app sees of an activity that was passed on to them. */
export const activityPages: Feature = {
  name: 'activityPages',
  serve(app, { db }) {
    servePage(app, '/activity.html', 'activityId', whole, (id) => {
      const plan = activityShown(db, '', findActivity(db, '', id))
      const facts = [
        plan.content,
        `集合地点：${plan.meetingAddress}`,
        (plan.startAt ? `开始时间：${timeText(plan.startAt)}` : '长期活动') + (over[plan.status] ?? ''),
        `已报名${plan.currentParticipants}人，共${plan.maxParticipants}人`,
      ]
      return [
        plan.title,
        `${plan.categoryName} · ${plan.creator.displayName}`,
        facts.join('\n\n'),
        `activity/ActivityDetailPage?id=${id}`,
      ]
    })
  },
}
