import { Config } from '@/base/config'
import { AppError } from '@/base/errors'
import { session } from '@/base/session'
import { cvk } from '@/cvk'
import { invitation } from '@/host/invitation'
import { accept, ask } from './core'

export interface SignInResult {
  userId: string
  access_token: string
  im_token: string
}

/** What needs no sign-in: getting one, and a new password when the old one is lost. */
export const signIn = {
  async sendCode(phone: string) {
    return accept(await ask({ path: '/auth/sms/send', query: { phone } }), '发送失败')
  },

  requestAuthCode: (phone: string) => signIn.sendCode(phone),

  requestResetPasswordAuthCode: (phone: string) => signIn.sendCode(phone),

  loginWithAuthCode: (phone: string, code: string) => begin('/auth/msg', { phone, code }, '登录失败'),

  /** With the token that the carrier gives for the phone's own number */
  loginByaliSDK: (token: string, signal?: AbortSignal) =>
    begin('/auth/code', { authenticationCode: token }, '登录失败', signal),

  loginByPassword: (phone: string, password: string) =>
    begin('/auth/phone', { phone, password }, '登录失败，请检查账号密码'),

  loginWithPassword: (phone: string, password: string) => signIn.loginByPassword(phone, password),

  /** The older sign-in answers in a form of its own: 0 for success, and one token. */
  async login(mobile: string, code: string): Promise<{ userId: string; token: string }> {
    const body = { mobile, code, clientId: cvk.getClientId(), platform: Config.getCVKPlatform() }
    const answer = await ask({ method: 'POST', path: '/login', body })
    if (String(answer.data?.code) !== '0') accept(answer, '登录失败')
    const { userId, token } = answer.data.result ?? {}
    if (!userId || !token) throw new AppError(500, '登录返回数据不完整')
    return { userId, token }
  },

  /** The answer is the bare envelope. */
  async resetPassword(mobile: string, code: string, newPassword: string) {
    const body = { mobile, resetCode: code, newPassword }
    // It ends the user's sign-ins, but for that of the phone which tells its own.
    const headers = { authorization: `Bearer ${session.current?.token ?? ''}` }
    return accept(await ask({ method: 'POST', path: '/up/resetByCode', body }, { headers }))
  },
}

/** As the server names it. */
export interface SignInAnswer {
  user_id: string
  access_token: string
  im_token: string
}

async function begin(
  path: string,
  who: Record<string, string>,
  otherwise: string,
  signal?: AbortSignal,
): Promise<SignInResult> {
  const inviteCode = invitation.code()
  const body = { ...who, platform: Config.getCVKPlatform(), clientId: cvk.getClientId(), inviteCode }
  const { data } = accept<SignInAnswer | undefined>(
    await ask({ method: 'POST', path, body }, { signal }),
    otherwise,
  )
  const { user_id: userId, access_token, im_token } = data ?? {}
  if (!userId || !access_token || !im_token) throw new AppError(500, '登录返回数据不完整')
  invitation.forget()
  return { userId, access_token, im_token }
}
