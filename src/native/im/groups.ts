import type { Core } from './core'
import { type MemberRow, MemberType } from './protocol'
import { askInBatches } from './askInBatches'

/** The kind of change that sets a group's extra text. */
const EXTRA = 2

/** What a group was found by. */
const MatchType = { Name: 0, Member: 1, Both: 2 } as const

export function groups(core: Core) {
  const { copy } = core
  const askFor = askInBatches(core, 'getGroupInfos')

  function groupInfo(id: string, refresh: boolean) {
    if (refresh || !copy.groups.has(id)) askFor(id, refresh)
    return copy.groups.get(id)
  }

  /** Nobody for somebody who isn't a member. */
  function member(groupId: string, id: string) {
    const rows = copy.members.get(groupId)
    const isThere = (row?: MemberRow) => row !== undefined && row.type !== MemberType.Removed
    return isThere(rows?.get(core.me)) && isThere(rows?.get(id)) ? rows!.get(id) : undefined
  }

  /** In the order in which they joined. */
  function members(groupId: string) {
    return [...(copy.members.get(groupId)?.values() ?? [])]
      .filter((row) => member(groupId, row.memberId))
      .sort((a, b) => a.createDt - b.createDt)
  }

  function nameOf({ alias, memberId }: MemberRow) {
    return alias || copy.friends.get(memberId)?.alias || copy.users.get(memberId)?.displayName || ''
  }

  core.on('groups', (rows) => core.raise('onGroupInfoUpdate', rows))
  core.on('members', (rows) => {
    for (const groupId of new Set(rows.map((row) => row.groupId))) {
      core.raise(
        'onGroupMembersUpdate',
        groupId,
        rows.filter((row) => row.groupId === groupId),
      )
    }
  })

  return {
    getGroupInfo: groupInfo,
    getGroupInfos: (ids: string[], refresh: boolean) =>
      ids.map((id) => groupInfo(id, refresh)).filter(Boolean),
    getGroupMember: member,
    /** `most`: so many of those who joined first */
    getGroupMembers: (groupId: string, _refresh = false, most = Infinity) => members(groupId).slice(0, most),
    getGroupMembersByType: (groupId: string, type: number) =>
      members(groupId).filter((row) => row.type === type),
    getGroupMembersEx: async (groupId: string) => members(groupId),
    /** The server hears from which extra text the new one was made: others may have written to it meanwhile. */
    modifyGroupInfo(groupId: string, type: number, value: string, ..._others: unknown[]) {
      const before = type === EXTRA ? [copy.groups.get(groupId)?.extra ?? ''] : []
      return core.askNow('modifyGroupInfo', groupId, type, value, ...before)
    },
    /** The same for what stands beside a member: another phone of the user may have written to it. */
    modifyGroupMemberExtra: (groupId: string, memberId: string, extra: string, ..._others: unknown[]) =>
      core.ask('modifyGroupMemberExtra', groupId, memberId, extra, member(groupId, memberId)?.extra ?? ''),
    /** Among the groups that the user is in. */
    searchGroups(keyword: string) {
      const wanted = keyword.trim().toLowerCase()
      const found = (name: string) => wanted !== '' && name.toLowerCase().includes(wanted)
      return [...copy.groups.values()].flatMap((group) => {
        const present = members(group.target)
        // The user is in all of them.
        const others = present.filter(({ memberId }) => memberId !== core.me)
        const names = others.map(nameOf).filter(found)
        const byName = present.length > 0 && found(group.name)
        if (!byName && !names.length) return []
        const marchedType = !byName ? MatchType.Member : names.length ? MatchType.Both : MatchType.Name
        return [{ groupInfo: group, marchedType, marchedMemberNames: names }]
      })
    },
  }
}
