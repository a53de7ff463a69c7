import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import type { Database } from 'libsql'
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import {
  type ConversationKey,
  type Do,
  type LastSet,
  type Payload,
  SettingScope,
} from '../../src/native/im/protocol'
import { bearer } from '../accounts'
import { Refusal } from '../base/answers'
import { type Check, count, ids, listOf, Malformed, text, whole } from '../base/checks'
import { logFailure } from '../base/failures'
import { input } from '../base/input'
import { all } from '../base/sql'
import { open } from '../base/signedIn'
import type { Context, Feature } from '../context'
import { receiveFile } from '../uploads'
import { conversation } from './arguments'
import { codes, refusalText } from './codes'
import { friendRows, groupRows, memberRows, requestRows, settingRows, userRows } from './peopleRows'
import { boundUnread } from './unread'

/** The IM for phones without the IM module. Who acts is known by the IM token, whatever else a request says. */
export const imOverHttp: Feature = {
  name: 'imOverHttp',
  serve(app, ctx) {
    void app.register(async (own) => serve(own, ctx))
  },
}

/** The sign-in is over, and why. */
class Ended extends Error {
  constructor(readonly code: number) {
    super('登录已失效，请重新登录')
  }
}

/** Nested fields of a query are JSON text. */
const nested =
  <T>(check: Check<T>): Check<T> =>
  (value) => {
    if (typeof value !== 'string') return check(value)
    try {
      return check(JSON.parse(value))
    } catch {
      throw new Malformed()
    }
  }

const WORTH_PACKING = 10_000

const howMany: Check<number> = (value) => count(value ?? 20)
/** Types or lines of conversations: unless told otherwise, those that the app searches. */
const searched: Check<number[]> = (value) => nested(listOf(whole))(value ?? [0, 1, 2])
const anything: Check<unknown> = (value) => value
const record: Check<Record<string, unknown>> = (value) => Object(value)
const success = (data: unknown) => ({ success: true, data, message: '' })

/** Somebody's record as JSON text, as the user may see it. Its path is also the app server's: see there. */
export function userInfo(db: Database, userId: string, request: FastifyRequest) {
  const [record] = userRows(db, userId, [input(request, { userId: text }).userId])
  return success(record ? JSON.stringify(record) : '')
}

/** The arguments of an operation, from the fields of its request. */
type Arguments = (request: FastifyRequest, userId: string) => unknown[]

const fields =
  (...names: string[]): Arguments =>
  (request) => {
    const sent = input(request, Object.fromEntries(names.map((name) => [name, anything])))
    return names.map((name) => sent[name])
  }

type Sent = [to: ConversationKey, content: Payload]

/** By path: the operation that a request stands for. */
const writes: Record<string, [op: string, args: Arguments]> = {
  '/message/send': [
    'sendMessage',
    (request) => {
      const { conversation, content, to } = input(request, {
        conversation: anything,
        content: anything,
        to: anything,
      })
      return [conversation, content, to ?? []]
    },
  ],
  '/message/read': ['readConversation', fields('conversation', 'messageId')],
  '/message/recall': ['recall', fields('messageId')],
  '/message/withdraw': ['withdrawMessage', fields('conversation', 'messageId')],
  '/message/delete': ['deleteMessage', fields('conversation', 'messageId')],
  '/friend/request': ['sendFriendRequest', fields('toUserId', 'reason', 'extra')],
  '/group/create': [
    'createGroup',
    fields('groupId', 'type', 'name', 'portrait', 'extra', 'members', 'memberExtra'),
  ],
  '/group/join': [
    'addMembers',
    (request, userId) => [input(request, { groupId: text }).groupId, [userId], ''],
  ],
  '/group/quit': ['quitGroup', fields('groupId')],
}

const pack = promisify(gzip)

/** A new phone is told everything in one answer: over a slow line it would give up each time before that is there. */
async function sendText(request: FastifyRequest, reply: FastifyReply, json: string) {
  void reply.type('application/json')
  if (json.length < WORTH_PACKING || !/\bgzip\b/.test(String(request.headers['accept-encoding'])))
    return reply.send(json)
  return reply.header('content-encoding', 'gzip').send(await pack(json))
}

