import { once } from 'node:events'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { byName } from './operations'
import { testPhones } from './testPhones'
import { testServer } from './testServer'

test('who asks for much at once keeps nobody else waiting, and has nothing done after hanging up', async () => {
  const { im } = testServer('me', 'an')
  const phones = await testPhones(im)
  const an = phones.phone('an')
  await vi.waitFor(() => expect(an.isConnected()).toBe(true))
  const ask = () => an.searchUser('me', 0, 0)

  let time = 0
  let searches = 0
  let answered: Promise<number> | undefined
  vi.spyOn(performance, 'now').mockImplementation(() => time)
  vi.spyOn(byName, 'searchConversation').mockImplementation(() => {
    time += 15
    searches++
    answered ??= ask().then(() => searches)
  })
  onTestFinished(() => {
    phones.close()
    vi.restoreAllMocks()
  })

  const socket = new WebSocket(`ws://${phones.host}`)
  await once(socket, 'open')
  socket.send(JSON.stringify({ t: 'hello', token: 'me', platform: 2, clientId: 'x', seen: 0 }))
  await once(socket, 'message')
  for (let n = 0; n < 20_000; n++)
    socket.send(JSON.stringify({ t: 'do', key: 2 ** 52 + n, op: 'searchConversation', args: [] }))
  await vi.waitFor(() => expect(answered).toBeDefined())
  expect(await answered).toBeLessThan(100)

  socket.terminate()
  await vi.waitFor(() => expect([...im.windowsOf('me')]).toEqual([]))
  const before = searches
  await ask()
  expect(searches).toBeLessThan(before + 10)

  // Over HTTP it is the same.
  answered = undefined
  searches = 0
  for (let n = 0; n < 2000; n++) void im.answer('me', { t: 'do', key: 0, op: 'searchConversation', args: [] })
  await vi.waitFor(() => expect(answered).toBeDefined())
  expect(await answered).toBeLessThan(100)
})
