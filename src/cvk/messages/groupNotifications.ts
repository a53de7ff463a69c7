import { isolated } from '@/base/isolated'
import { contentOf, type Fields, key, type Values } from './fields'
import { MessageContentType } from './contentTypes'
import { bit, decimal, list, optional, text } from './kinds'
import { NotificationMessageContent } from './MessageContent'
import { lookUps } from '../lookUps'

/** A change of a group, told in its conversation. */
export class GroupNotificationContent extends NotificationMessageContent {
  groupId = ''
}

type Notice = GroupNotificationContent

/** A class of notices from its code, its fields, the order in which its constructor takes them, its words. */
function notice<const F extends Fields, const Order extends readonly (keyof F)[]>(
  type: MessageContentType,
  fields: F,
  order: Order,
  words: (notice: Notice & Values<F>) => string,
) {
  const Coded = contentOf(type, { groupId: key('g', text), ...fields }, order, GroupNotificationContent)
  class Worded extends (Coded as unknown as new () => Notice) {
    override formatNotification() {
      return words(this as Notice & Values<F>)
    }
  }
  return Worded as unknown as typeof Coded
}

const operator = key('o', text)
const memberId = key('m', text)
const memberIds = key('ms', list())
/** A flag written as text. */
const flag = key('n', decimal)

const member = ({ groupId }: Notice, id: string) => lookUps.memberName(groupId, id)
const actor = (it: Notice, id: string) => (it.fromSelf ? '您' : member(it, id))
const members = (it: Notice, ids: string[]) => ids.map((id) => ` ${member(it, id)}`).join('')

/** The notices of changed texts name people without their alias in the group, which may be what changed; and say "你". */
function plainName(id: string) {
  const name = lookUps.userName(id)
  return name === `<${id}>` ? id : name
}
const editor = (it: Notice & { operator: string }) => (it.fromSelf ? '你' : plainName(it.operator))
const whose = (it: { memberId: string }) => (it.memberId ? `${plainName(it.memberId)}的` : '')

export class CreateGroupNotification extends notice(
  MessageContentType.CreateGroup_Notification,
  { groupName: key('n', text), creator: operator },
  ['creator', 'groupName'],
  (it) => `${actor(it, it.creator)}创建了群组 ${isolated(it.groupName)}`,
) {}

export class AddGroupMemberNotification extends notice(
  MessageContentType.AddGroupMember_Notification,
  { invitor: operator, invitees: memberIds },
  ['invitor', 'invitees'],
  (it) => {
    const { fromSelf, invitor, invitees } = it
    if (invitees.length === 1 && invitees[0] === invitor) {
      return fromSelf ? '您加入了群组' : `${member(it, invitor)} 加入了群组`
    }
    return `${actor(it, invitor)}邀请:${members(it, invitees)}加入了群组`
  },
) {}

/** The time is over that they have paid for. */
const isOver = key('e', optional(bit))

const kickoff = (type: MessageContentType) =>
  notice(type, { kickedMembers: memberIds, operator, isOver }, ['operator', 'kickedMembers'], (it) => {
    const me = lookUps.myId()
    const names = it.kickedMembers.map((id) => ` ${id === me ? '您' : member(it, id)}`)
    if (it.isOver) return `${names.join('').trim()}的入群有效期已到，已退出群组`
    return `${actor(it, it.operator)}把 ${names.join('')} 移除了群组`
  })

/** Only for those who are removed; the others see the visible notice. */
export class KickoffGroupMemberNotification extends kickoff(
  MessageContentType.KickOffGroupMember_Notification,
) {}
export class KickoffGroupMemberVisibleNotification extends kickoff(
  MessageContentType.KickOffGroupMember_Visible_Notification,
) {}

const quit = (type: MessageContentType) =>
  notice(type, { operator }, ['operator'], (it) => `${actor(it, it.operator)}退出了群组`)

export class QuitGroupNotification extends quit(MessageContentType.QuitGroup_Notification) {}
export class QuitGroupVisibleNotification extends quit(MessageContentType.QuitGroup_Visible_Notification) {}

