import type { AddressInfo } from 'node:net'
import { WebSocket, WebSocketServer } from 'ws'
import type { PhoneSocket } from '../../src/host'
import { atServer } from '../../src/native/im/atServer'
import { Core } from '../../src/native/im/core'
import { groups } from '../../src/native/im/groups'
import { people } from '../../src/native/im/people'
import { settings } from '../../src/native/im/settings'
import type { ImServer } from '.'

/** Phones that reach a server over real sockets, each with what the IM module offers and what it has told. */
export async function testPhones(im: ImServer) {
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' })
  server.on('connection', (socket) => im.connect(socket))
  await new Promise((resolve) => server.on('listening', resolve))
  const url = `ws://127.0.0.1:${(server.address() as AddressInfo).port}`

  return {
    phone(userId: string) {
      const told: [name: string, ...values: any[]][] = []
      const sockets: WebSocket[] = []
      const kept = new Map<string, string>()
      const core = new Core(
        {
          phone: userId,
          platform: 2,
          storage: {
            get length() {
              return kept.size
            },
            key: (i) => [...kept.keys()][i] ?? null,
            getItem: (key) => kept.get(key) ?? null,
            setItem: (key, value) => void kept.set(key, value),
            removeItem: (key) => void kept.delete(key),
          },
          openSocket() {
            const socket = new WebSocket(url)
            sockets.push(socket)
            return phoneSocket(socket)
          },
          upload: () => Promise.reject(new Error('nothing to upload to')),
          onReturn() {},
        },
        ([name, ...values]) => {
          told.push([
            String(name),
            ...values.map((value) => (typeof value === 'string' ? parse(value) : value)),
          ])
        },
      )
      const operations = { ...atServer(core), ...people(core), ...groups(core), ...settings(core) }
      core.connect('', userId, userId)
      return {
        ...operations,
        told,
        isConnected: () => core.status === 1,
        /** loses the connection; another one follows by itself */
        cut: () => sockets.at(-1)!.terminate(),
        disconnect: () => core.disconnect(),
      }
    },
    close() {
      server.close()
      im.close()
    },
  }
}

function phoneSocket(socket: WebSocket): PhoneSocket {
  const ends: PhoneSocket = { send: (text) => socket.send(text), close: () => socket.close() } as PhoneSocket
  socket.on('open', () => ends.onOpen?.())
  socket.on('message', (data) => ends.onMessage?.(String(data)))
  socket.on('close', () => ends.onClose?.())
  socket.on('error', () => {})
  return ends
}

function parse(value: string) {
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}
