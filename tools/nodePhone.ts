import { WebSocket } from 'ws'
import type { PhoneSocket } from '@/host'
import { allOperations } from '@/native/im/nativeClient'
import { Core } from '@/native/im/core'
import type { Transport } from '@/native/im/transport'

// Outside the build nobody fills in where a log line comes from.
Reflect.set(globalThis, ['__AT', '__'].join(''), '')

/** What the browser's `localStorage` does, for a phone that is played here. */
export function memoryStorage(): Transport['storage'] {
  const kept = new Map<string, string>()
  return {
    get length() {
      return kept.size
    },
    key: (i) => [...kept.keys()][i] ?? null,
    getItem: (key) => kept.get(key) ?? null,
    setItem: (key, value) => void kept.set(key, value),
    removeItem: (key) => void kept.delete(key),
  }
}

/** The IM module on a phone without a window. `app` hears what the module tells. */
export function nodePhone(given: Partial<Transport> = {}, app: (args: unknown[]) => void = () => {}) {
  const told: [name: string, ...values: any[]][] = []
  const sockets = new Set<WebSocket>()
  let comeBack = () => {}
  const core = new Core(
    {
      phone: 'a',
      platform: 2,
      storage: memoryStorage(),
      notKept() {},
      openSocket(host) {
        const socket = new WebSocket(`ws://${host}/im`, { allowSynchronousEvents: false })
        sockets.add(socket)
        socket.on('close', () => sockets.delete(socket))
        return phoneSocket(socket)
      },
      upload: () => Promise.reject(new Error('this phone has no files')),
      thumbnail: () => Promise.resolve(''),
      chooseFile: () => Promise.resolve(undefined),
      forgetFiles: () => Promise.resolve(),
      notify() {},
      onReturn: (listener) => void (comeBack = listener),
      ...given,
    },
    (args) => {
      const [name, ...values] = args
      told.push([String(name), ...values.map(read)])
      app(args)
    },
  )
  return {
    ...allOperations(core),
    /** what the module has told the app */
    told,
    /** Loses the connection; another one follows by itself. */
    cut() {
      for (const socket of sockets) socket.terminate()
    },
    /** The network is there again. */
    comeBack: () => comeBack(),
  }
}

export function phoneSocket(socket: WebSocket): PhoneSocket {
  const ends: PhoneSocket = {
    send: (text) => socket.send(text),
    close: () => socket.close(),
    onOpen() {},
    onMessage() {},
    onClose() {},
  }
  socket.on('open', () => ends.onOpen())
  socket.on('message', (data) => ends.onMessage(String(data)))
  socket.on('close', () => ends.onClose())
  socket.on('error', () => {})
  return ends
}

function read(value: unknown) {
  try {
    return JSON.parse(value as string)
  } catch {
    return value
  }
}
