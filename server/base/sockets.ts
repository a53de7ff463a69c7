import type { Server } from 'node:http'
import { type WebSocket, WebSocketServer } from 'ws'
import { callsThisMachine, isOfOtherSite } from './callers'

type Connect = (socket: WebSocket, query: URLSearchParams) => void

/** Hands each socket to whoever serves its path. Other upgrades are left to other listeners, as vite's. */
export function serveSockets(server: Server, paths: Record<string, Connect | undefined>) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 4 * 1024 * 1024 })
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
