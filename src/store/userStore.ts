import { shallowReactive } from 'vue'
import { account, type OwnProfile, type ProfileChanges } from '@/api/account'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'

declare global {
  interface StorageItems {
    userInfo: OwnProfile
  }
}

const state = shallowReactive({ userInfo: null as OwnProfile | null })
let saves = 0

session.attach({
  begin: () => void (state.userInfo = getStorageItem('userInfo')),
  end: () => void (state.userInfo = null),
})

function keep(profile: OwnProfile) {
  state.userInfo = profile
  setStorageItem('userInfo', profile)
}

/**
 * The signed-in user's profile on the app server, and the one place where the phone keeps it. `state` has it as last
 * known from the start, and follows what other phones change.
 */
export const userStore = {
  state,

  /** Nothing when it isn't known and the server can't be asked; `refresh` asks in any case. */
  async getUserInfo(refresh = false): Promise<OwnProfile | undefined> {
    if (state.userInfo && !refresh) return state.userInfo
    const before = saves
    try {
      const profile = await account.getUserInfo()
      // An answer from before a save would take it back.
      if (before === saves) keep(profile)
      return state.userInfo ?? profile
    } catch (error) {
      logAt('error', __AT__, '获取用户信息失败:', error)
    }
  },

  /** Saves the fields that were changed, and no others; fails when the server doesn't take them. */
  async completeUserInfo(changes: ProfileChanges) {
    await account.completeUserInfo(changes)
    saves++
    if (state.userInfo) keep({ ...state.userInfo, ...changes })
    return true
  },

  async changeCover(cover: string) {
    await account.setMomentCover(cover)
    saves++
    if (state.userInfo) keep({ ...state.userInfo, cover })
  },
}
