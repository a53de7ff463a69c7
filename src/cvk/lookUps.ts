import type { GroupInfo } from './model/GroupInfo'
import type { UserInfo } from './model/UserInfo'

/**
 * What messages and records ask of the IM client while they are shown. The client puts its own look-ups in when
 * it is loaded; messages and records never import it, since it imports them.
 */
export const lookUps = {
  /** Called when words name somebody, so that whoever shows them can follow the name. */
  naming: () => {},
  myId: () => '',
  user: (_id: string): UserInfo => missing(),
  group: (_id: string): GroupInfo => missing(),
  /** friend alias, else the user's own name, else the id in angle brackets */
  userName: (userId: string) => `<${userId}>`,
  /** the alias in the group first */
  memberName: (_groupId: string, userId: string) => `<${userId}>`,
  secretChatState: (_target: string): number | undefined => undefined,
}

function missing(): never {
  throw new Error('There is no IM client yet')
}
