/*
 * Reads and changes user records, friends, friend requests, settings and online states through the
 * IM module. Operations made with `now` return their answer directly, those made with `later` give
 * it to success and failure callbacks. The small converters at the top turn raw answers into model
 * objects and a missing list into an empty one, so callers needn't check for either. Settings are
 * stored as text, and the flag helpers translate between that text and booleans.
 */
import { SettingScope } from '@/native/im/protocol'
import type { ConversationType } from '../model/ConversationType'
import { FriendRequest } from '../model/FriendRequest'
import { record } from '../model/record'
import type { SearchType } from '../model/SearchType'
import { type ModifyMyInfoEntry, NullUserInfo, UserInfo } from '../model/UserInfo'
import { UserOnlineState } from '../model/UserOnlineState'
import { UserSettingScope } from '../model/UserSettingScope'
import { type Failed, later, now, type Succeeded } from './ask'
import { native } from './bridge'

/**
 * If the module knows no such user, the placeholder carries the id that was asked for: 'who' gives
 * a record with uid 'who'.
 */
const user = (given: any, id: string) => (given ? record(UserInfo, given) : new NullUserInfo(id))
const users = (list: any[] = []) => list.map((given) => record(UserInfo, given))
/**
 * The default steps in for undefined but not for null, which is what the ?? is for.
 */
const requests = (list: any[] | null = []) => (list ?? []).map((given) => record(FriendRequest, given))
const ids = (list: string[] = []) => list

/**
 * Kept out of `userOperations`, where the function of the same purpose first turns away an empty
 * id.
 */
const lookUpUser = now<(userId: string, refresh?: boolean, groupId?: string) => UserInfo>('getUserInfo', user)
const lookUpUsers = now<(userIds: string[], groupId?: string) => UserInfo[]>('getUserInfos', users)

/** Scopes of the IM layer are numbered, those of the app are texts. */
type Scope = UserSettingScope | string

/**
 * Declared ahead of the object because its flag helpers call this and the setter directly.
 */
const getUserSetting = now<(scope: Scope, key: string) => string>('getUserSetting')
const setUserSetting = later<(scope: Scope, key: string, value: string) => void>('setUserSetting')

export const userOperations = {
  /** With a group, the record has the name that the user goes by there. An unknown id gives a placeholder. */
  getUserInfo: (userId: string, refresh = false, groupId = '') =>
    userId ? lookUpUser(userId, refresh, groupId) : new NullUserInfo(''),
  // A missing or empty list is answered with [] without asking the module.
  getUserInfos: (userIds: string[], groupId = '') => (userIds?.length ? lookUpUsers(userIds, groupId) : []),
  getUserInfoEx: later<(userId: string, refresh: boolean) => UserInfo>('getUserInfoEx', user),
  async searchUser(
    keyword: string,
    searchType: SearchType,
    page: number,
    success?: ((keyword: string, users: UserInfo[]) => void) | null,
    failure?: Failed,
  ) {
    // The module's answer holds only the list. The keyword is put back in front, so a caller with
    // several searches under way can tell which one was answered.
    native('searchUser', [keyword, searchType, page], {
      success: (list) => success?.(keyword, users(list)),
      failure,
    })
  },

  /** Changes one field after the other; the first failure ends it. */
  async modifyMyInfo(entries: ModifyMyInfoEntry[], success?: Succeeded, failure?: Failed) {
    const [entry, ...rest] = entries
    // Reached with an empty list from the start or after the last field, so `success` is called
    // once for the whole list.
    if (!entry) return success?.()
    native('modifyMyInfo', [entry.type, entry.value], {
      // The next field is sent only after this one was accepted. If the second of three is
      // refused, the first stays changed and the third is never sent.
      success: () => void userOperations.modifyMyInfo(rest, success, failure),
      failure,
    })
  },

  getMyFriendList: now<(refresh?: boolean) => string[]>('getMyFriendList', ids),
  getFavUsers: now<() => string[]>('getFavUsers', ids),
  isMyFriend: now<(userId: string) => boolean>('isMyFriend'),
  getFriendAlias: now<(userId: string) => string>('getFriendAlias'),
  setFriendAlias: later<(userId: string, alias: string) => void>('setFriendAlias'),
  deleteFriend: later<(userId: string) => void>('deleteFriend'),
  sendFriendRequest: later<(userId: string, reason: string, extra?: string) => void>('sendFriendRequest'),
  handleFriendRequest:
    later<(userId: string, accept: boolean, extra?: string) => void>('handleFriendRequest'),
  getIncommingFriendRequest: now<() => FriendRequest[]>('getIncommingFriendRequest', requests),
  getOutgoingFriendRequest: now<() => FriendRequest[]>('getOutgoingFriendRequest', requests),
  getUnreadFriendRequestCount: now<() => number>('getUnreadFriendRequestStatus'),
  clearUnreadFriendRequestStatus: now<() => void>('clearUnreadFriendRequestStatus'),
  isBlackListed: now<(userId: string) => boolean>('isBlackListed'),
  setBlackList: later<(userId: string, blocked: boolean) => void>('setBlackList'),

  getUserSetting,
  setUserSetting,
  getUserSettings: now<(scope: Scope) => { key: string; value: string }[]>(
    'getUserSettings',
    (list = []) => list,
  ),
  // This flag is stored as 'true' or 'false', unlike the others here, which use '1' and '0'.
  // Reading and writing must keep to the same pair; any other text, or no setting at all, counts
  // as false.
  isNotInterested: (userId: string) => getUserSetting(SettingScope.NotInterested, userId) === 'true',
  setNotInterested: (userId: string, flag: boolean, success?: Succeeded, failure?: Failed) =>
    setUserSetting(SettingScope.NotInterested, userId, String(flag), success, failure),
  isHiddenGroupMemberName: (groupId: string) =>
    getUserSetting(UserSettingScope.GroupHideNickname, groupId) === '1',
  // For group 'g' and true the module is asked to store '1' under the key 'g'; the reader above
  // accepts nothing but that '1'.
  setHiddenGroupMemberName: (groupId: string, hide: boolean, success?: Succeeded, failure?: Failed) =>
    setUserSetting(UserSettingScope.GroupHideNickname, groupId, hide ? '1' : '0', success, failure),
  isDisableSyncDraft: () => getUserSetting(UserSettingScope.DisableSyncDraft, '') === '1',
  // '1' stands for disabled, so a setting that was never written reads as not disabled.
  setDisableSyncDraft: (disable: boolean, success?: Succeeded, failure?: Failed) =>
    setUserSetting(UserSettingScope.DisableSyncDraft, '', disable ? '1' : '0', success, failure),

  watchOnlineState: later<(type: ConversationType, targets: string[], duration: number) => UserOnlineState[]>(
    'watchOnlineState',
    (list = []) => list.map(UserOnlineState.from),
  ),
  unwatchOnlineState: later<(type: ConversationType, targets: string[]) => void>('unwatchOnlineState'),
}
