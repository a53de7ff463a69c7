export enum ChannelStatus {
  StatusMaskFullInfo = 1,
  StatusMaskUnsubscribedUserAccess = 2,
  StatusMaskActiveSubscribe = 4,
  StatusMaskMessageUnsubscribed = 8,
  StatusMaskPrivate = 16,
  StatusMaskDeleted = 64,
  StatusMaskGlobal = 128,
}

/** An entry of the menu in a channel's chat; what else it holds is the channel's affair. */
interface ChannelMenu {
  name: string
  [field: string]: unknown
}

export class ChannelInfo {
  channelId!: string
  name!: string
  portrait!: string
  desc!: string
  owner!: string
  /** bits of `ChannelStatus` */
  status!: number
  extra!: string
  updateDt!: number
  menus!: ChannelMenu[]
}

/** Stands for a channel that the IM client doesn't know. */
export class NullChannelInfo extends ChannelInfo {
  constructor(channelId: string) {
    super()
    this.channelId = channelId
    this.name = `<${channelId}>`
  }
}
