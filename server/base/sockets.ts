import type { IncomingMessage, Server } from 'node:http'
import { type WebSocket, WebSocketServer } from 'ws'

type Connect = (socket: WebSocket, query: URLSearchParams) => void

/** Hands each socket to whoever serves its path. Other upgrades are left to other listeners, as vite's. */
export function serveSockets(server: Server, paths: Record<string, Connect | undefined>) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 4 * 1024 * 1024 })
  server.on('upgrade', (request, stream, head) => {
    const { pathname, searchParams } = new URL(request.url ?? '', 'http://any')
    const connect = paths[pathname]
    if (connect && isForeign(request)) stream.destroy()
    else if (connect) sockets.handleUpgrade(request, stream, head, (socket) => connect(socket, searchParams))
    else if (server.listenerCount('upgrade') === 1) stream.destroy()
  })
  return {
    close() {
      for (const socket of sockets.clients) socket.terminate()
      sockets.close()
    },
  }
}

/** Browsers let any website open a socket to this machine; only the app's own pages may. */
function isForeign({ headers }: IncomingMessage) {
  return !!headers.origin && headers.origin !== `http://${headers.host}`
}
