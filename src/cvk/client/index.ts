/*
 * Joins the module's operations and the app's own rules into the one object `cvk`. The order of
 * the spreads matters: where a name occurs twice the later one wins, so the members written out
 * here go before those of `operations`. Importing it also fills `lookUps`, through which other
 * code gets users, groups and names. `init` must succeed before custom messages are registered.
 */
import { Config } from '@/base/config'
import { isolated } from '@/base/isolated'
import { logAt } from '@/base/log'
import { fromBase64, toBase64 } from '../base64'
import { lookUps } from '../lookUps'
import { CustomMessageConfig } from '../messages'
import type { ConversationInfo } from '../model/ConversationInfo'
import type { ConversationType } from '../model/ConversationType'
import { proto } from '../proto'
import type { Failed, Succeeded } from '../proto/ask'
import { eventEmitter } from '../proto/bridge'
import { operations } from '../proto/operations'
import { chatrooms } from './chatrooms'
import { displayNames } from './displayNames'
import { otherNames } from './otherNames'
import { portraits, withPortrait } from './portraits'

/** The one client of the IM layer: the module's operations, and the app's own rules over them. */
export const cvk = {
  ...operations,
  ...otherNames,
  ...chatrooms,
  ...displayNames,
  ...portraits,

  eventEmitter,
  /** set by `init`, whether it succeeds or not */
  isInitialized: false,

  init(): boolean {
    cvk.isInitialized = true
    try {
      proto.init()
      // Comes after `proto.init`; if that throws, no custom message is registered and the caller
      // gets false.
      CustomMessageConfig.registerCustomMessages(cvk)
      return true
    } catch (error) {
      logAt('error', __AT__, 'cvk init error:', error)
      return false
    }
  },

  registerMessageContent: proto.registerMessageContent,

  /** Never fails: without an answer the list is empty. */
  getConversationList(types: ConversationType[], lines: number[]): ConversationInfo[] {
    try {
      return proto.getConversationList(types, lines)
    } catch (error) {
      logAt('error', __AT__, '获取会话列表失败:', error)
      return []
    }
  },

  getGroupInfo: (groupId: string, refresh = false) => withPortrait(proto.getGroupInfo(groupId, refresh)),
  getGroupInfos: (groupIds: string[], refresh = false) =>
    proto.getGroupInfos(groupIds, refresh).map(withPortrait),
  /** A portrait that the app server drew is drawn anew. */
  getFavGroupList: () =>
    proto.getMyGroupList().map((group) => {
      // Emptied because `withPortrait` returns a group that has a portrait as it is. Portraits
      // from elsewhere stay.
      if (group.portrait?.startsWith(Config.APP_SERVER)) group.portrait = ''
      return withPortrait(group)
    }),

  /** The file helper is everybody's friend. */
  isMyFriend: (userId: string) => userId === Config.FILE_HELPER_ID || proto.isMyFriend(userId),
  // For the file helper the module isn't asked: `failure` gets -1, and the promise still resolves.
  async deleteFriend(userId: string, success?: Succeeded, failure?: Failed) {
    if (userId !== Config.FILE_HELPER_ID) return proto.deleteFriend(userId, success, failure)
    logAt('log', __AT__, '不能删除文件传输助手')
    failure?.(-1)
  },

  utf8_to_b64: toBase64,
  b64_to_utf8: fromBase64,
  /** Between base64 and its form for addresses. */
  escape: (base64: string) => base64.replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', ''),
  unescape(text: string) {
    const base64 = text.replaceAll('-', '+').replaceAll('_', '/')
    // Fills up to a multiple of four: `Pw` has 2 characters and becomes `Pw==`, while 4 characters
    // stay as they are.
    return base64.padEnd(Math.ceil(base64.length / 4) * 4, '=')
  },
}

/**
 * Names asked for through `lookUps` pass through here; callers of `cvk.getUserDisplayName` get the
 * bare name.
 */
function named(name: string) {
  lookUps.naming()
  return isolated(name)
}

// `satisfies` makes the compiler demand an entry for each look-up but `naming`, which `named`
// calls and which isn't set here.
Object.assign(lookUps, {
  myId: cvk.getUserId,
  user: cvk.getUserInfo,
  group: cvk.getGroupInfo,
  // Looks `cvk` up at each call, while `myId`, `user` and `group` keep the functions they were
  // given here.
  userName: (id) => named(cvk.getUserDisplayName(id)),
  memberName: (groupId, id) => named(cvk.getGroupMemberDisplayName(groupId, id)),
  secretChatState: () => undefined,
} satisfies Omit<typeof lookUps, 'naming'>)
