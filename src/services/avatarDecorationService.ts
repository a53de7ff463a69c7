import { shallowReactive } from 'vue'
import { appServerApi, type Decorations, type GuardianBadge } from '@/api'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'

declare global {
  interface StorageItems {
    [decorationsOfUser: `avatarDecorations_${string}`]: Decorations
  }
}

export const noDecorations: Decorations = {
  currentAvatarFrame: '',
  currentAvatarEffect: '',
  availableFrames: [],
  availableEffects: [],
}

const known = shallowReactive(new Map<string, Decorations>())
session.attach({ end: () => known.clear() })

function keep(userId: string, decorations: Decorations) {
  known.set(userId, decorations)
  setStorageItem(`avatarDecorations_${userId}`, decorations)
}

/** What people wear around their portraits. */
export const avatarDecorationService = {
  /** As last known, also from an earlier start; views follow what comes later. */
  decorationsOf: (userId: string): Decorations =>
    known.get(userId) ?? getStorageItem(`avatarDecorations_${userId}`) ?? noDecorations,

  /** From the server, or as last known when it can't be asked. */
  async getUserDecorations(userId: string): Promise<Decorations> {
    try {
      keep(userId, (await appServerApi.getUserDecorations(userId)).data)
    } catch (error) {
      logAt('error', __AT__, '获取用户挂件列表失败:', error)
    }
    return avatarDecorationService.decorationsOf(userId)
  },

  /** Whether it is worn now; an empty id takes the frame off. */
  setCurrentAvatarFrame: (id: string) =>
    equip(appServerApi.setCurrentAvatarFrame, { currentAvatarFrame: id }, id),

  /** Whether it is worn now; an empty id takes the effect off. */
  setCurrentAvatarEffect: (id: string) =>
    equip(appServerApi.setCurrentAvatarEffect, { currentAvatarEffect: id }, id),

  async getGuardianBadge(userId: string): Promise<GuardianBadge | null> {
    try {
      return (await appServerApi.getGuardianBadge(userId)).data ?? null
    } catch (error) {
      logAt('error', __AT__, '获取守护徽章失败:', error)
      return null
    }
  },

  /** A picture's address that also names what is worn around it. */
  getDecoratedAvatarUrl(
    avatar: string,
    { currentAvatarFrame: frame, currentAvatarEffect: effect }: Partial<Decorations> = {},
  ) {
    const names = [frame && `frame=${frame}`, effect && `effect=${effect}`].filter(Boolean).join('&')
    return names ? `${avatar}${avatar.includes('?') ? '&' : '?'}${names}` : avatar
  },
}

async function equip(send: (id: string) => Promise<unknown>, change: Partial<Decorations>, id: string) {
  const { userId } = session.current!
  try {
    await send(id)
    keep(userId, { ...avatarDecorationService.decorationsOf(userId), ...change })
    return true
  } catch (error) {
    logAt('error', __AT__, '设置头像装饰失败:', error)
    return false
  }
}
