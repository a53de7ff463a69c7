import type { Core } from './core'
import { operations, type SupportedOperation } from './operations'

/** What the server does as it is asked. What comes of it arrives as rows before the answer. */
const names = [
  'modifyMyInfo',
  'sendFriendRequest',
  'handleFriendRequest',
  'setFriendAlias',
  'deleteFriend',
  'setBlackList',
  'createGroup',
  'setFavGroup',
  'addMembers',
  'kickoffMembers',
  'quitGroup',
  'dismissGroup',
  'setGroupManager',
  'transferGroup',
  'listenChannel',
  'getChatroomInfo',
  'watchOnlineState',
  'unwatchOnlineState',
  'getAuthCode',
  'configApplication',
] as const satisfies SupportedOperation[]

/** The server writes the notices of a group itself. */
const notForServer = ['lines', 'notice']
const callbacks = ['success', 'failure']

export function atServer(core: Core) {
  const operation = (name: SupportedOperation) => {
    const given = operations[name].arguments.filter((argument) => !callbacks.includes(argument))
    return (...values: unknown[]) =>
      core.ask(name, ...values.filter((_, i) => !notForServer.includes(given[i]!)))
  }
  return Object.fromEntries(names.map((name) => [name, operation(name)])) as Record<
    (typeof names)[number],
    (...values: unknown[]) => Promise<any>
  >
}
