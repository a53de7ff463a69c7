export enum GroupType {
  Normal,
  Free,
  Restricted,
  Organization,
}

export class GroupInfo {
  target = ''
  name = ''
  /** null: the group has none, and there are no members to draw one of */
  portrait: string | null = ''
  owner = ''
  type = GroupType.Normal
  memberCount = 0
  /** a JSON object of the app's: announcement, description, settings */
  extra = ''
  remark = ''
  updateDt = 0
  deleted = 0
  memberDt = 0
  mute = 0
  /** 2: only managers add members */
  joinType = 0
  privateChat = 0
  superGroup = 0
  searchable?: number
  historyMessage?: number
  maxMemberCount?: number
}

/** Stands for a group that the IM client doesn't know. */
export class NullGroupInfo extends GroupInfo {
  override name = '群聊'

  constructor(target: string) {
    super()
    this.target = target
  }
}

/** Which field `modifyGroupInfo` changes. */
export enum ModifyGroupInfoType {
  Modify_Group_Name,
  Modify_Group_Portrait,
  Modify_Group_Extra,
  Modify_Group_Mute,
  Modify_Group_JoinType,
  Modify_Group_PrivateChat,
  Modify_Group_Searchable,
}
