import { Config } from '@/base/config'
import { request } from '@/host/http'
import {
  type ConversationKey,
  type Do,
  type Done,
  type LastSet,
  type State,
  TOO_LONG,
  type Wanted,
} from '../protocol'

/** The sign-in is over; the code tells why. */
export class SignInEnded extends Error {
  constructor(readonly code: number) {
    super(`the sign-in has ended: ${code}`)
  }
}

/** The server won't do it, however often it is asked. */
class Refused extends Error {
  constructor(readonly code: number) {
    super(`refused with ${code}`)
  }
}

const TIMEOUT = 20_000
/** Servers refuse addresses that are much longer. */
const LONGEST_QUERY = 8000
/** So many people or groups are asked for at once. */
const RECORDS = 100
const LONGEST_ID = 64
/** How many chats a search may find. */
const FOUND = 500

type Fields = Record<string, unknown>
type Answer = Omit<Done, 'key'>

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
    const query = method === 'GET' ? textsOf(fields) : undefined
    if (String(new URLSearchParams(query)).length > LONGEST_QUERY) throw new Refused(TOO_LONG)
    const { status, data: envelope } = await request({
      url: Config.APP_SERVER + path,
      method,
      headers: { authorization: `Bearer ${token}` },
      timeout: TIMEOUT,
      ...(query ? { query } : { body: fields }),
    })
    const { success, data, message } = Object(envelope)
    if (success === false && typeof data === 'number') {
      throw status === 401 ? new SignInEnded(data) : new Refused(data)
    }
    if (status !== 200 || success !== true) throw new Error(message || `${path}: ${status}`)
    return data
  }

  const get = (path: string, fields: Fields) => ask(path, fields, 'GET')

  /** A refusal is an answer too. */
  async function answerOf(asked: Promise<unknown>): Promise<Answer> {
    try {
      return { code: 0, value: await asked }
    } catch (error) {
      if (error instanceof Refused) return { code: error.code }
      throw error
    }
  }

  /** The ids come from messages too, where anything may stand. */
  async function getRecords(path: string, field: string, ids: string[]) {
    const possible = ids.filter((id) => id.length <= LONGEST_ID)
    const found: unknown[] = []
    for (let i = 0; i < possible.length; i += RECORDS) {
      found.push(...(await get(path, { [field]: possible.slice(i, i + RECORDS) })))
    }
    return found
  }

  return {
    /** What has changed since the change `since` of that data; everything for 0. */
    getChanges: (since: number, data?: string): Promise<State & { lastSet?: LastSet[] }> =>
      get('/conversation/list', { since, data }),
    getUserInfos: (ids: string[]) => answerOf(getRecords('/user/infos', 'userIds', ids)),
    getGroupInfos: (ids: string[]) => answerOf(getRecords('/group/infos', 'groupIds', ids)),
    getMessages: (conversation: ConversationKey, { count, offset = 0, ...wanted }: Wanted) =>
      answerOf(get('/message/history', { conversation, count, fromIndex: offset, wanted })),
    getMessage: (messageId: number) => answerOf(get('/message/history', { messageId })),
    searchMessages: (keyword: string, types: number[], lines: number[]) =>
      answerOf(get('/message/search', { keyword, types, lines, limit: FOUND })),

    canWrite: (op: string) => Object.hasOwn(writes, op),

    /** A repeat under the same key changes nothing. */
    write({ key, op, args }: Do) {
      const [path, fields] = writes[op]!
      return answerOf(ask(path, { ...fields(...args), key }, 'POST'))
    },

    endSession: () => ask('/session/end', {}, 'POST'),
  }
}

/** Nested fields of a query are JSON text. */
const textsOf = (fields: Fields) =>
  Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [
      name,
      typeof value === 'object' ? JSON.stringify(value) : String(value),
    ]),
  )
