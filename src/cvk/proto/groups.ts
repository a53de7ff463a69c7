/*
 * Reads and changes groups and their members through the IM module. The small readers at the top
 * turn its answers into records and settle what an empty answer means: a placeholder for a group,
 * null for a single member, an empty list for several. Changes go through later and can carry
 * lines and a notice for the group before the callbacks. Favourites are no list of the module's
 * but come from the user's settings.
 */
import type { MessageContent } from '../messages/MessageContent'
import { GroupInfo, type GroupType, type ModifyGroupInfoType, NullGroupInfo } from '../model/GroupInfo'
import { GroupMember, type GroupMemberType } from '../model/GroupMember'
import { record } from '../model/record'
import { GroupSearchResult } from '../model/searchResults'
import { UserSettingScope } from '../model/UserSettingScope'
import { later, now } from './ask'
import { bridge } from './bridge'
import { userOperations } from './users'

/** Where and how to tell the group; the IM server of today writes its notices itself. */
type Told = [lines?: number[] | null, notice?: MessageContent | null]

/**
 * The id is the call's first argument, which now hands on after the answer; the placeholder needs
 * it because an empty answer names no group.
 */
const group = (given: any, id: string) => (given ? record(GroupInfo, given) : new NullGroupInfo(id))
const member = (given: any) => (given ? record(GroupMember, given) : null)
/**
 * Shared by the reads that answer at once and the one that answers later. The default steps in for
 * undefined only, not for null.
 */
const members = (list: any[] = []) => list.map((given) => record(GroupMember, given))

const getGroupInfo = now<(groupId: string, refresh?: boolean) => GroupInfo>('getGroupInfo', group)
const getGroupMembers = now<(groupId: string, refresh?: boolean, most?: number) => GroupMember[]>(
  'getGroupMembers',
  members,
)
/**
 * The callbacks are found by position, after lines and notice. A caller who gives a callback but
 * no notice has to fill those places with null or undefined.
 */
const create =
  later<
    (
      groupId: string | null,
      type: GroupType,
      name: string,
      portrait: string | null,
      extra: string | null,
      memberIds: string[],
      memberExtra?: string | null,
      ...told: Told
    ) => string
  >('createGroup')

export const groupOperations = {
  /** Answers with the new group's id. */
  createGroup(...[groupId, type, name, portrait, extra, memberIds, ...rest]: Parameters<typeof create>) {
    // The user who creates a group always belongs to it, and nobody is named twice: ['a', 'a']
    // created by 'me' gives ['a', 'me'], and no list at all gives ['me'].
    const all = [...new Set([...(memberIds ?? []), bridge.userId])]
    // The rest keeps its order, from the extra for members to the callbacks, so that later still
    // finds them in their places.
    return create(groupId, type, name, portrait, extra, all, ...rest)
  },
  /** An unknown id gives a placeholder. */
  getGroupInfo,
  getGroupInfos: now<(groupIds: string[], refresh?: boolean) => GroupInfo[]>('getGroupInfos', (list = []) =>
    list.map((given: any) => record(GroupInfo, given)),
  ),
  modifyGroupInfo:
    later<(groupId: string, type: ModifyGroupInfoType, value: string, ...told: Told) => void>(
      'modifyGroupInfo',
    ),
  transferGroup: later<(groupId: string, owner: string, ...told: Told) => void>('transferGroup'),
  quitGroup: later<(groupId: string, ...told: Told) => void>('quitGroup'),
  dismissGroup: later<(groupId: string, ...told: Told) => void>('dismissGroup'),
  searchGroups: now<(keyword: string) => GroupSearchResult[]>('searchGroups', (list = []) =>
    list.map(GroupSearchResult.fromProtoGroupSearchResult),
  ),
  isFavGroup: now<(groupId: string) => boolean>('isFavGroup'),
  setFavGroup: later<(groupId: string, favourite: boolean) => void>('setFavGroup'),
  // A setting stays behind with another value when a group is no favourite any more, so only "1"
  // counts. The key is the group's id; a group that the module doesn't know comes as a placeholder
  // and is not left out.
  getMyGroupList: () =>
    userOperations
      .getUserSettings(UserSettingScope.FavoriteGroup)
      .filter(({ value }) => value === '1')
      .map(({ key }) => getGroupInfo(key)),

  getGroupMembers,
  // Passes false for refresh where the caller gave none, while getGroupMembers itself hands on
  // undefined. The ids keep the order of the members.
  getGroupMemberIds: (groupId: string, refresh = false, most?: number) =>
    getGroupMembers(groupId, refresh, most).map(({ memberId }) => memberId),
  getGroupMembersByType: now<(groupId: string, type: GroupMemberType) => GroupMember[]>(
    'getGroupMembersByType',
    members,
  ),
  getGroupMembersEx: later<(groupId: string, refresh: boolean) => GroupMember[]>(
    'getGroupMembersEx',
    members,
  ),
  /** null for somebody who isn't a member */
  getGroupMember: now<(groupId: string, memberId: string) => GroupMember | null>('getGroupMember', member),
  addGroupMembers:
    later<(groupId: string, memberIds: string[], extra?: string | null, ...told: Told) => void>('addMembers'),
  kickoffGroupMembers: later<(groupId: string, memberIds: string[], ...told: Told) => void>('kickoffMembers'),
  modifyGroupMemberExtra:
    later<(groupId: string, memberId: string, extra: string, ...told: Told) => void>(
      'modifyGroupMemberExtra',
    ),
  setGroupManager:
    later<(groupId: string, set: boolean, memberIds: string[], ...told: Told) => void>('setGroupManager'),
}
