import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { get, type IncomingMessage, request } from 'node:http'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import WebSocket from 'ws'
import { startServer } from './app'
import { ask, signIn } from './testClient'

const dataDir = mkdtempSync(join(tmpdir(), 'hostile-'))
let url: string
let close: () => Promise<void>
beforeAll(async () => {
  writeFileSync(join(dataDir, 'index.html'), '<!doctype html>')
  ;({ url, close } = await startServer({ port: 0, dataDir, scene: 'empty', appDir: dataDir }))
})
afterAll(async () => {
  await close()
  rmSync(dataDir, { recursive: true })
})

const isWell = async () => expect(await ask(`${url}/phone/people`)).toHaveLength(1)

/** Sends a request as it stands, hangs up and answers the first line that came. */
async function raw(lines: string[]) {
  const socket = connect(Number(new URL(url).port), '127.0.0.1')
  const answer = new Promise<string>((done) => {
    let text = ''
    socket.on('data', (data) => {
      text += data
      if (text.includes('\r\n')) socket.resetAndDestroy()
    })
    socket.on('error', () => {})
    socket.on('close', () => done(text.split('\r\n')[0]!))
  })
  socket.write(`${lines.join('\r\n')}\r\n\r\n`)
  return answer
}

const upgrade = ['Connection: Upgrade', 'Upgrade: websocket', 'Sec-WebSocket-Version: 13']
const keyed = [...upgrade, 'Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==']
const own = 'Host: 127.0.0.1'

test.each([
  ['an address that is none', ['GET // HTTP/1.1', own, ...keyed]],
  ['an address with a bad port', ['GET http://a:99999999/im HTTP/1.1', own, ...keyed]],
  ['an address of bad escapes', ['GET /phone/%E0%A4%A?phone=%E0 HTTP/1.1', own, ...keyed]],
  ['the name of something that all objects have', ['GET constructor HTTP/1.1', own, ...keyed]],
  ['an upgrade without a key', ['GET /im HTTP/1.1', own, ...upgrade]],
  ['an upgrade without a host', ['GET /im HTTP/1.1', ...keyed]],
  ['an upgrade that is hung up on', ['GET /phone/sms HTTP/1.1', own, ...keyed]],
  ['a request for an address that is none', ['GET // HTTP/1.1', own]],
  ['a request with bad escapes', ['GET /%E0%A4%A HTTP/1.1', own]],
])('%s harms nobody else', async (_, lines) => {
  await raw(lines)
  await isWell()
})

test.each(['/im', '/phone/sms?phone=a'])(
  'only the socket suffers from a frame that nobody sends: %s',
  async (path) => {
    const frames: ((socket: WebSocket) => void)[] = [
      (socket) => socket.send('x'.repeat(5_000_000)),
      // says that it is a text
      (socket) => socket.send(Buffer.from([0xff, 0xfe]), { binary: false }),
      (socket) => (socket as any)._socket.write(Buffer.from([0xff, 0xff, 0xff])),
    ]
    for (const send of frames) {
      const socket = new WebSocket(url.replace('http', 'ws') + path)
      await once(socket, 'open')
      socket.on('error', () => {})
      send(socket)
      await once(socket, 'close')
      await isWell()
    }
  },
)

test('whoever asks for much and reads nothing gets no more until it is read', async () => {
  const { imToken } = await signIn(url, '13800000007')
  const conversation = { type: 0, target: 'cvk_file_transfer', line: 0 }
  const content = { type: 1, extra: 'x'.repeat(200_000) }
  for (let n = 0; n < 100; n++)
    await ask(`${url}/message/send`, { conversation, content, key: 2 ** 52 + n }, imToken)
  const query = new URLSearchParams({ conversation: JSON.stringify(conversation), count: '100' })
  const answers: IncomingMessage[] = []
  const status = () =>
    new Promise<number>((done) =>
      get(
        `${url}/message/history?${query}`,
        { headers: { authorization: `Bearer ${imToken}` } },
        (answer) => {
          answers.push(answer)
          done(answer.statusCode!)
        },
      ),
    )
  for (let n = 0; n < 4; n++) expect(await status()).toBe(200)
  expect(await status()).toBe(429)
  for (const answer of answers) answer.destroy()
  await expect.poll(status).toBe(200)
  answers.at(-1)!.destroy()
})

