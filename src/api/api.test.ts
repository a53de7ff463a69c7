import { beforeEach, expect, test, vi } from 'vitest'
import { AppError, errorText, NoAnswer } from '@/base/errors'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { installImDouble } from '@/native/im/testDouble'
import { appServerApi, conferenceApi } from '.'
import { activityApi } from './activities'
import { aichat } from './aichat'
import { barsApi } from './bars'
import { cardsApi } from './cards'
import { commission } from './commission'
import { momentsApi } from './moments'

const request = vi.hoisted(() => vi.fn())
const upload = vi.hoisted(() => vi.fn())
vi.mock('@/host/http', () => ({ request, uploadFile: upload }))

installImDouble({ getClientId: () => 'phone' })
const ended = vi.fn()
session.onEnded(ended)

const answer = (data: unknown, status = 200) => request.mockResolvedValueOnce({ status, data })
const sent = () => request.mock.lastCall![0]

beforeEach(() => {
  session.end('signed-out')
  session.begin({ userId: 'ann', token: 'secret', imToken: 'im' })
  request.mockReset()
  ended.mockReset()
})

const tokens = { user_id: 'ann', access_token: 'a', im_token: 'i' }

test.each<[string, unknown, number, unknown]>([
  ['signs in', { code: 200, data: tokens }, 200, { userId: 'ann', access_token: 'a', im_token: 'i' }],
  ["has the server's text", { code: 400, msg: '验证码错误' }, 200, '验证码错误'],
  ['reads an older text field', { code: 400, message: '已停用' }, 200, '已停用'],
  ['has a text of its own', { code: 400 }, 200, '登录失败'],
  ['misses a token', { code: 200, data: { ...tokens, im_token: '' } }, 200, '登录返回数据不完整'],
  ['misses everything', { code: 200 }, 200, '登录返回数据不完整'],
  ['gets no envelope', '<html>', 502, '请求失败，状态码：502'],
  ['meets the login page of a network', '<html>', 200, '网络错误，请稍后重试'],
])('a sign-in that %s', async (_what, data, status, outcome) => {
  answer(data, status)
  const result = await appServerApi.loginWithAuthCode('13800000001', '1234').catch(errorText)
  expect(result).toEqual(outcome)
  expect(sent().headers?.authorization).toBeUndefined()
})

test('a server that does not answer has a clear text, and nobody is signed out', async () => {
  request.mockRejectedValue(new Error('request:fail'))
  expect(await appServerApi.sendCode('1').catch(errorText)).toBe('网络错误，请稍后重试')
  expect(await appServerApi.getGiftList().catch(errorText)).toBe('网络错误，请稍后重试')
  expect(session.current).not.toBeNull()
})

test.each([
  [504, true],
  [500, false],
])('a gateway that waited in vain is no answer: %s', async (status, isNone) => {
  answer('<html>', status)
  expect((await appServerApi._post('/wallet/withdraw').catch((error) => error)) instanceof NoAnswer).toBe(
    isNone,
  )
})

test('without a sign-in the user is told to sign in, and the server is not asked', async () => {
  session.end('signed-out')
  expect(await appServerApi.getGiftList().catch(errorText)).toBe('请先登录')
  expect(request).not.toHaveBeenCalled()
})

test('a pay password is in no address', async () => {
  const pay = { payType: 0, password: '012345' } as const
  const calls = [
    () => appServerApi.buyGold({ amount: '5', ...pay }),
    () => appServerApi.joinPayGroup({ gid: 'g', price: 5, duration: 30, ...pay }),
  ]
  for (const call of calls) {
    answer({ code: 200 })
    await call()
    expect(sent()).toMatchObject({ method: 'POST', form: pay })
  }
})

test('an error tells its code to the log and its text to the user', () => {
  expect(String(new AppError(403, '没有权限'))).toBe('403-没有权限')
  expect(errorText(new TypeError('x is undefined'))).toBe('操作失败')
})

test('a refused token ends the session once, and every call settles without a word', async () => {
  answer({ code: 401, msg: '请重新登录' })
  answer({ code: 401, msg: '请重新登录' })
  const calls = [appServerApi._get('/a'), appServerApi._post('/b')]
  expect(await Promise.all(calls.map((call) => call.catch(errorText)))).toEqual(['', ''])
  expect(ended).toHaveBeenCalledExactlyOnceWith('unauthorized', '请重新登录')
  expect(getStorageItem('token')).toBe('')
})

