import { lookUps } from '../lookUps'

export enum GroupMemberType {
  Normal,
  Manager,
  Owner,
  Muted,
  Removed,
  Allowed,
}

export class GroupMember {
  groupId = ''
  memberId = ''
  /** the member's name in the group */
  alias = ''
  /** a JSON object of the app's */
  extra = ''
  type = GroupMemberType.Normal
  updateDt = 0
  createDt = 0

  getName() {
    return lookUps.user(this.memberId).displayName
  }

  getPortrait() {
    return lookUps.user(this.memberId).portrait
  }
}
