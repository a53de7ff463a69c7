export class FriendRequest {
  direction!: number
  /** the other user */
  target!: string
  reason!: string
  extra!: string
  /** 0 waiting, 1 accepted, 3 declined */
  status!: number
  readStatus!: number
  timestamp!: number
}