function serve(app: FastifyInstance, { db, im, accounts, dataDir }: Context) {
  function userOf(request: FastifyRequest) {
    const token = bearer(request)
    const signIn = accounts.byImToken(token)
    if (!signIn) throw new Ended(accounts.imTokenEnd(token))
    return signIn.userId
  }

  async function answer(userId: string, asked: Omit<Do, 't'>) {
    const { code, value } = await im.answer(userId, { t: 'do', ...asked })
    return code ? { success: false, data: code, message: refusalText(code) } : success(value)
  }

  boundUnread(app)
  app.setErrorHandler<Error & { statusCode?: number }>((error, request, reply) => {
    const said = (status: number, message: string, data?: number) =>
      reply.code(status).send({ success: false, data, message })
    if (error instanceof Ended) return said(401, error.message, error.code)
    if (error instanceof Malformed) return said(400, error.message, codes.malformed)
    if (error instanceof Refusal) return said(error.code, error.message)
    const { statusCode = 500 } = error
    if (statusCode < 500) return said(statusCode, '请求的内容有误', codes.malformed)
    logFailure(`${request.routeOptions.url} failed`, error)
    return said(500, '服务器出了点问题，请稍后再试')
  })

  for (const [path, [op, args]] of Object.entries(writes)) {
    app.post(path, open, async (request) => {
      const userId = userOf(request)
      const asked = { key: input(request, { key: whole }).key, op, args: args(request, userId) }
      const answered = await answer(userId, asked)
      if (answered.success && op === 'sendMessage') dropDraft(userId, asked.args as Sent)
      return answered
    })
  }

  /** These phones keep their drafts to themselves, but may have sent the one that the others have. */
  function dropDraft(userId: string, [to, { type, searchableContent = '' }]: Sent) {
    if (type === MessageContentType.Text)
      im.act(userId).setConversationDraft(to, '', searchableContent.trim())
  }

  /** These phones also keep what they pin and mute: this tells them what was set after it. */
  const lastSet = (userId: string, since: number) =>
    all<LastSet>(
      db,
      `SELECT type, target, line, field, time FROM conversation JOIN lastSet ON lastSet.conversation = id
       WHERE userId = ? AND v > ? AND time <= ?`,
      userId,
      since,
      Date.now(),
    )

  app.get('/conversation/list', open, (request, reply) => {
    const userId = userOf(request)
    const { since, data } = input(request, { since: anything, data: anything })
    im.visit(bearer(request))
    const text = im.changes(userId, whole(since), data)
    if (text === undefined) throw new Refusal(413, '聊天数据太多，这台手机装不下')
    if (since !== undefined) {
      const changes = `${text.slice(0, -1)},"lastSet":${JSON.stringify(lastSet(userId, whole(since)))}}`
      return sendText(request, reply, `{"success":true,"message":"","data":${changes}}`)
    }
    const { conversations } = JSON.parse(text) as { conversations: { conversation: object; gone: boolean }[] }
    return success(conversations.filter(({ gone }) => !gone).map((row) => ({ ...row, ...row.conversation })))
  })

  app.get('/message/history', open, (request) => {
    const userId = userOf(request)
    const { messageId } = input(request, { messageId: whole })
    if (messageId) return answer(userId, { key: 0, op: 'getMessage', args: [messageId] })
    const sent = input(request, {
      conversation: nested(conversation),
      count: howMany,
      fromIndex: whole,
      wanted: nested(record),
    })
    const wanted = { ...sent.wanted, count: sent.count, offset: sent.fromIndex }
    return answer(userId, { key: 0, op: 'getMessages', args: [sent.conversation, wanted] })
  })

  /** The messages of one conversation, or the conversations in which something is found. */
  app.get('/message/search', open, async (request) => {
    const userId = userOf(request)
    const { keyword, limit, types, lines, ...sent } = input(request, {
      keyword: text,
      limit: howMany,
      conversation: (value) => (value === undefined ? undefined : nested(conversation)(value)),
      types: searched,
      lines: searched,
    })
    if (sent.conversation) {
      const args = [sent.conversation, { keyword, count: limit }]
      return answer(userId, { key: 0, op: 'getMessages', args })
    }
    const found = await answer(userId, { key: 0, op: 'searchConversation', args: [keyword, types, lines] })
    return found.success ? success((found.data as unknown[]).slice(0, limit)) : found
  })

  app.get('/user/infos', open, (request) =>
    success(userRows(db, userOf(request), input(request, { userIds: nested(ids) }).userIds)),
  )

  app.get('/group/infos', open, (request) =>
    success(groupRows(db, userOf(request), input(request, { groupIds: nested(ids) }).groupIds)),
  )

  app.get('/group/info', open, (request, reply) => {
    const userId = userOf(request)
    const [group] = groupRows(db, userId, [input(request, { groupId: text }).groupId])
    if (group) return success({ ...group, members: membersFor(userId, group.target) })
    return reply.send({ success: false, data: codes.unknown, message: refusalText(codes.unknown) })
  })

  /** Those who aren't members themselves are told of none. */
  function membersFor(userId: string, groupId: string) {
    const members = memberRows(db, userId, groupId)
    return members.some(({ memberId }) => memberId === userId) ? members : []
  }

  const friendsOf = (userId: string) =>
    friendRows(db, userId, 0)
      .filter(({ gone }) => !gone)
      .map(({ uid }) => uid)

  app.get('/friend/list', open, (request) => success(friendsOf(userOf(request))))

  app.get('/friend/check', open, (request) =>
    success(friendsOf(userOf(request)).includes(input(request, { targetUserId: text }).targetUserId)),
  )

  app.get('/friend/request/unread/count', open, (request) => {
    const received = requestRows(db, userOf(request), 0).filter(({ direction }) => direction === 1)
    return success(received.filter(({ readStatus }) => !readStatus).length)
  })

  app.get('/user/fav', open, (request) => {
    const favourites = settingRows(db, userOf(request), 0).filter(
      ({ scope, value }) => scope === SettingScope.FavouriteUser && value === '1',
    )
    return success(favourites.map(({ key }) => key))
  })

  app.post('/file/upload', open, async (request) => {
    userOf(request)
    return success(await receiveFile(dataDir, request))
  })

  app.post('/session/end', open, (request) => {
    userOf(request)
    im.leave(bearer(request))
    return success(null)
  })
}
