import { WebSocket } from 'ws'
import { type KeyValueStore, memoryStore } from '@/base/platformStore'
import type { PhoneSocket } from '@/host'
import { SHELF, type Shelf } from '@/host/shelf'
import { allOperations } from '@/native/im/nativeClient'
import { Core } from '@/native/im/core'
import type { Transport } from '@/native/im/transport'

// Outside the build nobody fills in where a log line comes from.
Reflect.set(globalThis, ['__AT', '__'].join(''), '')

function shelfIn(storage: KeyValueStore): Shelf {
  const names = () => storage.keys().filter((key) => key.startsWith(SHELF))
  return {
    read: async () => new Map(names().map((name) => [name.slice(SHELF.length), String(storage.get(name))])),
    async put(texts, alone) {
      if (alone) names().forEach(storage.remove)
      texts.forEach((text, name) => storage.set(SHELF + name, text))
    },
    clear: async () => names().forEach(storage.remove),
  }
}

/** The IM module on a phone without a window. `app` hears what the module tells. */
export function nodePhone(given: Partial<Transport> = {}, app: (args: unknown[]) => void = () => {}) {
  const told: [name: string, ...values: any[]][] = []
  const sockets = new Set<WebSocket>()
  let comeBack = () => {}
  let leave = () => {}
  let { storage = memoryStore() } = given
  const reached: KeyValueStore = {
    get: (key) => storage.get(key),
    set: (key, value) => storage.set(key, value),
    remove: (key) => storage.remove(key),
    keys: () => storage.keys(),
    clear: (isMeant) => storage.clear(isMeant),
  }
  const core = new Core(
    {
      phone: 'a',
      platform: 2,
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
      whenFree: (task) => task(),
      onReturn: (listener) => void (comeBack = listener),
      onLeave: (listener) => void (leave = listener),
      ...given,
      storage: reached,
      shelf: shelfIn(reached),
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
    /** The app is closed, or killed: what it has stored until now is all that its next start finds. */
    close() {
      storage = memoryStore()
      core.disconnect()
    },
    /** The network is there again. */
    comeBack: () => comeBack(),
    /** The user looks at something else. */
    leave: () => leave(),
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
