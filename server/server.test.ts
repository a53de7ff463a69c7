import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import WebSocket from 'ws'
import { startServer } from './app'
import { nodePhone, phoneSocket } from '../tools/nodePhone'
import { ask, codeFor, signIn } from './testClient'

const LIN = '13800000001'
const CHEN = '13800000002'
const ZHOU = '13800000003'

const dataDir = mkdtempSync(join(tmpdir(), 'tessaly-'))
let url: string
let close: () => Promise<void>

async function start(options: { fresh?: boolean } = {}) {
  const server = await startServer({ port: 0, dataDir, scene: 'friends', ...options })
  ;({ url, close } = server)
}
beforeAll(() => start())
afterAll(async () => {
  await close()
  rmSync(dataDir, { recursive: true })
})

/** What the IM server says last to a phone that connects with the token, or to one that is connected. */
function lastWord(imToken: string, whenConnected: () => void) {
  return new Promise<unknown>((done) => {
    const socket = new WebSocket(`${url.replace('http', 'ws')}/im`)
    let last: unknown
    socket.on('open', () =>
      socket.send(JSON.stringify({ t: 'hello', token: imToken, platform: 2, clientId: '', seen: 0 })),
    )
    socket.on('message', (data) => {
      last = JSON.parse(String(data))
      if ((last as { t: string }).t === 'state') whenConnected()
    })
    socket.on('close', () => done(last))
  })
}

/** 200 while the sign-in holds */
const codeOf = async ({ accessToken }: { accessToken: string }) =>
  (await ask(`${url}/user/info`, undefined, accessToken)).code

test('a new sign-in signs off the older phone of the same platform and tells it why', async () => {
  const pad = await signIn(url, LIN, 9)
  const older = await signIn(url, LIN, 2)
  const told = lastWord(older.imToken, () => void signIn(url, LIN, 2))
  expect(await told).toEqual({ t: 'end', code: -7 })
  const refused = { code: 401, msg: '你的账号已在另一部手机上登录，请重新登录', data: -7 }
  expect(await ask(`${url}/user/info`, undefined, older.accessToken)).toEqual(refused)
  // Also a phone that was away at the time.
  expect(await lastWord(older.imToken, () => {})).toEqual({ t: 'end', code: -7 })
  expect(await ask(`${url}/user/info`, undefined, pad.accessToken)).toMatchObject({ code: 200 })
})

test('what phones hear travels packed', async () => {
  const { imToken } = await signIn(url, ZHOU, 9)
  const socket = new WebSocket(`${url.replace('http', 'ws')}/im`)
  await once(socket, 'open')
  socket.send(JSON.stringify({ t: 'hello', token: imToken, platform: 9, clientId: '', seen: 0 }))
  const [state] = await once(socket, 'message')
  expect(state.length).toBeGreaterThan(10_000)
  expect((socket as any)._socket.bytesRead).toBeLessThan(state.length / 2)
  socket.close()
})

test('signing out ends the tokens of that phone, and of no other', async () => {
  const who = '13800000008'
  const [gone, staying] = [await signIn(url, who, 1), await signIn(url, who, 9)]
  const phone = nodePhone()
  phone.connect(new URL(url).host, gone.userId, gone.imToken)
  await expect.poll(() => phone.getConnectionStatus()).toBe(1)
  phone.disconnect(true)
  await expect.poll(() => codeOf(gone)).toBe(401)
  expect(await lastWord(gone.imToken, () => {})).toEqual({ t: 'end', code: -5 })
  expect(await codeOf(staying)).toBe(200)
})

test('who signs out without a connection is signed out when there is one', async () => {
  const gone = await signIn(url, '13800000008', 1)
  let isOnline = false
  const open = (host: string) => phoneSocket(new WebSocket(`ws://${isOnline ? host : 'localhost:1'}/im`))
  const phone = nodePhone({ openSocket: open })
  phone.connect(new URL(url).host, gone.userId, gone.imToken)
  phone.disconnect(true)
  expect(await codeOf(gone)).toBe(200)
  isOnline = true
  await expect.poll(() => codeOf(gone)).toBe(401)
})

