import { AppError } from '@/base/errors'
import { session } from '@/base/session'
import { _get, _post } from './core'
import type { MomentNotice } from './moments'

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
  /** unless the person keeps it private */
  followCount?: number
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

/** Somebody in the phone's address book. */
export interface Contact {
  name: string
  mobile: string
}

export interface FoundContact extends Pick<Profile, 'userId' | 'veyraId' | 'displayName' | 'avatar'> {
  mobile: string
}

/** One's own account and profile. */
export const account = {
  /** From the server; pages read `userStore`. */
  async getUserInfo(): Promise<OwnProfile> {
    const { data } = await _get<(OwnProfile & { data?: OwnProfile }) | null>('/user/info')
    const profile = data?.data || data
    if (!profile) throw new AppError(0, '获取用户信息失败')
    return profile
  },

  /** One save after the other, so that the last one wins. */
  completeUserInfo(changes: ProfileChanges): Promise<true> {
    const { signal } = session
    const save = saving.then(async () => {
      signal.throwIfAborted()
      await _post('/user/info/complete', changes)
      return true as const
    })
    saving = save.catch(() => {})
    return save
  },

  setMomentCover: (cover: string) => _post(`/user/info/cover?cover=${encodeURIComponent(cover)}`, {}, 'form'),

  /**
   * What others did with the user's posts after the one that was read last. `known`: the last answer in short; it
   * isn't sent again.
   */
  getMomentNotice: (after = 0, known?: { count: number; newest: number }) =>
    _get<MomentNotice[] | 'unchanged'>('/user/info/notice', { after, ...known }),

  changePassword: (oldPassword: string, newPassword: string) =>
    _post('/up/resetByOldPwd', { oldPassword, newPassword }),

  cancelAccount: () => _get('/user/info/cancel'),

  /** Tells who of an address book has an account. */
  uploadContacts: (contacts: Contact[]) => _post<FoundContact[]>('/contact/uploadContactData', { contacts }),
}

let saving: Promise<unknown> = Promise.resolve()
