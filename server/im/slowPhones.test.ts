import { once } from 'node:events'
import { setTimeout as pause } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { nodePhone, phoneSocket } from '../../tools/nodePhone'
import { testPhones } from './testPhones'
import { testServer } from './testServer'

/** A line to the server of somebody who has much, with what comes over it. */
async function connect() {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const { im } = testServer('me', 'an')
  const phones = await testPhones(im)
  onTestFinished(() => {
    phones.close()
    vi.useRealTimers()
  })
  for (let n = 0; n < 80; n++) im.act('an').createGroup(`g${n}`, 2, '群', '', 'x'.repeat(49_000), ['me'], '')
  const socket = new WebSocket(`ws://${phones.host}`, { autoPong: false })
  const frames: string[] = []
  socket.on('message', (data) => frames.push(/^{"t":"(\w+)/.exec(String(data))![1]!))
  await once(socket, 'open')
  const say = (frame: object) => socket.send(JSON.stringify(frame))
  say({ t: 'hello', token: 'me', platform: 2, clientId: 'x', seen: 0 })
  await vi.waitFor(() => expect(frames).toContain('part'))
  return { im, phones, socket, frames, say }
}

test('who is still taking in is there, however long that takes', async () => {
  const { socket, frames, say } = await connect()
  const between = async () => {
    vi.advanceTimersByTime(15_000)
    await pause(20)
  }
  for (let n = 0; n < 6; n++) {
    say({ t: 'taken' })
    await pause(20)
    await between()
  }
  expect(socket.readyState).toBe(WebSocket.OPEN)
  expect(frames).not.toContain('ping')
  await between()
  await between()
  expect(socket.readyState).toBe(WebSocket.CLOSED)
})

test('a window that an earlier build opened, and which confirms no end, hears news at once', async () => {
  const { im, socket, frames, say } = await connect()
  const take = () => say({ t: 'taken' })
  frames.filter((kind) => kind === 'part').forEach(take)
  socket.on('message', () => frames.at(-1) === 'part' && take())
  await vi.waitFor(() => expect(frames).toContain('state'))
  im.send('an', { type: 0, target: 'me', line: 0 }, { type: 1 })
  await vi.waitFor(() => expect(frames).toContain('news'))
})

test('who has much gets in over a line that is cut again and again, and misses nothing', async () => {
  const { im, phones } = await connect()
  const chat = { type: 0, target: 'me', line: 0 }
  const said: string[] = []
  const room = { type: 2, target: 'meeting', line: 0 }
  for (const who of ['me', 'an']) im.act(who).joinChatroom(room.target)
  let frames = 0
  const phone = nodePhone({
    openSocket(host) {
      const words = `${said.length}`
      im.send('an', chat, { type: 1, searchableContent: words })
      said.push(words)
      const socket = new WebSocket(`ws://${host}`, { allowSynchronousEvents: false })
      socket.on('message', () => {
        if (++frames % 8 === 1) im.act('an').sendMessage(room, { type: 412, content: words }, [])
        if (frames % 8 === 0) socket.terminate()
      })
      socket.on('close', () => setImmediate(phone.comeBack))
      return phoneSocket(socket)
    },
  })
  phone.connect(phones.host, 'me', 'me')
  const heard = () => phone.getMessages({ ...chat, target: 'an' }, [], 0, true, 20, '')
  await vi.waitFor(() => {
    expect(said.length).toBeGreaterThan(4)
    expect(heard().map(({ content }) => content.searchableContent)).toEqual(said)
  })
  const received = phone.told.flatMap(([name, list]) => (name === 'onReceiveMessage' ? list : []))
  const commands = received.filter(({ content }) => content.type === 412)
  expect(commands.map(({ content }) => content.content)).toEqual(said)
  expect(frames).toBeLessThan(60)
  for (let n = 0; n < 80; n++) expect(phone.getGroupInfo(`g${n}`, false)).toMatchObject({ name: '群' })
})

test('who asks on and on without reading an answer loses the line, and costs the others nothing', async () => {
  const { im, phones, socket, frames, say } = await connect()
  while (!frames.includes('state')) {
    say({ t: 'taken' })
    await pause(1)
  }
  const chat = { type: 0, target: 'an', line: 0 }
  for (let n = 0; n < 50; n++) im.send('me', chat, { type: 1, extra: 'x'.repeat(200_000) })
  socket.pause()
  for (let n = 0; n < 300; n++)
    say({ t: 'do', key: 2 ** 52 + n, op: 'getMessages', args: [chat, { count: 50 }] })
  await vi.waitFor(() => expect([...im.windowsOf('me')]).toEqual([]))

  const phone = phones.phone('me')
  await vi.waitFor(() => expect(phone.isConnected()).toBe(true))
  expect(phone.getMyFriendList()).toEqual(expect.any(Array))
})

test('an account has some twenty lines; for one more the oldest ends', async () => {
  const { im } = testServer('me')
  const phones = await testPhones(im)
  onTestFinished(phones.close)
  const lines: WebSocket[] = []
  for (let n = 0; n < 21; n++) {
    const socket = new WebSocket(`ws://${phones.host}`)
    await once(socket, 'open')
    socket.send(JSON.stringify({ t: 'hello', token: 'me', platform: 2, clientId: `${n}`, seen: 0 }))
    await once(socket, 'message')
    lines.push(socket)
  }
  await vi.waitFor(() => expect(lines[0]!.readyState).toBe(WebSocket.CLOSED))
  expect(lines.filter(({ readyState }) => readyState === WebSocket.OPEN)).toHaveLength(20)
})
