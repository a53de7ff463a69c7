/*
 * Checks sign-in by code and by password and the closing of accounts, partly on bare objects and
 * partly over HTTP. Codes and Tries are driven directly, with a faked clock that is moved to the
 * very millisecond at which a limit ends. The route tests build a fastify app around a test
 * database and replace Tries.prototype.try, so that they decide what happens while a password is
 * being looked at. The last test closes an account that has a friend, an open request and two
 * groups, then reads what the others still see.
 */
import fastify from 'fastify'
import { afterEach, expect, test, vi } from 'vitest'
import { updateTables } from '../base/tables'
import { Tries } from '../base/tries'
import type { Context } from '../context'
import { testServer } from '../im/testServer'
import { serveFeatures } from '../serveFeatures'
import { createAccounts } from '.'
import { closing } from './closing'
import { Codes } from './codes'
import { nearby } from './nearby'
import { hashPassword, isPassword } from './passwords'
import { signingIn } from './signIn'
import { createUser, findByPhone, getUser, updateUser } from './users'

// A faked clock would otherwise stay on for the tests that follow.
afterEach(() => void vi.useRealTimers())

const PHONE = '13800000001'

/** What a try at a code comes to: nothing, or the server's words. */
function attempt(codes: Codes, code: string) {
  try {
    codes.use(PHONE, code)
    return 'right'
  } catch (error) {
    return (error as Error).message
  }
}

/**
 * Adding one, modulo 10 000, can't give the same code again: 0041 becomes 0042, and 9999 becomes
 * 0000. The padding keeps four digits.
 */
const wrong = (code: string) => String((Number(code) + 1) % 10_000).padStart(4, '0')

test('a code holds for one use, five tries and five minutes', () => {
  vi.useFakeTimers()
  const codes = new Codes()
  expect(attempt(codes, '0000')).toBe('请先获取验证码')

  const used = codes.create(PHONE)
  // The order counts: the wrong try leaves four, the right one empties the code, and the same code
  // then finds nothing to use, since no `by` was given that would let it count again.
  expect([wrong(used), used, used].map((code) => attempt(codes, code))).toEqual([
    '验证码错误，请重新输入',
    'right',
    '请先获取验证码',
  ])

  const guessed = codes.create(PHONE)
  // Each wrong try takes one of five. The fourth leaves one and still asks for another try; the
  // fifth leaves none, and from then on even the right code is refused.
  const tries = Array.from({ length: 5 }, () => attempt(codes, wrong(guessed)))
  expect(tries[3]).toBe('验证码错误，请重新输入')
  expect([tries[4], attempt(codes, guessed)]).toEqual(Array(2).fill('验证码错误次数过多，请重新获取'))

  const late = codes.create(PHONE)
  // Exactly five minutes: a code is over as soon as its age equals its life.
  vi.advanceTimersByTime(5 * 60_000)
  expect(attempt(codes, late)).toBe('验证码已过期，请重新获取')
})

test('a code counts again for the phone that it has served, in case the answer was lost', () => {
  vi.useFakeTimers()
  const codes = new Codes()
  // Hands expect a function, so the code is used only when the matcher runs, once for each line
  // below.
  const use = (code: string, by: string) => expect(() => codes.use(PHONE, code, by))
  const code = codes.create(PHONE)
  use(code, 'sign-in a').not.toThrow()
  use(code, 'sign-in a').not.toThrow()
  // Another purpose doesn't match, and the failed try also wipes the memory of the use. That is
  // why the next line fails for the purpose that worked before.
  use(code, 'password a').toThrow('请先获取验证码')
  // Whoever guesses has one try.
  use(code, 'sign-in a').toThrow('请先获取验证码')

  const late = codes.create(PHONE)
  use(late, 'sign-in a').not.toThrow()
  // At exactly two minutes the repeat no longer counts. The code would have lived for five, but
  // its use has emptied it, so the answer is that there is none.
  vi.advanceTimersByTime(2 * 60_000)
  use(late, 'sign-in a').toThrow('请先获取验证码')
})

test('five codes in ten minutes are enough for a number', () => {
  vi.useFakeTimers()
  const codes = new Codes()
  for (let i = 0; i < 5; i++) codes.create(PHONE)
  // All five were made at the same moment, so the oldest leaves the window in a full ten minutes,
  // which is the number in the message.
  expect(() => codes.create(PHONE)).toThrow('获取验证码太频繁，请 10 分钟后再试')
  codes.create('13800000002')
  vi.advanceTimersByTime(10 * 60_000)
  expect(codes.create(PHONE)).toMatch(/^\d{4}$/)
})

test('all numbers together get so many codes in a minute', () => {
  vi.useFakeTimers()
  const codes = new Codes()
  const ask = (i: number) => codes.create(String(13800000000 + i))
  // Each code goes to a number of its own, so the limit of five for one number stays out of the
  // way and only the common one of 300 is reached.
  for (let i = 0; i < 300; i++) ask(i)
  expect(() => ask(300)).toThrow('现在获取验证码的人太多，请 1 分钟后再试')
  vi.advanceTimersByTime(60_000)
  expect(ask(300)).toMatch(/^\d{4}$/)
})

