import type {
  BlockRow,
  ChannelRow,
  ConversationRow,
  FriendRow,
  GroupRow,
  MemberRow,
  RequestRow,
  SettingRow,
  UserRow,
} from './protocol'
import { HeldMessages } from './held'

/** What this phone knows of the signed-in user's people, groups and conversations. */
export class Copy {
  /** by user id */
  users = new Map<string, UserRow>()
  /** by user id; `gone` ones were friends once */
  friends = new Map<string, FriendRow>()
  /** by `requestId` */
  requests = new Map<string, RequestRow>()
  /** by user id */
  blocks = new Map<string, BlockRow>()
  /** by `settingId` */
  settings = new Map<string, SettingRow>()
  /** by group id */
  groups = new Map<string, GroupRow>()
  /** by group id, then by user id */
  members = new Map<string, Map<string, MemberRow>>()
  /** by channel id */
  channels = new Map<string, ChannelRow>()
  /** by `conversationId` of `held.ts` */
  conversations = new Map<string, ConversationRow>()
  messages = new HeldMessages()
}

export const requestId = (direction: number, target: string) => `${direction}:${target}`
export const settingId = (scope: string | number, key: string) => `${scope}\n${key}`