test('closing an account ends its other phones at once, and the one that closed it after its answer', async () => {
  const who = '13912340000'
  const [own, other] = [await signIn(url, who, 1), await signIn(url, who, 2)]
  const ends: [phone: number, word: unknown][] = []
  const connected = [own, other].map(
    ({ imToken }, i) =>
      new Promise<void>((done) => void lastWord(imToken, done).then((word) => ends.push([i, word]))),
  )
  await Promise.all(connected)
  expect(await ask(`${url}/user/info/cancel`, undefined, own.accessToken)).toMatchObject({ code: 200 })
  const closed = { t: 'end', code: -3 }
  await expect
    .poll(() => ends)
    .toEqual([
      [1, closed],
      [0, closed],
    ])
})

test('a new number gets an account; a password is set by code, changed by the old one, and signs in', async () => {
  const phone = '13912345678'
  const { userId, accessToken } = await signIn(url, phone)
  const { data } = await ask(`${url}/user/info`, undefined, accessToken)
  expect(data).toMatchObject({ userId, mobile: phone })
  expect(data.displayName).not.toBe('')
  expect(data.veyraId).toMatch(/^\d{8}$/)

  const withPassword = (password: string) => ask(`${url}/auth/phone`, { phone, password, platform: 2 })
  const wrong = { code: 400, msg: '手机号或密码错误。没有设置过密码的账号请用验证码登录' }
  expect(await withPassword('')).toEqual(wrong)
  const reset = { mobile: phone, resetCode: await codeFor(url, phone), newPassword: 'first one' }
  expect(await ask(`${url}/up/resetByCode`, reset)).toEqual({ code: 200, msg: 'success' })
  const signedIn = await withPassword('first one')
  expect(signedIn).toMatchObject({ code: 200, data: { user_id: userId } })

  const change = (oldPassword: string) =>
    ask(`${url}/up/resetByOldPwd`, { oldPassword, newPassword: 'second' }, signedIn.data.access_token)
  expect(await change('guess')).toEqual({ code: 400, msg: '原密码错误' })
  expect(await change('first one')).toMatchObject({ code: 200 })
  expect(await withPassword('first one')).toEqual(wrong)
  expect(readFileSync(join(dataDir, 'friends/tessaly.db')).includes('first one')).toBe(false)
})

test('whoever has no answer to signing in or to a new password sends the same code again', async () => {
  const phone = '13912345671'
  const send = async (path: string, body: object, from: string) => {
    const headers = { 'content-type': 'application/json', 'x-phone': from }
    const answer = await fetch(url + path, { method: 'POST', headers, body: JSON.stringify(body) })
    return ((await answer.json()) as { code: number }).code
  }
  const entry = { phone, code: await codeFor(url, phone), platform: 2 }
  for (const from of ['a', 'a']) expect(await send('/auth/msg', entry, from)).toBe(200)
  expect(await send('/auth/msg', entry, 'b')).toBe(400)
  const reset = { mobile: phone, resetCode: await codeFor(url, phone), newPassword: 'first one' }
  for (const from of ['a', 'a']) expect(await send('/up/resetByCode', reset, from)).toBe(200)
  expect(await send('/up/resetByCode', reset, 'b')).toBe(400)
})

test('a new password signs everybody off but the phone on which it was set, with their connections', async () => {
  const phone = '13912345670'
  const [own, thief] = [await signIn(url, phone, 1), await signIn(url, phone, 9)]
  const receipts = new WebSocket(`${url.replace('http', 'ws')}/receipts`)
  const isDeaf = new Promise((done) => receipts.on('close', done))
  receipts.on('open', () => receipts.send(JSON.stringify({ type: 'CONNECT', token: thief.accessToken })))
  await new Promise((done) => receipts.on('message', done))
  let end: Promise<unknown>
  await new Promise<void>((connected) => (end = lastWord(thief.imToken, connected)))

  const resetCode = await codeFor(url, phone)
  const reset = { mobile: phone, resetCode, newPassword: 'first one' }
  expect(await ask(`${url}/up/resetByCode`, reset, own.accessToken)).toMatchObject({ code: 200 })
  expect(await end!).toEqual({ t: 'end', code: -6 })
  await isDeaf
  expect([await codeOf(own), await codeOf(thief)]).toEqual([200, 401])

  const again = await ask(`${url}/auth/phone`, { phone, password: 'first one', platform: 9 })
  const guest = { accessToken: again.data.access_token }
  expect(await codeOf(guest)).toBe(200)
  const change = { oldPassword: 'first one', newPassword: 'second' }
  expect(await ask(`${url}/up/resetByOldPwd`, change, own.accessToken)).toMatchObject({ code: 200 })
  expect([await codeOf(own), await codeOf(guest)]).toEqual([200, 401])
})