test('ten wrong passwords in ten minutes are enough for a number, also all at once', async () => {
  // Only the date is faked: the hashing and the promises below have to go on in real time.
  vi.useFakeTimers({ toFake: ['Date'] })
  const refused = '密码错误次数过多，请 10 分钟后再试'
  const tries = new Tries(10, (minutes) => `密码错误次数过多，请 ${minutes} 分钟后再试`)
  const stored = await hashPassword('right')
  const attempt = (password: string, phone = PHONE) =>
    tries.try(phone, () => isPassword(password, stored)).catch((error) => error.message)
  // Twelve guesses start before any hash is done. Ten get their false and two are refused, so a
  // try has to count when it starts and not when it fails.
  const guesses = await Promise.all(Array.from({ length: 12 }, () => attempt('wrong')))
  expect(guesses).toEqual([...Array(10).fill(false), refused, refused])
  // The right password is refused too while the limit holds, or guessing could simply go on.
  expect(await attempt('right')).toBe(refused)
  expect(await attempt('right', '13800000002')).toBe(true)
  vi.advanceTimersByTime(10 * 60_000)
  expect(await attempt('right')).toBe(true)
})

test('many passwords at once are looked at one after the other, and too many not at all', async () => {
  const { db } = testServer()
  const app = fastify()
  await serveFeatures(app, { db, accounts: createAccounts(db) } as unknown as Context, [signingIn])
  let busy = 0
  let most = 0
  // Stands in for the password check: it counts how many are inside at once, and waits a turn of
  // the event loop so that others could get in meanwhile.
  vi.spyOn(Tries.prototype, 'try').mockImplementation(async () => {
    most = Math.max(most, ++busy)
    await new Promise(setImmediate)
    busy--
    return false
  })
  const signIn = (phone: string) => app.inject({ method: 'POST', url: '/auth/phone', payload: { phone } })
  const answers = await Promise.all(Array.from({ length: 60 }, (_, n) => signIn(`138000000${10 + n}`)))
  const told = answers.filter((answer) => answer.json().msg === '请稍后再试')
  // Never more than two ran together, and 8 of the 60 were turned away, which leaves 52 that got
  // their turn.
  expect([most, told.length]).toEqual([2, 8])
  expect((await signIn('x'.repeat(1000))).json()).toEqual({ code: 400, msg: '手机号码错误' })
  // The spy sits on the prototype that all Tries share, so it has to go before the next test.
  vi.restoreAllMocks()
})

test('nobody signs in to an account that is closed while the password is looked at', async () => {
  const { db, im } = testServer('an')
  updateUser(db, 'an', { phone: PHONE })
  const accounts = createAccounts(db)
  const app = fastify()
  const features = [signingIn, closing]
  await serveFeatures(app, { db, im, accounts, features } as unknown as Context, features)
  const headers = { authorization: `Bearer ${accounts.signIn('an', 2).accessToken}` }
  // The account is closed in the middle of the check, which then still says that the password was
  // right. Sign-in has to notice the closing after the wait.
  vi.spyOn(Tries.prototype, 'try').mockImplementationOnce(async () => {
    await app.inject({ url: '/user/info/cancel', headers })
    return true
  })
  const answer = await app.inject({ method: 'POST', url: '/auth/phone', payload: { phone: PHONE } })
  expect(answer.json()).toMatchObject({ code: 400 })
})

test('closing an account frees its number and leaves friends, groups and chats in order', async () => {
  const { db, im, state } = testServer('an', 'bo', 'cy')
  updateUser(db, 'an', { phone: PHONE, passwordHash: 'salt.hash' })
  im.act('an').sendFriendRequest('bo', '', '')
  im.act('bo').handleFriendRequest('an', true)
  // Stays unanswered, so that closing has an open request to deal with.
  im.act('cy').sendFriendRequest('an', '', '')
  const shared = im.act('an').createGroup('', 2, '徒步', '', '', ['bo', 'cy'], '')
  // Nobody else is in this group, so closing has to dismiss it instead of finding a new owner.
  im.act('an').createGroup('', 2, '独自', '', '', [], '')

  const accounts = createAccounts(db)
  const { accessToken, imToken } = accounts.signIn('an', 2)
  const app = fastify()
  const features = [nearby, closing]
  // Closing calls the `forget` of nearby, which deletes from its table; without this step the
  // table wouldn't exist.
  updateTables(db, features)
  await serveFeatures(app, { db, im, accounts, features } as unknown as Context, features)
  const headers = { authorization: `Bearer ${accessToken}` }
  const cancel = () => app.inject({ url: '/user/info/cancel', headers })
  expect((await cancel()).json()).toEqual({ code: 200, msg: 'success' })
  // The session row is kept and marked as ended, so the same token now learns why it fails: -3 is
  // EndCode.Closed.
  expect((await cancel()).json()).toEqual({ code: 401, msg: '这个账号已注销', data: -3 })
  expect(accounts.imTokenEnd(imToken)).toBe(-3)

  expect(getUser(db, 'an')).toMatchObject({ deleted: 1, phone: null, passwordHash: '' })
  expect(findByPhone(db, PHONE)).toBeUndefined()
  expect(createUser(db, { phone: PHONE }).id).not.toBe('an')
  expect(state('an')).toMatchObject({ members: [], messages: [] })
  expect(state('bo').friends.filter(({ uid }) => uid === 'an')).toMatchObject([{ gone: true }])
  // Neither bo nor cy is a manager, so the group goes to bo, who comes first by place.
  expect(state('bo').groups).toMatchObject([{ target: shared, owner: 'bo', memberCount: 2 }])
  expect(state('cy').requests).toMatchObject([{ target: 'an', status: 3 }])
})
