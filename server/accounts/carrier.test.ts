/*
 * Follows a carrier token from the route that gives it out to the sign-in that uses it up.
 * Requests run through a test app whose accounts are set to real ones on its database.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { testApp } from '../testApp'
import { createAccounts } from '.'
import { signingIn } from './signIn'
import { findByPhone } from './users'

afterEach(() => void vi.useRealTimers())

const PHONE = '13900000021'

test("the carrier's token signs in its own number, once and within a minute", async () => {
  const { ctx, post } = await testApp([signingIn])
  ctx.accounts = createAccounts(ctx.db)
  const tokenFor = async (phone: string) => (await post('/phone/carrier/token', { phone })).json().data.token
  const signIn = async (authenticationCode: string, others = {}) =>
    (await post('/auth/code', { authenticationCode, platform: 2, ...others })).json()

  const token = await tokenFor(PHONE)
  // The body names another number on purpose: only the one behind the token may get an account.
  const { code, data } = await signIn(token, { phone: '13900000022' })
  expect(code).toBe(200)
  expect(findByPhone(ctx.db, PHONE)?.id).toBe(data.user_id)
  expect(findByPhone(ctx.db, '13900000022')).toBeUndefined()

  const refused = { code: 400, msg: '一键登录已失效，请重试' }
  expect(await signIn(token)).toMatchObject(refused)
  expect(await signIn('')).toMatchObject(refused)
  // With only the date faked, requests still run; after exactly 60 000 ms the token is over.
  vi.useFakeTimers({ toFake: ['Date'] })
  const late = await tokenFor(PHONE)
  vi.advanceTimersByTime(60_000)
  expect(await signIn(late)).toMatchObject(refused)
  expect((await signIn(await tokenFor(PHONE))).data.user_id).toBe(data.user_id)
})
