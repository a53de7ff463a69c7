import { people } from './people'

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
    return people.user(this.memberId).displayName
  }

  getPortrait() {
    return people.user(this.memberId).portrait
  }
}
