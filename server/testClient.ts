import { once } from 'node:events'
import { WebSocket } from 'ws'

interface SignedIn {
  userId: string
  accessToken: string
  imToken: string
}

type Answer = { code: number; msg: string; data?: any }

/** Asks a running server as a phone does; with a `body` it posts. */
export async function ask(url: string, body?: unknown, accessToken = ''): Promise<Answer> {
  const headers: Record<string, string> = { authorization: `Bearer ${accessToken}` }
  if (body !== undefined && !(body instanceof FormData)) headers['content-type'] = 'application/json'
  const sent = body === undefined || body instanceof FormData ? body : JSON.stringify(body)
  const answer = await fetch(url, { method: body === undefined ? 'GET' : 'POST', headers, body: sent })
  return answer.json() as Promise<Answer>
}

/** Asks for an SMS code and reads it on the phone. */
export async function codeFor(server: string, number: string): Promise<string> {
  const phone = `test-${number}`
  const sent = await fetch(`${server}/auth/sms/send?phone=${number}`, { headers: { 'x-phone': phone } })
  const { code, msg } = (await sent.json()) as Answer
  if (code !== 200) throw new Error(msg)
  const inbox = new WebSocket(`${server.replace('http', 'ws')}/phone/sms?phone=${phone}`)
  const [sms] = await once(inbox, 'message')
  inbox.close()
  return /验证码 (\d+)/.exec(String(sms))![1]!
}

export async function signIn(server: string, number: string, platform = 2): Promise<SignedIn> {
  const body = { phone: number, code: await codeFor(server, number), platform }
  const { data } = await ask(`${server}/auth/msg`, body)
  return { userId: data.user_id, accessToken: data.access_token, imToken: data.im_token }
}