test.each([
  ['closed', -3],
  ['kicked-off', -6],
  ['kicked-off', -7],
])('a phone that was %s by another one keeps nothing of the account (%i)', async (why, data) => {
  answer({ code: 401, msg: '请重新登录', data })
  await appServerApi._get('/a').catch(errorText)
  expect(ended).toHaveBeenCalledExactlyOnceWith(why, '请重新登录')
})

test("a late 401 for an older token doesn't sign out the user who has it no more", async () => {
  answer({ code: 401 })
  const call = appServerApi._get('/a').catch(errorText)
  setStorageItem('token', 'newer')
  expect(await call).toBe('')
  expect(ended).not.toHaveBeenCalled()
})

test('what is answered after the session has ended reaches nobody', async () => {
  answer({ code: 200, data: { userId: 'ann', veyraId: '1', cover: 'c' } })
  const call = appServerApi.getUserInfo().catch(errorText)
  session.begin({ userId: 'eve', token: 'other', imToken: 'im' })
  expect(await call).toBe('')
})

test('a POST gives the data, or the envelope when there is none', async () => {
  answer({ code: 200, data: 0 })
  expect(await appServerApi._post('/a', { x: 1 }, 'form')).toBe(0)
  expect(sent()).toMatchObject({ form: { x: 1 }, headers: { authorization: 'Bearer secret' } })
  const bare = { code: 200, data: null }
  answer(bare)
  expect(await appServerApi._post('/a')).toEqual(bare)
})

const requestId = expect.any(String)

test.each<[string, () => Promise<unknown>, object]>([
  ['/bbs/info/page', () => barsApi.getAllBbsList(2, 5), { query: { pageNo: 2, pageSize: 5 } }],
  [
    '/group/user/card/set',
    () => cardsApi.cardIntoGroup({ cardId: '7', gid: 'g' }),
    { form: { cardId: '7', gid: 'g' } },
  ],
  ['/activity/order/create', () => activityApi.createActivityOrder([5]), { body: { items: [5], requestId } }],
  [
    '/activity/order/pay',
    () => activityApi.payActivityOrder('n', 1),
    { query: { orderNo: 'n', payType: 1, requestId } },
  ],
  [
    '/decorations/purchase',
    () => appServerApi.purchaseDecoration('d', 'frame'),
    { body: { decorationId: 'd', type: 'frame', requestId } },
  ],
  ['/conference/recording/9', () => conferenceApi.recordConference('9', true), { body: { recording: true } }],
  ['/commission/bank/a%2Fb/unbind', () => commission.unbindBankCard('a/b'), { method: 'POST' }],
  ['/invite/code/generate', () => commission.generateInvitationCode(), { body: { type: 1, requestId } }],
])('asks %s', async (path, call, asked) => {
  answer({ code: 200, data: { result: [], records: [] } })
  await call()
  expect(sent()).toMatchObject({ url: expect.stringMatching(`${path}$`), ...asked })
  answer({ code: 404, msg: '没有这个地址' })
  expect(await call().catch(errorText)).toBe('没有这个地址')
})

test('rewards for invitations are records of one kind, whatever else is asked for', async () => {
  answer({ code: 200, data: { records: [], total: 0 } })
  const query = { pageNo: 2, pageSize: 10, commissionType: 3 }
  await commission.getInvitationRewards(query)
  expect(sent().query).toEqual({ pageNum: 2, pageSize: 10, commissionType: 1 })
  answer({ code: 200 })
  await commission.getUpgradeRecords({ pageNo: 2 })
  expect(sent().query).toEqual({ pageNum: 2 })
})

test.each<[unknown, unknown]>([
  [
    { code: 0, result: { userId: 'ann', token: 't' } },
    { userId: 'ann', token: 't' },
  ],
  [
    { code: '0', result: { userId: 'ann', token: 't' } },
    { userId: 'ann', token: 't' },
  ],
  [{ code: 0, result: { userId: 'ann' } }, '登录返回数据不完整'],
  [{ code: 200, data: tokens }, '登录返回数据不完整'],
  [{ code: 7, message: '验证码错误' }, '验证码错误'],
])('the older sign-in reads %j', async (data, outcome) => {
  answer(data)
  expect(await appServerApi.login('13800000001', '1234').catch(errorText)).toEqual(outcome)
  expect(sent().headers?.authorization).toBeUndefined()
})

