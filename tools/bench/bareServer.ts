import { type WebSocket, WebSocketServer } from 'ws'

/**
 * The least that a server between two phones does: for each frame of the first one it sends so many bytes to
 * each of them. Whoever connects is sent `greeting` bytes.
 */
const [greeting, toFirst, toSecond] = process.argv.slice(2).map((bytes) => 'x'.repeat(Number(bytes)))
const server = new WebSocketServer({ port: 0, host: '127.0.0.1' })
const phones: WebSocket[] = []
server.on('connection', (socket) => {
  phones.push(socket)
  socket.send(greeting!)
  socket.on('message', () => {
    phones[0]!.send(toFirst!)
    phones[1]!.send(toSecond!)
  })
})
server.on('listening', () => process.send!(server.address()))
process.on('disconnect', () => process.exit())