test('a saved profile changes what may be edited and nothing else', async () => {
  const { userId, accessToken } = await signIn(url, CHEN)
  const save = (fields: object) => ask(`${url}/user/info/complete`, fields, accessToken)
  const before = (await ask(`${url}/user/info`, undefined, accessToken)).data
  const record = {
    ...before,
    userId: 'lin',
    veyraId: '1',
    mobile: '1',
    likeCount: 9,
    city: '上海',
    gender: null,
  }
  expect(await save(record)).toEqual({ code: 200, msg: 'success' })
  for (const refused of [
    { displayName: '\u200b' },
    { displayName: '长'.repeat(15) },
    { cover: 'https://a.com/b.png' },
  ]) {
    expect(await save({ ...record, ...refused })).toMatchObject({ code: 400 })
  }
  expect((await ask(`${url}/user/info`, undefined, accessToken)).data).toEqual({ ...before, city: '上海' })

  const seen = await ask(`${url}/user/info/${userId}`, undefined, (await signIn(url, LIN)).accessToken)
  expect(seen.data).toMatchObject({ displayName: '陈一舟', city: '上海' })
  expect(JSON.stringify(seen)).not.toContain(CHEN)
  // What the server keeps of somebody beside that is for activities alone.
  expect(Object.keys(seen.data)).not.toContain('age')
})

test('uploads come back whole, in parts, and never as something that runs', async () => {
  const { accessToken } = await signIn(url, ZHOU)
  const upload = (name: string, content: string, token = accessToken) => {
    const form = new FormData()
    form.append('file', new Blob([content]), name)
    return ask(`${url}/ossfile/upload`, form, token)
  }
  expect(await upload('a.png', 'x', 'nobody')).toMatchObject({ code: 401 })

  const video = await fetch((await upload('day.mp4', '0123456789')).data, { headers: { range: 'bytes=2-4' } })
  expect([video.status, await video.text(), video.headers.get('content-type')]).toEqual([
    206,
    '234',
    'video/mp4',
  ])

  for (const name of ['page.html', 'drawing.svg', 'code.js', 'no ending', '../../up.xhtml']) {
    const { data } = await upload(name, '<script>alert(1)</script>')
    // A drawing of a few lines can keep a phone busy for minutes.
    expect(data).not.toMatch(/svg$/)
    const file = await fetch(data)
    expect(await file.text()).toContain('alert')
    expect(file.headers.get('content-type')).not.toMatch(/html|javascript|svg/)
    expect(Object.fromEntries(file.headers)).toMatchObject({
      'content-disposition': 'attachment',
      'x-content-type-options': 'nosniff',
      'content-security-policy': expect.stringMatching(/^default-src 'none';.*sandbox$/),
    })
  }
  const headers = {
    authorization: `Bearer ${accessToken}`,
    'content-type': 'multipart/form-data; boundary=x',
  }
  const cut = '--x\r\ncontent-disposition: form-data; name="file"; filename="a.png"\r\n\r\nhal'
  const answer = await fetch(`${url}/ossfile/upload`, { method: 'POST', headers, body: cut })
  expect(await answer.json()).toMatchObject({ code: 400 })

  for (const path of ['..%2ftessaly.db', '%2e%2e/tessaly.db', 'x.db%00.png']) {
    expect((await fetch(`${url}/files/${path}`)).status).toBeGreaterThanOrEqual(400)
  }
})

