import { expect } from 'vitest'
import { WebSocket } from 'ws'
import type { CallSaid, CallTold } from '../../src/native/calls/protocol'
import { updateTables } from '../base/tables'
import { testPhones } from '../im/testPhones'
import { testServer } from '../im/testServer'
import { calls } from '.'
import { Calls } from './calls'
import { admit } from './meetings'

type Said = CallSaid extends infer One ? (One extends unknown ? Omit<One, 'id'> : never) : never

/** People who can call one another over plain sockets. */
export async function callTown(...people: string[]) {
  const { db, im } = testServer(...people)
  updateTables(db, [calls])
  const running = new Calls(db, im, (...asked) => admit(db, ...asked))
  const { host, close } = await testPhones(im)

  /** A phone on which somebody is signed in. `seen`: the newest change that it has heard of. */
  async function phone(userId: string, clientId = userId, seen = 0) {
    const socket = new WebSocket(`ws://${host}`)
    const told: CallTold[] = []
    /** the senders of the commands that it was given in a meeting */
    const commands: string[] = []
    let isIn = false
    socket.on('message', (data) => {
      const frame = JSON.parse(String(data))
      if (frame.t === 'state') isIn = true
      if (frame.t === 'call') told.push(frame)
      seen = frame.newest ?? seen
      for (const { content, from } of frame.passed ?? []) if (content.type === 412) commands.push(from)
    })
    await new Promise((open) => socket.on('open', open))
    socket.send(JSON.stringify({ t: 'hello', token: userId, platform: 2, clientId, seen }))
    await expect.poll(() => isIn).toBe(true)
    return {
      told,
      commands,
      seen: () => seen,
      say: (id: string, said: Said) => socket.send(JSON.stringify({ t: 'call', id, ...said })),

      /** Ends when the server has noticed. */
      async close() {
        const own = [...im.windowsOf(userId)].findLast((window) => window.clientId === clientId)
        socket.close()
        await expect.poll(() => [...im.windowsOf(userId)].includes(own!)).toBe(false)
      },

      /** How a call stands as this phone was told last: who is in it, with an R for whom it rings, or why it ended. */
      stands(id: string) {
        const last = told.findLast((one) => one.id === id && !one.from)
        if (last?.end !== undefined) return last.end
        return last?.room?.people.map(({ userId: who, state }) => who + (state === 2 ? ' R' : '')).join()
      },
    }
  }

  return {
    db,
    im,
    phone,
    close() {
      running.rooms.close()
      close()
    },
  }
}
