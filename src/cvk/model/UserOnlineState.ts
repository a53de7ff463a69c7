/*
 * Reads a user's online state and puts it into a few words. `from` brings the given object into
 * one shape, and `desc` takes the first that applies: the state the user set, the clients online
 * now, the phones and tablets that are offline, or an empty string.
 */
import type Long from 'long'
import { toLong } from '../long'

/**
 * In both lists the position is the number that arrives, so the order must not change.
 */
const customStates = ['未设置', '忙碌', '离开(主动离开)', '离开(长时间未操作)', '隐身']
const platforms = ['', 'iOS', 'Android', 'Windows', 'mac', 'Web', '小程序', 'Linux', 'iPad', 'Android-Pad']
/** phones and tablets: worth naming when they went offline a moment ago */
const handhelds = [1, 2, 8, 9]

export interface UserCustomState {
  state: number
  text: string
}

export interface UserClientState {
  platform: number
  /** 0: online */
  state: number
  lastSeen: Long
}

export class UserOnlineState {
  userId!: string
  customState!: UserCustomState
  clientStates!: UserClientState[]

  static from(given: any): UserOnlineState {
    const states: any[] = given.states ?? given.clientStates ?? []
    return Object.assign(new UserOnlineState(), {
      userId: given.userId,
      customState: { state: given.customState, text: given.customText },
      clientStates: states.map(({ platform, state, lastSeen }) => ({
        platform,
        state,
        lastSeen: toLong(lastSeen),
      })),
    })
  }

  /** Stands after a contact's name. */
  desc(): string {
    const { state, text } = this.customState
    // A set state hides the clients: state 1 with the text `开会` gives `开会忙碌`.
    if (state > 0) return text + (customStates[state] ?? '')
    const names = (clients: UserClientState[]) =>
      clients.map((client) => `${platforms[client.platform] ?? ''} `).join('')
    const online = names(this.clientStates.filter((client) => client.state === 0))
    // An unknown platform leaves only a space, hence the trim. Platforms 1 and 4 give `iOS mac
    // 在线`.
    if (online.trim()) return `${online}在线`
    const recent = names(
      this.clientStates.filter((client) => client.state !== 0 && handhelds.includes(client.platform)),
    )
    return recent.trim() ? `${recent}不久前在线` : ''
  }
}
