import { AppError } from '@/base/errors'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { _get, _post } from './core'

/** What anybody may see of a user; a text that was never filled in is empty. */
export interface Profile {
  userId: string
  /** the public user number */
  veyraId: string
  displayName: string
  avatar: string
  /** 1 male, 2 female, 0 not told */
  gender: number
  cover: string
  signature: string
  city: string
  school: string
  /** labels, with commas between them */
  tags: string
}

/** Somebody's profile as another user sees it, with what people did. */
export interface SeenProfile extends Profile {
  /** how much they liked, and how often they were liked */
  likeCount: number
  receivedLikeCount: number
  followCount: number
  fanCount: number
  /** the signed-in user follows them */
  followed: boolean
}

export interface OwnProfile extends Profile {
  mobile: string
  address: string
}

/** What users change about themselves. */
export type ProfileChanges = Partial<Omit<OwnProfile, 'userId' | 'veyraId' | 'mobile'>>

declare global {
  interface StorageItems {
    userInfo: OwnProfile
  }
}

/** One's own account and profile. */
export const account = {
  /** The stored profile when it is complete; `refresh` asks the server all the same. */
  async getUserInfo(refresh = false): Promise<OwnProfile> {
    const stored = getStorageItem('userInfo')
    if (!refresh && stored?.veyraId && stored.userId && stored.cover) return stored
    const { data } = await _get<(OwnProfile & { data?: OwnProfile }) | null>('/user/info')
    const profile = data?.data || data
    if (!profile) throw new AppError(0, '获取用户信息失败')
    setStorageItem('userInfo', profile)
    return profile
  },

  /** One save after the other, so that the last one wins. */
  completeUserInfo(profile: ProfileChanges): Promise<true> {
    const { signal } = session
    const save = saving.then(() => {
      signal.throwIfAborted()
      return saveChanges(profile)
    })
    saving = save.catch(() => {})
    return save
  },

  changePassword: (oldPassword: string, newPassword: string) =>
    _post('/up/resetByOldPwd', { oldPassword, newPassword }),

  cancelAccount: () => _get('/user/info/cancel'),

  uploadContacts: (contacts: Record<string, unknown>[]) => _post('/contact/uploadContactData', { contacts }),
}

let saving: Promise<unknown> = Promise.resolve()

/** Sends what differs from the profile as last known: an old copy overwrites nothing else. */
async function saveChanges(profile: ProfileChanges): Promise<true> {
  const known = getStorageItem('userInfo') ?? (await account.getUserInfo())
  const changes = Object.fromEntries(
    Object.entries(profile).filter(
      ([field, value]) => JSON.stringify(value) !== JSON.stringify(known[field as keyof ProfileChanges]),
    ),
  )
  if (Object.keys(changes).length) {
    await _post('/user/info/complete', changes)
    setStorageItem('userInfo', { ...known, ...changes })
  }
  return true
}
