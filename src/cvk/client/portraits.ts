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
    const members = proto.getUserInfos(proto.getGroupMemberIds(target).slice(0, mostDrawn), target)
    if (!members.length) return null
    const drawn = members.map(({ portrait, displayName }) =>
      portrait && !portrait.startsWith(Config.APP_SERVER) ? { avatarUrl: portrait } : { name: displayName },
    )
    return `${Config.APP_SERVER}/avatar/group?request=${encodeURIComponent(JSON.stringify({ members: drawn }))}`
  },
}

export function withPortrait(group: GroupInfo) {
  if (!group.portrait) group.portrait = portraits.defaultGroupPortrait(group)
  return group
}
