export interface PhoneSocket {
  send(text: string): void
  close(): void
  onOpen: () => void
  onMessage: (text: string) => void
  /** Once, whether the connection was closed, lost or never came about. */
  onClose: () => void
}

const CONNECT_TIMEOUT = 60000

export function openSocket(url: string): PhoneSocket {
  const socket = new WebSocket(url)
  const tooLong = setTimeout(() => socket.close(), CONNECT_TIMEOUT)
  const phoneSocket: PhoneSocket = {
    send: (text) => socket.send(text),
    close: () => socket.close(),
    onOpen: () => {},
    onMessage: () => {},
    onClose: () => {},
  }
  socket.onopen = () => {
    clearTimeout(tooLong)
    phoneSocket.onOpen()
  }
  socket.onmessage = (event) => phoneSocket.onMessage(event.data)
  socket.onclose = () => {
    clearTimeout(tooLong)
    phoneSocket.onClose()
  }
  return phoneSocket
}
