import { Config } from '@/base/config'
import type { Conversation, UserInfo } from '@/cvk'
import type { Person } from './records'
import { contactState, pickState as state } from './state'

/** The list without what `same` finds, or with the item when it finds nothing. */
export function toggled<T>(list: T[], item: T, same: (other: T) => boolean): T[] {
  const left = list.filter((other) => !same(other))
  return left.length < list.length ? left : [...list, item]
}

export const pick = {
  /** The starred friends followed by all: nobody invites or recommends their own file transfer account. */
  friendsToPick: () =>
    [...contactState.favContactList, ...contactState.friendList].filter(
      ({ uid }) => uid !== Config.FILE_HELPER_ID,
    ),

  pickOrUnpickUser(user: Person) {
    state.users = toggled(state.users, user, ({ uid }) => uid === user.uid)
  },

  isUserPicked: (user: UserInfo) => state.users.some(({ uid }) => uid === user.uid),

  pickOrUnpickConversation(conversation: Conversation) {
    state.conversations = toggled(state.conversations, conversation, (other) => conversation.equal(other))
  },
}
