import type { Server } from 'node:http'
import { WebSocket, WebSocketServer } from 'ws'
import { callsThisMachine, isOfOtherSite } from './callers'

/** So many bytes may wait for somebody who doesn't take them. */
export const MOST_WAITING = 64 * 1024 * 1024

/** So many lines does an account have at once: those of its phones, each with some windows. */
const MOST_LINES = 20

/** `lines`: an account's, the oldest first. Those that are too many end. */
export function boundLines(lines: Iterable<WebSocket>) {
  for (const line of [...lines].slice(0, -MOST_LINES)) line.terminate()
}

/** Whoever lets too much wait loses the line: a phone comes back and is told the rest. */
class Bounded extends WebSocket {
  override send(data: Parameters<WebSocket['send']>[0], ...rest: any[]) {
    if (this.bufferedAmount > MOST_WAITING) this.terminate()
    else super.send(data, ...(rest as [any]))
  }
}

type Connect = (socket: WebSocket, query: URLSearchParams) => void

/** Hands each socket to whoever serves its path. Other upgrades are left to other listeners, as vite's. */
export function serveSockets(server: Server, paths: Record<string, Connect | undefined>) {
  const sockets = new WebSocketServer({
    noServer: true,
    WebSocket: Bounded,
    maxPayload: 4 * 1024 * 1024,
    perMessageDeflate: { threshold: 1024, serverNoContextTakeover: true, clientNoContextTakeover: true },
  })
  server.on('upgrade', (request, stream, head) => {
    // Without a listener an error of a socket ends the process.
    stream.on('error', () => stream.destroy())
    // The address is whatever somebody sent: it need not be one.
    const [path = '', query] = (request.url ?? '').split('?')
    const connect = Object.hasOwn(paths, path) ? paths[path] : undefined
    if (!callsThisMachine(request) || (connect && isOfOtherSite(request))) stream.destroy()
    else if (connect) {
      sockets.handleUpgrade(request, stream, head, (socket) => {
        socket.on('error', () => socket.terminate())
        connect(socket, new URLSearchParams(query))
      })
    } else if (server.listenerCount('upgrade') === 1) stream.destroy()
  })
  return {
    close() {
      for (const socket of sockets.clients) socket.terminate()
      sockets.close()
    },
  }
}
