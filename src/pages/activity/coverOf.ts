import type { ActivityRecord } from '@/api'

/** What stands for an activity in a list, and where it is passed on. */
export const coverOf = ({ images, cover }: Pick<ActivityRecord, 'images' | 'cover'>) =>
  images[0] ?? (cover || '/static/image/default-activity.png')
