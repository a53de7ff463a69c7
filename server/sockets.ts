import type { Server } from 'node:http'
import { type WebSocket, WebSocketServer } from 'ws'

/** Hands each socket to whoever serves its path. Other upgrades are left to other listeners, as vite's. */
export function serveSockets(server: Server, paths: Record<string, (socket: WebSocket) => void>) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 4 * 1024 * 1024 })
  server.on('upgrade', (request, stream, head) => {
    const connect = paths[new URL(request.url ?? '', 'http://any').pathname]
    if (connect) sockets.handleUpgrade(request, stream, head, connect)
    else if (server.listenerCount('upgrade') === 1) stream.destroy()
  })
  return {
    close() {
      for (const socket of sockets.clients) socket.terminate()
      sockets.close()
    },
  }
}