test('the AI is told what was said before, and what fails leaves the talk as it was', async () => {
  const says = (content: string) => answer({ model: 'm', choices: [{ message: { content } }] })
  says('在')
  await aichat.sendMessage('在吗')
  says('好')
  await aichat.sendMessage('写首诗', false)
  answer({ code: 502, msg: '没有应答' })
  expect(await aichat.sendMessage('？').catch(errorText)).toBe('没有应答')
  answer({ choices: [] })
  expect(await aichat.sendMessage('？').catch(errorText)).toBe('AI响应格式错误')
  const talk = [
    { role: 'user', content: '在吗' },
    { role: 'assistant', content: '在' },
  ]
  expect(sent().body.messages).toEqual([...talk, { role: 'user', content: '？' }])
  expect(aichat.getHistory()).toEqual(talk)
  aichat.clearHistory()
  expect(aichat.getHistory()).toEqual([])
})

test.each<[string, (id: string) => Promise<unknown>]>([
  ['topic', barsApi.deletePost],
  ['answer to one', barsApi.deleteFloor],
  ['card', cardsApi.deleteMyCard],
  ['message on a card', (id) => cardsApi.deleteCardComment(Number(id))],
  ['post for friends', (id) => momentsApi.deleteMoment(Number(id))],
  ["group's identity", (id) => appServerApi.deleteIdentity(Number(id))],
  ['meeting', conferenceApi.destroyConference],
])('a %s that is gone already counts as deleted; one that stays doesn’t', async (_, remove) => {
  answer({ code: 404, msg: '已不存在' })
  await remove('7')
  answer({ code: 403, msg: '不能删除' })
  expect(await remove('7').catch(errorText)).toBe('不能删除')
})

test('a save that waits for another one is not made in the name of the next user', async () => {
  request.mockImplementation(({ signal }) => new Promise((_, fail) => (signal.onabort = fail)))
  const saves = [appServerApi.completeUserInfo({ gender: 1 }), appServerApi.completeUserInfo({ gender: 2 })]
  await vi.waitFor(() => expect(request).toHaveBeenCalledOnce())
  session.begin({ userId: 'eve', token: 'other', imToken: 'im' })
  expect(await Promise.all(saves.map((save) => save.catch(errorText)))).toEqual(['', ''])
  expect(request).toHaveBeenCalledOnce()
})

test('an upload that fails always tells its caller', async () => {
  const failed = vi.fn()
  upload.mockResolvedValueOnce({ status: 200, data: { code: 500, msg: '文件太大' } })
  await appServerApi.uploadimgFile('file:///a.png', vi.fn(), failed)
  for (const error of [new Error('offline'), new AppError(0, '文件已不在这部手机上')]) {
    upload.mockRejectedValueOnce(error)
    await appServerApi.uploadimgFile('file:///a.png', vi.fn(), failed)
  }
  expect(failed.mock.calls.map(([error]) => errorText(error))).toEqual([
    '文件太大',
    '网络错误，请稍后重试',
    '文件已不在这部手机上',
  ])

  const done = vi.fn()
  upload.mockResolvedValueOnce({ status: 200, data: { code: '200', data: '/files/a.png' } })
  await appServerApi.uploadimgFile('file:///a.png', done, failed)
  expect(done).toHaveBeenCalledWith({ data: '/files/a.png' })
})

test('no feature gives a call the name of another one', () => {
  const files = Object.values(import.meta.glob<object>(['./*.ts', '!./*.test.ts'], { eager: true }))
  const features = files.flatMap((file) => Object.values(file)).filter((part) => part?.constructor === Object)
  const calls = features
    .filter((part) => part !== appServerApi)
    .flatMap((part) => Object.entries(part as object))
  // Some stand apart from the rest, to come with their pages.
  const hidden = calls.filter(([name, call]) => {
    const known = appServerApi[name as keyof typeof appServerApi]
    return known && known !== call
  })
  // What invitations earn goes to an account of its own.
  expect(new Set(hidden.map(([name]) => name))).toEqual(new Set(['bindAlipay']))
})
