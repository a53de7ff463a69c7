import { Config } from '@/base/config'
import { AppError, NoAnswer } from '@/base/errors'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { getStorageItem } from '@/base/storage'
import { request, type Answer } from '@/host'
import { EndCode } from '@/native/im/protocol'

/** What the app server answers; code 200 is success. */
export interface Envelope<T> {
  code: number
  msg: string
  data: T
}

/** Servers answer with no more rows at once. */
export const MOST_ROWS = 100

export interface Page<T> {
  result: T[]
  total: number
}

/** What liking, following and their like answer: how it stands now, and for how many people. */
export interface Toggled {
  on: boolean
  count: number
}

type Fields = Record<string, any>

export interface Call {
  method?: 'GET' | 'POST' | 'DELETE'
  path: string
  query?: Fields
  body?: unknown
  form?: Fields
}

interface Caller {
  headers?: Record<string, string>
  signal?: AbortSignal
}

/** The user has ended it on another phone: the same as when the IM server tells of it. */
const ends: Record<number, 'closed' | 'kicked-off'> = {
  [EndCode.Closed]: 'closed',
  [EndCode.KickedOff]: 'kicked-off',
  [EndCode.NewPassword]: 'kicked-off',
}

/** The whole HTTP answer to a call of the signed-in user. */
export function send(call: Call): Promise<Answer> {
  return asUser((caller) => ask(call, caller))
}

/** Calls in the name of the signed-in user. The answer counts no more once that user has left. */
export async function asUser(call: (caller: Required<Caller>) => Promise<Answer>): Promise<Answer> {
  if (!session.current) throw new AppError(401, '请先登录')
  const { signal } = session
  const token = getStorageItem('token')
  const answer = await session.within(call({ headers: { authorization: `Bearer ${token}` }, signal }))
  if (answer.data?.code !== 401) return answer
  if (token === getStorageItem('token')) {
    session.end(ends[answer.data.data] ?? 'unauthorized', answer.data.msg || '登录已失效，请重新登录')
  }
  throw new AppError(401, '')
}

/** A call that needs no sign-in. */
export async function ask({ path, ...call }: Call, caller: Caller = {}): Promise<Answer> {
  return request({ url: Config.APP_SERVER + path, ...call, ...caller }).catch(unanswered)
}

export function unanswered(error: unknown): never {
  if (error instanceof AppError) throw error
  logAt('warn', __AT__, '请求没有应答:', error)
  throw new NoAnswer()
}

/** A gateway's own words: the server may have done what was asked. */
const UNANSWERED = [502, 503, 504]

/** The envelope of a call that worked; any other one fails with the server's text. */
export function accept<T>(answer: Answer, otherwise = '请求失败'): Envelope<T> {
  const envelope = answer.data
  // Some replies have it as a text.
  const code = Number(envelope?.code)
  if (code === 200) return envelope
  if (Number.isNaN(code)) {
    // The login page of a network stands in the server's place.
    if (answer.status === 200) throw new NoAnswer()
    const text = `请求失败，状态码：${answer.status}`
    throw UNANSWERED.includes(answer.status) ? new NoAnswer(text) : new AppError(answer.status, text)
  }
  throw new AppError(code, envelope.msg || envelope.message || otherwise)
}

/** What the server answers has the type that the caller names: a record that this folder exports. */
export async function _get<T>(path: string, query?: Fields): Promise<Envelope<T>> {
  return accept(await send({ path, query }))
}

/** Gives the answer's data, or the whole envelope when it carries none. */
export async function _post<T>(
  path: string,
  fields: Fields = {},
  bodyType: 'json' | 'form' = 'json',
): Promise<T> {
  const content = bodyType === 'form' ? { form: fields } : { body: fields }
  const envelope = accept<T>(await send({ method: 'POST', path, ...content }))
  return envelope.data ?? (envelope as T)
}

export async function _delete<T>(path: string, fields: Fields = {}): Promise<T> {
  const envelope = accept<T>(await send({ method: 'DELETE', path, query: fields, body: fields }))
  return envelope.data ?? (envelope as T)
}
