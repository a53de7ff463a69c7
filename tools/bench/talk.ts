import { once } from 'node:events'
import { setTimeout as pause } from 'node:timers/promises'
import { WebSocket } from 'ws'
import { signIn as signInElsewhere } from '../../server/testClient'
import { openChat, scrollBack, settled, shows, startApp } from './chat'
import { median, nth } from './figures'
import { BUSY, FRIEND } from './people'
import { Phone, signIn } from './phone'
import { readMarks } from './readMarks'

const MESSAGES = 30
const BURST = 500

/** Two people have their chat open; one writes. */
export async function talk(url: string, slowdown: number) {
  const writer = await Phone.open(url, slowdown, await signIn(url, FRIEND.number))
  const reader = await Phone.open(url, slowdown, await signIn(url, BUSY.number))
  await Promise.all([writer.page, reader.page].map(startApp))
  await Promise.all([writer.page, reader.page].map(settled))
  await openChat(writer.page, BUSY.name)
  await openChat(reader.page, FRIEND.name)
  await pause(1000)
  const heapChatOpenMB = await reader.heap()

  const own: number[] = []
  const deliveries: number[] = []
  const field = writer.page.locator('textarea')
  for (let i = 0; i < MESSAGES; i++) {
    const text = `ping ${i}.`
    const echo = shows(writer.page, text)
    const delivery = shows(reader.page, text)
    await field.fill(text)
    await pause(50)
    await field.press('Enter')
    const pressedAt = await writer.page.evaluate(() => globalThis.pressedAt)
    own.push((await echo).at - pressedAt)
    deliveries.push((await delivery).at - pressedAt)
    await pause(50)
  }

  const readMarkMs = await readMarks(writer.page)
  const { burst500ms, maxGapMs } = await burst(url, reader.page)
  await scrollBack(reader.page)
  const heapAfterMB = await reader.heap()
  await Promise.all([writer.close(), reader.close()])
  return {
    ownEchoMs: median(own),
    endToEndMs: median(deliveries),
    endToEndP95: nth(deliveries, 0.95),
    readMarkMs,
    burst500ms,
    maxGapMs,
    heapChatOpenMB,
    heapAfterMB,
  }
}

/** As many messages as a plain client can send at once, from the friend's other phone. */
async function burst(url: string, reader: Phone['page']) {
  const { imToken } = await signInElsewhere(url, FRIEND.number, 1)
  const socket = new WebSocket(`${url.replace('http', 'ws')}/im`)
  await once(socket, 'open')
  socket.send(JSON.stringify({ t: 'hello', token: imToken, platform: 1, clientId: 'bench', since: 0 }))
  await once(socket, 'message')

  const shown = shows(reader, `burst ${BURST - 1}.`)
  const conversation = { type: 0, target: BUSY.id, line: 0 }
  const began = Date.now()
  for (let i = 0; i < BURST; i++) {
    const content = { type: 1, searchableContent: `burst ${i}. lorem ipsum` }
    socket.send(
      JSON.stringify({ t: 'do', key: 2 ** 52 + i, op: 'sendMessage', args: [conversation, content, []] }),
    )
  }
  const { at, longestGap } = await shown
  socket.close()
  return { burst500ms: Math.round(at - began), maxGapMs: Math.round(longestGap) }
}
