import type { AddressInfo } from 'node:net'
import { expect, vi } from 'vitest'
import { WebSocketServer } from 'ws'
import type { KeyValueStore } from '../../src/base/platformStore'
import { nodePhone } from '../../tools/nodePhone'
import type { ImServer } from '.'

/** Closes the app after its phone has kept what it knows: the first time it has to fetch how. */
export async function switchOff(phone: ReturnType<typeof nodePhone>, storage: KeyValueStore) {
  await vi.waitFor(() => {
    phone.leave()
    expect(storage.keys()).toContain('~im')
  })
  phone.close()
}

/** Phones that reach a server over real sockets. Their users' names are their tokens. */
export async function testPhones(im: ImServer) {
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' })
  server.on('connection', (socket) => im.connect(socket))
  await new Promise((resolve) => server.on('listening', resolve))
  const host = `127.0.0.1:${(server.address() as AddressInfo).port}`

  return {
    host,
    phone(token: string, ...given: Parameters<typeof nodePhone>) {
      const phone = nodePhone(...given)
      phone.connect(host, token.split(' ')[0]!, token)
      return { ...phone, isConnected: () => phone.getConnectionStatus() === 1 }
    },
    close() {
      server.close()
      im.close()
    },
  }
}
