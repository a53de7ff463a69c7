/**
 * Plain data of a chatroom and its members; without defaults, fields are undefined until filled.
 */
export class ChatroomInfo {
  chatRoomId!: string
  title!: string
  desc!: string
  portrait!: string
  extra!: string
  state!: number
  memberCount!: number
  createDt!: number
  updateDt!: number
}

export class ChatroomMemberInfo {
  memberCount!: number
  members!: string[]
}
