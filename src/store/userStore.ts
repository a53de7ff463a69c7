import { shallowReactive } from 'vue'
import { appServerApi, type OwnProfile, type ProfileChanges } from '@/api'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { getStorageItem } from '@/base/storage'

const state = shallowReactive({ userInfo: null as OwnProfile | null })
session.attach({ end: () => void (state.userInfo = null) })

/** The signed-in user's profile on the app server. */
export const userStore = {
  state,

  /** The profile as last known, which shows at once, or from the server; nothing when it can't be had. */
  async getUserInfo(refresh = false): Promise<OwnProfile | undefined> {
    const known: OwnProfile | null = getStorageItem('userInfo')
    if (known?.userId) {
      state.userInfo = known
      if (!refresh) return known
    }
    try {
      return (state.userInfo = await appServerApi.getUserInfo(refresh))
    } catch (error) {
      logAt('error', __AT__, '获取用户信息失败:', error)
    }
  },

  /** Saves the fields that were changed; fails when the server doesn't take them. */
  async completeUserInfo(profile: ProfileChanges) {
    await appServerApi.completeUserInfo(profile)
    state.userInfo = getStorageItem('userInfo')
    return true
  },
}
