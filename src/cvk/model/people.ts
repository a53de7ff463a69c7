import type { GroupInfo } from './GroupInfo'
import type { UserInfo } from './UserInfo'

/** How records look up the people and groups that they name; the client puts its own look-ups in. */
export const people = {
  user: (_id: string): UserInfo => missing(),
  group: (_id: string): GroupInfo => missing(),
}

function missing(): never {
  throw new Error('There is no IM client yet')
}
