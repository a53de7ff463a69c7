export class UserInfo {
  uid = ''
  /** account name */
  name = ''
  /** the name that the user chose */
  displayName = ''
  /** the name in the group asked for; filled only when the look-up names a group */
  groupAlias = ''
  /** the name that the signed-in user gave this friend */
  friendAlias = ''
  gender = 0
  portrait = ''
  mobile = ''
  email = ''
  address = ''
  social = ''
  extra = ''
  type = 0
  deleted = 0
  updateDt = 0

  // Of the app, not of the IM layer.
  currentAvatarFrame = ''
  currentAvatarEffect = ''
  avatarFrames: unknown[] = []
  avatarEffects: unknown[] = []
  guardianBadge = ''
  guardianLevel = 0
}

/** Stands for a user whom the IM client doesn't know. */
export class NullUserInfo extends UserInfo {
  override name = '用户'
  override displayName = '用户'

  constructor(uid: string) {
    super()
    this.uid = uid
  }
}

/** Which field `modifyMyInfo` changes. */
export enum ModifyMyInfoType {
  Modify_DisplayName,
  Modify_Portrait,
  Modify_Gender,
  Modify_Mobile,
  Modify_Email,
  Modify_Address,
  Modify_Company,
  Modify_Social,
  Modify_Extra,
}

export interface ModifyMyInfoEntry {
  type: ModifyMyInfoType
  value: string
}