test('who signs in with something that is no text is refused', async () => {
  for (const path of ['/auth/msg', '/auth/phone'])
    expect(await ask(url + path, { phone: { toString: 1 } })).toEqual({ code: 400, msg: '请求的内容有误' })
})

test('the server answers to the names of this machine alone', async () => {
  const port = new URL(url).port
  const paths = ['/', '/phone/people', '/auth/sms/send?phone=13800000001', '/no/such/thing']
  const ask = async (host: string) => {
    const answers = paths.map((path) => raw([`GET ${path} HTTP/1.1`, `Host: ${host}`]))
    const socket = raw(['GET /im HTTP/1.1', `Host: ${host}`, ...keyed])
    return (await Promise.all([...answers, socket])).map((line) => line.split(' ')[1])
  }
  for (const name of [
    'example.com',
    `example.com:${port}`,
    '127.0.0.1.example.com',
    'localhost.example.com',
    '',
  ]) {
    expect(await ask(name)).toEqual(['403', '403', '403', '403', undefined])
  }
  for (const name of [`127.0.0.1:${port}`, `LOCALHOST:${port}`, '[::1]:80', 'localhost']) {
    expect(await ask(name)).toEqual(['200', '200', '200', '404', '101'])
  }
})

test('a website that somebody visits has no SMS sent and reads none', async () => {
  const paths = [
    '/auth/sms/send?phone=13800000009',
    '/phone/people',
    '/phone/../phone/people',
    '/phone%2fpeople',
  ]
  const refused = async (headers: Partial<Record<string, string>>) => {
    const answers = paths.map(async (path) =>
      (await fetch(url + path, { headers: headers as HeadersInit })).json(),
    )
    return (await Promise.all(answers)).map((answer: any) => answer.code >= 400)
  }
  for (const headers of [
    { origin: 'https://example.com' },
    { origin: 'null' },
    { 'sec-fetch-site': 'cross-site' },
    { 'sec-fetch-site': 'same-site' },
  ]) {
    expect(await refused(headers)).toEqual([true, true, true, true])
  }
  expect(await refused({ 'sec-fetch-site': 'same-origin', origin: url })).toEqual([false, false, false, true])

  const reached = (origin: string) =>
    new Promise((done) => {
      const socket = new WebSocket(`${url.replace('http', 'ws')}/phone/sms?phone=a`, { origin })
      socket.on('open', () => done(true)).on('error', () => done(false))
    })
  expect(await reached('https://example.com')).toBe(false)
  expect(await reached(url)).toBe(true)
})

test('no website that somebody visits reads what users tell the operators, or acts in their name', async () => {
  const form = new URLSearchParams({ feedbackId: '1', content: '请点这个链接' })
  const from = async (origin: string, path: string, body?: BodyInit) => {
    const answer = await fetch(url + path, { method: body ? 'POST' : 'GET', headers: { origin }, body })
    return ((await answer.json()) as { code: number }).code
  }
  for (const [path, body] of [
    ['/phone/feedback', form],
    ['/phone/feedback'],
    ['/phone/complaints'],
  ] as const) {
    expect(await from('https://example.com', path, body)).toBe(403)
  }
  expect(await from(url, '/phone/feedback')).toBe(200)
  // Else it would try out passwords and codes with the visitor's browser.
  const guess = new URLSearchParams({ phone: '13800000001', password: '123456' })
  for (const path of ['/auth/phone', '/auth/msg', '/up/resetByCode']) {
    expect([await from('null', path, guess), await from(url, path, guess)]).toEqual([403, 400])
  }
})

test('no website that opens the app has a hold on its window, or shows it as a part of its own', async () => {
  expect(Object.fromEntries((await fetch(url)).headers)).toMatchObject({
    'cross-origin-opener-policy': 'same-origin',
    'content-security-policy': "frame-ancestors 'self'",
  })
})

test('what is still being said when a sign-in ends counts no more', async () => {
  const number = '13800000031'
  const { accessToken } = await signIn(url, number)
  const headers = { authorization: `Bearer ${accessToken}`, 'content-type': 'application/json' }
  const slow = request(`${url}/user/info/complete`, { method: 'POST', headers })
  slow.write('{"city":')
  const { accessToken: next } = await signIn(url, number)
  slow.end('"上海"}')
  const [answer] = await once(slow, 'response')
  expect(JSON.parse(String(await once(answer, 'data')))).toMatchObject({ code: 401 })
  expect((await ask(`${url}/user/info`, undefined, next)).data.city).toBe('')
})
