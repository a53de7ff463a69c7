import { ref } from 'vue'
import { Config } from '@/base/config'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { cvk, EventType } from '@/cvk'
import { colourOf, firstCharacter } from './letterPortrait'

interface TextAvatar {
  text: string
  backgroundColor: string
  textColor: string
}

export interface GroupAvatar {
  url: string
  /** the picture is the plain group icon: show the letter instead */
  isDefault: boolean
  type: 'custom' | 'generated' | 'text' | 'default'
  fallback?: GroupAvatar
  textAvatar: TextAvatar
}

/** The IM client's group, or another record of one. */
export interface GroupLike {
  target?: string
  id?: string
  name?: string
  displayName?: string
  portrait?: string | null
}

const DEFAULT_GROUP_AVATAR = '/static/image/icon/group.png'

const avatarCache = new Map<string, GroupAvatar>()
/** Grows when avatars are forgotten, so that views which show one ask again. */
const revision = ref(0)

/** Decides what stands for a group: its own picture, one of its members, or the first letter of its name. */
export const groupAvatarService = {
  /** Never fails: without the IM client, a group still has its letter. */
  getGroupAvatar(groupInfo?: GroupLike | null, groupId = ''): GroupAvatar {
    void revision.value
    try {
      return find(groupInfo ?? (groupId ? cvk.getGroupInfo(groupId) : null), groupId)
    } catch (error) {
      logAt('warn', __AT__, '没有群头像:', groupInfo?.target ?? groupId, error)
      return groupInfo ? this.generateFallbackAvatar(groupInfo) : this.getDefaultGroupAvatar()
    }
  },

  generateFallbackAvatar(group: GroupLike): GroupAvatar {
    const name = group.name || group.displayName || '群聊'
    return letter('text', firstCharacter(name), colourOf(name))
  },

  getDefaultGroupAvatar: () => letter('default', '群', '#386BF6'),

  preloadGroupAvatars(groups: GroupLike[]) {
    for (const group of groups) this.getGroupAvatar(group)
  },

  /** The first members of a group, to draw them one by one. */
  getGroupMemberAvatars(groupId: string, maximum = 9) {
    return cvk.getGroupMemberIds(groupId, false, maximum).map((userId) => {
      const { portrait, displayName, name } = cvk.getUserInfo(userId)
      return {
        userId,
        avatar: portrait || Config.DEFAULT_PORTRAIT_URL,
        name: displayName || name || userId,
      }
    })
  },

  /** Without an id, forgets the pictures of all groups. */
  clearCache(groupId = '') {
    for (const key of avatarCache.keys()) if (key.startsWith(groupId)) avatarCache.delete(key)
    revision.value++
  },
}

function letter(type: 'text' | 'default', text: string, backgroundColor: string): GroupAvatar {
  const textAvatar = { text, backgroundColor, textColor: '#FFFFFF' }
  return { url: DEFAULT_GROUP_AVATAR, isDefault: true, type, textAvatar }
}

function find(group: GroupLike | null, groupId: string) {
  if (!group) return groupAvatarService.getDefaultGroupAvatar()
  const key = [group.target || group.id || groupId, group.portrait, group.name].join('_')
  const known = avatarCache.get(key)
  if (known) return known
  const avatar = choose(group)
  avatarCache.set(key, avatar)
  return avatar
}

function choose(group: GroupLike): GroupAvatar {
  const fallback = groupAvatarService.generateFallbackAvatar(group)
  const picture = (type: 'custom' | 'generated', url: string): GroupAvatar => ({
    url,
    isDefault: false,
    type,
    fallback,
    textAvatar: fallback.textAvatar,
  })
  if (isValidImageUrl(group.portrait)) return picture('custom', group.portrait)
  const target = group.target || group.id
  const composed = target && cvk.defaultGroupPortrait({ target })
  return isValidImageUrl(composed) ? picture('generated', composed) : fallback
}

function isValidImageUrl(url: unknown): url is string {
  return typeof url === 'string' && /^(https?:\/\/|\/|data:image\/)/.test(url)
}

cvk.eventEmitter.on(EventType.GroupInfosUpdate, (groups: GroupLike[]) => {
  for (const { target } of groups) if (target) groupAvatarService.clearCache(target)
})
cvk.eventEmitter.on(EventType.GroupMembersUpdate, (groupId: string) => groupAvatarService.clearCache(groupId))
// A composed picture holds its members' own, and one that lacks a member waits for them.
cvk.eventEmitter.on(EventType.UserInfosUpdate, () => groupAvatarService.clearCache())
session.attach({ end: () => groupAvatarService.clearCache() })
