import type { PhoneSocket } from '@/host/socket'

/** A socket to the IM server, played over requests. What plays it is loaded when it is needed. */
export function socketOverHttp(userId: string): PhoneSocket {
  let isClosed = false
  const socket: PhoneSocket = {
    send() {},
    close: () => void (isClosed = true),
    onOpen() {},
    onMessage() {},
    onClose() {},
  }
  import('./messagePoller').then(
    ({ messagePoller }) => !isClosed && messagePoller(socket, userId),
    () => socket.onClose(),
  )
  return socket
}
