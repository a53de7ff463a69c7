import type { FastifyRequest } from 'fastify'
import type { Database } from 'libsql'
import { EndCode } from '../../src/native/im/protocol'
import { Refusal, ok } from '../base/answers'
import { text } from '../base/checks'
import { transaction } from '../base/database'
import { fewAtOnce } from '../base/fewAtOnce'
import { open } from '../base/signedIn'
import { Tries } from '../base/tries'
import { invite } from '../commissions/invitations'
import type { Context, Feature } from '../context'
import { bearer } from '.'
import { CarrierTokens } from './carrier'
import { hashPassword, isPassword } from './passwords'
import { createUser, findByPhone, getUser, isNumber, updateUser } from './users'

type Fields = Record<string, unknown>

const field = (fields: unknown, name: string) => text(Object(fields)[name])

/** Signing in by SMS code, password or the phone's own number, and changing the password. */
export const signingIn: Feature = {
  name: 'signingIn',
  serve(app, ctx) {
    const { codes } = ctx
    const tries = new Tries(10, (minutes) => `密码错误次数过多，请 ${minutes} 分钟后再试，或用验证码登录`)
    // Strangers may ask, and each check takes a while of what files are read with, too.
    const checked = fewAtOnce(2, 50)
    const carrier = new CarrierTokens()
    const userOf = (phone: string, body: unknown) =>
      findByPhone(ctx.db, phone) ?? signUp(ctx.db, phone, field(body, 'inviteCode'))

    app.get<{ Querystring: Fields }>('/auth/sms/send', open, (request) => {
      const phone = wholeNumber(request.query)
      const code = codes.create(phone)
      const sms = `【Tessaly】验证码 ${code}，5 分钟内有效。请勿告诉他人。`
      ctx.phones.sms(phoneOf(request), phone, sms)
      return ok()
    })

    app.post<{ Body: Fields }>('/auth/msg', open, (request) => {
      const { body } = request
      const phone = field(body, 'phone')
      codes.use(phone, field(body, 'code'), useOf(request))
      return signIn(ctx, userOf(phone, body).id, body)
    })

    /** The carrier knows which card is in the phone; here the phone's panel says it. */
    app.post<{ Body: Fields }>('/phone/carrier/token', open, ({ body }) =>
      ok({ token: carrier.create(wholeNumber(body)) }),
    )

    app.post<{ Body: Fields }>('/auth/code', open, ({ body }) => {
      const phone = carrier.use(field(body, 'authenticationCode'))
      return signIn(ctx, userOf(phone, body).id, body)
    })

    app.post<{ Body: Fields }>('/auth/phone', open, async ({ body }) => {
      const phone = wholeNumber(body)
      const stored = findByPhone(ctx.db, phone)?.passwordHash
      const right = await checked(() => tries.try(phone, () => isPassword(field(body, 'password'), stored)))
      // The check takes a while, in which the account may be closed or get a new password.
      const user = findByPhone(ctx.db, phone)
      if (!user || !right || user.passwordHash !== stored)
        throw new Refusal(400, '手机号或密码错误。没有设置过密码的账号请用验证码登录')
      return signIn(ctx, user.id, body)
    })

    app.post<{ Body: Fields }>('/up/resetByCode', open, async (request) => {
      const { body } = request
      const password = newPassword(body)
      const phone = field(body, 'mobile')
      codes.use(phone, field(body, 'resetCode'), useOf(request))
      const user = findByPhone(ctx.db, phone)
      if (!user) throw new Refusal(404, '该手机号还没有账号，请用验证码登录')
      setPassword(ctx, user.id, await hashPassword(password), request)
      tries.forget(phone)
      return ok()
    })

    app.post<{ Body: Fields }>('/up/resetByOldPwd', async (request) => {
      const user = getUser(ctx.db, request.me)!
      const password = newPassword(request.body)
      const old = field(request.body, 'oldPassword')
      const right = await tries.try(user.phone ?? '', () => isPassword(old, user.passwordHash))
      if (!right) throw new Refusal(400, '原密码错误')
      const hash = await hashPassword(password)
      // Somebody may have signed this phone off meanwhile.
      setPassword(ctx, ctx.accounts.me(request), hash, request)
      return ok()
    })
  },
}

function wholeNumber(fields: unknown) {
  const phone = field(fields, 'phone')
  if (!isNumber(phone)) throw new Refusal(400, '手机号码错误')
  return phone
}

function phoneOf(request: FastifyRequest) {
  const id = request.headers['x-phone']
  return typeof id === 'string' ? id : undefined
}

/** What a code serves for, and on which phone. */
function useOf(request: FastifyRequest) {
  const phone = phoneOf(request)
  return phone && `${request.routeOptions.url} ${phone}`
}

function newPassword(body: unknown) {
  const password = field(body, 'newPassword')
  if (password.length < 6) throw new Refusal(400, '密码长度不能少于6位')
  return password
}

/** Whoever was signed in with the old one is so no more, but for the phone that asks. */
function setPassword(ctx: Context, userId: string, passwordHash: string, request: FastifyRequest) {
  updateUser(ctx.db, userId, { passwordHash })
  const others = ctx.accounts.signOffOthers(userId, bearer(request))
  for (const token of others) ctx.im.endSession(token, EndCode.NewPassword)
}

/** A new account. It belongs among the invitees of whoever gave the code that the phone came with. */
function signUp(db: Database, phone: string, inviteCode: string) {
  return transaction(db, () => {
    const user = createUser(db, { phone })
    invite(db, user.id, inviteCode)
    return user
  })
}

function signIn(ctx: Context, userId: string, body: unknown) {
  const platform = Number(field(body, 'platform')) || 0
  const { accessToken, imToken, replaced } = ctx.accounts.signIn(userId, platform)
  for (const token of replaced) ctx.im.endSession(token, EndCode.KickedOff)
  return ok({ user_id: userId, access_token: accessToken, im_token: imToken })
}