export class DismissGroupNotification extends notice(
  MessageContentType.DismissGroup_Notification,
  { operator },
  ['operator'],
  (it) => `${actor(it, it.operator)}解散了群组`,
) {}

export class TransferGroupOwnerNotification extends notice(
  MessageContentType.TransferGroupOwner_Notification,
  { operator, newOwner: memberId },
  ['operator', 'newOwner'],
  (it) => `${actor(it, it.operator)}把群转让给了 ${member(it, it.newOwner)}`,
) {}

export class ChangeGroupNameNotification extends notice(
  MessageContentType.ChangeGroupName_Notification,
  { name: key('n', text), operator },
  ['operator', 'name'],
  (it) => `${actor(it, it.operator)}修改群名称为：${isolated(it.name)}`,
) {}

/** Nobody is told in words. */
export class ChangeGroupPortraitNotification extends notice(
  MessageContentType.ChangeGroupPortrait_Notification,
  { operator },
  ['operator'],
  () => '',
) {}

export class ModifyGroupAliasNotification extends notice(
  MessageContentType.ModifyGroupAlias_Notification,
  { alias: key('n', text), operator, memberId },
  ['operator', 'alias'],
  (it) => `${editor(it)}修改${whose(it)}群昵称为${isolated(it.alias)}`,
) {}

export class ModifyGroupExtraNotification extends notice(
  MessageContentType.ModifyGroupExtra_Notification,
  { groupExtra: key('n', text), operator },
  ['operator', 'groupExtra'],
  (it) => `${editor(it)}修改群附加信息为${it.groupExtra}`,
) {}

export class ModifyGroupMemberExtraNotification extends notice(
  MessageContentType.ModifyGroupMemberExtra_Notification,
  { groupMemberExtra: key('n', text), operator, memberId },
  ['operator', 'groupMemberExtra'],
  (it) => `${editor(it)}修改${whose(it)}群成员信息为${it.groupMemberExtra}`,
) {}

export class GroupMuteNotificationContent extends notice(
  MessageContentType.MuteGroup_Notification,
  { operator, muteType: flag },
  ['operator', 'muteType'],
  (it) => `${actor(it, it.operator)} ${it.muteType === 0 ? '关闭' : '开启'}了全员禁言`,
) {}

const joinTypeTexts = [' 开放了加入群组功能', ' 仅允许群成员邀请加入群组', ' 关闭了加入群组功能']

export class GroupJoinTypeNotificationContent extends notice(
  MessageContentType.ChangeJoinType_Notification,
  { operator, joinType: flag },
  ['operator', 'joinType'],
  (it) => actor(it, it.operator) + (joinTypeTexts[it.joinType] ?? ''),
) {}

export class GroupPrivateChatNotificationContent extends notice(
  MessageContentType.ChangePrivateChat_Notification,
  { operator, privateChatType: flag },
  ['operator', 'privateChatType'],
  (it) => `${actor(it, it.operator)} ${it.privateChatType === 0 ? '开启' : '关闭'}了成员私聊`,
) {}

export class GroupSetManagerNotificationContent extends notice(
  MessageContentType.SetGroupManager_Notification,
  { operator, setManagerType: flag, memberIds },
  ['operator', 'setManagerType', 'memberIds'],
  (it) =>
    `${actor(it, it.operator)}把 ${members(it, it.memberIds)} ${it.setManagerType === 0 ? '取消了管理员' : '设置为了管理员'}`,
) {}

export class MuteGroupMemberNotificationContent extends notice(
  MessageContentType.MuteGroupMember_Notification,
  { operator, muteType: flag, memberIds },
  ['operator', 'muteType', 'memberIds'],
  (it) =>
    `${actor(it, it.operator)}把${members(it, it.memberIds)}${it.muteType === 1 ? '设置' : '取消'}了禁言`,
) {}

export class AllowGroupMemberNotificationContent extends notice(
  MessageContentType.AllowGroupMember_Notification,
  { operator, allowType: flag, memberIds },
  ['operator', 'allowType', 'memberIds'],
  (it) =>
    `${actor(it, it.operator)}把${members(it, it.memberIds)}${it.allowType === 0 ? '取消群禁言时发言权限' : '允许群禁言时发言'}`,
) {}
