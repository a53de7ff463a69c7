import { Config } from '@/base/config'
import type { GroupInfo } from '../model/GroupInfo'
import type { UserInfo } from '../model/UserInfo'
import { proto } from '../proto'

const mostDrawn = 9

/** The app server draws portraits for those who have none. */
export const portraits = {
  defaultUserPortrait: ({ displayName }: UserInfo) =>
    `${Config.APP_SERVER}/avatar?name=${encodeURIComponent(displayName)}`,

  /** Drawn of the first members; null when none is known. */
  defaultGroupPortrait({ target }: Pick<GroupInfo, 'target'>) {
    const members = proto.getUserInfos(proto.getGroupMemberIds(target, false, mostDrawn), target)
    if (!members.length) return null
    const drawn = members.map(({ portrait, displayName }) =>
      portrait && !portrait.startsWith(Config.APP_SERVER) ? { avatarUrl: portrait } : { name: displayName },
    )
    return `${Config.APP_SERVER}/avatar/group?request=${encodeURIComponent(JSON.stringify({ members: drawn }))}`
  },
}

/** A group without a picture has one that is drawn when somebody looks, of its members as they are then. */
export function withPortrait(group: GroupInfo) {
  if (group.portrait) return group
  let chosen: string | null = ''
  const get = () => chosen || portraits.defaultGroupPortrait(group)
  const set = (portrait: string | null) => (chosen = portrait)
  return Object.defineProperty(group, 'portrait', { get, set, enumerable: true })
}
