import { Config } from '@/base/config'
import { request } from '@/host/http'
import type { ConversationKey, Do, Done, GroupRow, State, UserRow, Wanted } from '../protocol'

/** The sign-in is over; the code tells why. */
export class SignInEnded extends Error {
  constructor(readonly code: number) {
    super(`the sign-in has ended: ${code}`)
  }
}

const TIMEOUT = 20_000

type Fields = Record<string, unknown>

/** The fields of the request that an operation stands for, by its arguments. */
const writes: Record<string, [path: string, fields: (...args: any[]) => Fields]> = {
  sendMessage: [
    '/message/send',
    (conversation, content, to) => ({ conversation, content, to, timestamp: Date.now() }),
  ],
  readConversation: ['/message/read', (conversation, messageId) => ({ conversation, messageId })],
  recall: ['/message/recall', (messageId) => ({ messageId })],
  withdrawMessage: ['/message/withdraw', (conversation, messageId) => ({ conversation, messageId })],
  deleteMessage: ['/message/delete', (conversation, messageId) => ({ conversation, messageId })],
  sendFriendRequest: ['/friend/request', (toUserId, reason, extra) => ({ toUserId, reason, extra })],
  createGroup: [
    '/group/create',
    (groupId, type, name, portrait, extra, members, memberExtra) => ({
      groupId,
      type,
      name,
      portrait,
      extra,
      members,
      memberExtra,
    }),
  ],
  joinGroup: ['/group/join', (groupId) => ({ groupId })],
  quitGroup: ['/group/quit', (groupId) => ({ groupId })],
}

/** The IM server's requests, for phones without the IM module. The token says who asks. */
export function corvaneHttpApi(token: string) {
  async function ask(path: string, fields: Fields, method: 'GET' | 'POST') {
    const texts = Object.entries(fields).map(([name, value]) => [
      name,
      typeof value === 'object' ? JSON.stringify(value) : value,
    ])
    const { status, data: envelope } = await request({
      url: Config.APP_SERVER + path,
      method,
      headers: { authorization: `Bearer ${token}` },
      timeout: TIMEOUT,
      ...(method === 'GET' ? { query: Object.fromEntries(texts) } : { body: fields }),
    })
    const { success, data, message } = Object(envelope)
    if (status === 401 && typeof data === 'number') throw new SignInEnded(data)
    if (status !== 200 || typeof success !== 'boolean') throw new Error(message || `${path}: ${status}`)
    return { success, data }
  }

  async function get<T>(path: string, fields: Fields): Promise<T> {
    const { success, data } = await ask(path, fields, 'GET')
    if (!success) throw new Error(`${path}: refused with ${data}`)
    return data
  }

  const done = (key: number, { success, data }: { success: boolean; data: any }): Done =>
    success ? { key, code: 0, value: data } : { key, code: data }

  return {
    /** What has changed since the change `since`; everything for 0. */
    getChanges: (since: number) => get<State>('/conversation/list', { since }),
    getUserInfos: (userIds: string[]) => get<UserRow[]>('/user/infos', { userIds }),
    getGroupInfos: (groupIds: string[]) => get<GroupRow[]>('/group/infos', { groupIds }),

    async getMessages(key: number, conversation: ConversationKey, { count, offset = 0, ...wanted }: Wanted) {
      const fields = { conversation, count, fromIndex: offset, wanted }
      return done(key, await ask('/message/history', fields, 'GET'))
    },

    searchMessages: async (key: number, keyword: string) =>
      done(key, await ask('/message/search', { keyword }, 'GET')),

    canWrite: (op: string) => Object.hasOwn(writes, op),

    /** A repeat under the same key changes nothing. */
    async write({ key, op, args }: Do) {
      const [path, fields] = writes[op]!
      return done(key, await ask(path, { ...fields(...args), key }, 'POST'))
    },

    endSession: () => ask('/session/end', {}, 'POST'),
  }
}
