import { shallowReactive } from 'vue'
import { appServerApi, type SeenProfile } from '@/api'
import { session } from '@/base/session'

const known = shallowReactive(new Map<string, SeenProfile>())
session.attach({ end: () => known.clear() })

/** People's profiles as the app server told them last, so that a page shows them at once. */
export const profiles = {
  get: (userId: string) => known.get(userId),

  async load(userId: string) {
    known.set(userId, await appServerApi.getOtherUserInfo(userId))
  },

  change(userId: string, changes: Partial<SeenProfile>) {
    const profile = known.get(userId)
    if (profile) known.set(userId, { ...profile, ...changes })
  },
}