test('a picture’s name keeps its size, and a film gives its first frame', async () => {
  const { accessToken } = await signIn(url, ZHOU)
  const upload = async (name: string, poster = '') => {
    const form = new FormData()
    form.append('file', new Blob(['whole']), name)
    if (poster) form.append('poster', new Blob([poster]), 'poster.html')
    return (await ask(`${url}/ossfile/upload`, form, accessToken)).data as string
  }
  expect(await upload('IMG-1600x1200.JPG')).toMatch(/\/[a-f0-9]+-1600x1200\.jpg$/)
  expect(await upload('../-9x9/../a-1600000x1.jpg')).toMatch(/\/[a-f0-9]+\.jpg$/)

  const snapshot = '?x-oss-process=video/snapshot,t_0,f_jpg,w_0,h_0,m_fast,ar_auto'
  const frame = await fetch((await upload('film-720x1280.mp4', '<b>frame')) + snapshot)
  expect([await frame.text(), frame.headers.get('content-type')]).toEqual(['<b>frame', 'image/jpeg'])
  expect((await fetch((await upload('film.mp4')) + snapshot)).status).toBe(404)
  expect(await ask(`${url}/files/none.png`)).toMatchObject({ code: 404 })
})

test('portraits are drawn from letters and own uploads alone', async () => {
  const draw = async (path: string) => (await fetch(`${url}/avatar${path}`)).text()
  expect(await ask(`${url}/avatar?name=a&name=b`)).toMatchObject({ code: 400 })
  expect(await draw(`?name=${encodeURIComponent('林晓雨')}`)).toContain('>林<')
  expect(await draw(`?name=${encodeURIComponent('<script>')}`)).toContain('>&lt;<')

  const members = [
    { name: '周子墨' },
    { avatarUrl: '/files/portrait-su.svg' },
    { avatarUrl: 'http://127.0.0.1:1/secret.png' },
    { avatarUrl: 'file:///etc/passwd' },
    { avatarUrl: '/files/..%2ftessaly.db' },
  ]
  const group = await draw(`/group?request=${encodeURIComponent(JSON.stringify({ members }))}`)
  expect(group).toContain('>周<')
  const [own, ...others] = [...group.matchAll(/href="([^"]*)"/g)].map(([, address]) => address!)
  expect(own).toMatch(/^data:image\/svg\+xml;base64,/)
  expect(others).toEqual([])
})

test('a restart keeps everybody signed in; what stands in the way of a start costs no data', async () => {
  const { accessToken } = await signIn(url, ZHOU)
  const port = Number(new URL(url).port)
  await expect(startServer({ port, dataDir, fresh: true })).rejects.toThrow(`端口 ${port} 已被占用`)
  await expect(startServer({ port: 0, dataDir, fresh: true })).rejects.toThrow(
    '正被另一个运行中的 Tessaly 使用',
  )
  await close()
  await start()
  expect(await ask(`${url}/user/info`, undefined, accessToken)).toMatchObject({ code: 200 })

  const file = join(dataDir, 'empty')
  writeFileSync(file, 'not a folder')
  await expect(startServer({ port: 0, dataDir, scene: 'empty' })).rejects.toThrow('无法写入')
})

test('a damaged database is left as it is, until one starts afresh', async () => {
  const other = mkdtempSync(join(tmpdir(), 'tessaly-'))
  const options = { port: 0, dataDir: other, scene: 'empty' } as const
  await (await startServer(options)).close()
  const file = join(other, 'empty/tessaly.db')
  const damaged = readFileSync(file).fill(7, 4096, 40_000)
  writeFileSync(file, damaged)
  await expect(startServer(options)).rejects.toThrow('已损坏')
  expect(readFileSync(file).equals(damaged)).toBe(true)
  const { hasData, close } = await startServer({ ...options, fresh: true })
  expect(hasData()).toBe(true)
  // What is still written then would be lost.
  rmSync(other, { recursive: true })
  expect(hasData()).toBe(false)
  await close()
})

test('an unknown address is answered in the way of the others', async () => {
  const answer = await fetch(`${url}/no/such/thing`)
  expect([answer.status, await answer.json()]).toEqual([404, { code: 404, msg: '没有这个地址' }])
})
