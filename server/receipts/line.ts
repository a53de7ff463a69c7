/*
 * Keeps the open sockets of each user, stores the reads that phones report, and tells the authors.
 * A socket has to name its token in a CONNECT frame before it is listed; later frames are checked
 * against that same token. Reports go through `single` or `group`, which write to the database
 * first and then send what is new to the author's open phones. An author without one gets it from
 * `readState` at the next CONNECT.
 */
import type { Database } from 'libsql'
import type { WebSocket } from 'ws'
import type { ReceiptNews } from '../../src/api/receipts'
import type { Accounts } from '../accounts'
import { Malformed, text, whole } from '../base/checks'
import { transaction } from '../base/database'
import { logFailure } from '../base/failures'
import { boundLines } from '../base/sockets'
import { readInGroup, readSingle, readState, uidFrom, uidText } from './readings'

/** A phone says something every 45 seconds; timers of hidden windows run late. */
const SILENCE = 150_000

/** Over these sockets phones report what their users read, and hear who has read what they wrote. */
export function createReceiptLine(db: Database, accounts: Pick<Accounts, 'byAccessToken' | 'onEnded'>) {
  /** by user id, each phone's socket with its access token */
  const phones = new Map<string, Map<WebSocket, string>>()
  // Closes just the sockets whose token has stopped working; the user's other phones stay
  // connected.
  accounts.onEnded((userId) => {
    for (const [socket, token] of phones.get(userId) ?? []) if (!accounts.byAccessToken(token)) socket.close()
  })

  function tell(userId: string, news: ReceiptNews) {
    for (const socket of phones.get(userId)?.keys() ?? []) socket.send(JSON.stringify(news))
  }

  function single(reader: string, author: string, upTo: number) {
    // The time told is that of a message, not the reported one: with messages at 1000 and 2000, a
    // report up to 1500 tells 1000. Nothing comes back when it is no news.
    const timestamp = readSingle(db, reader, author, upTo)
    if (timestamp) tell(author, { type: 'SINGLE_READ', from: reader, to: author, timestamp })
  }

  function group(reader: string, messages: string[], socket: WebSocket) {
    const timestamp = Date.now()
    // Ids that aren't uid texts turn into NaN and are dropped here, but are still acknowledged
    // below.
    const uids = messages.map(uidFrom).filter(Number.isSafeInteger)
    const news = transaction(db, () => readInGroup(db, reader, uids, timestamp))
    // One frame per author, holding that author's messages alone, with ids and counts in matching
    // order.
    for (const author of new Set(news.map((one) => one.author))) {
      const own = news.filter((one) => one.author === author)
      const messageIds = own.map(({ uid }) => uidText(uid))
      const readCounts = own.map(({ count }) => count)
      tell(author, { type: 'BATCH_GROUP_READ', data: { messageIds, readCounts, userId: reader, timestamp } })
    }
    // Also what was no news, or none of the reader's business: there is no use in reporting it again.
    for (const data of messages) socket.send(JSON.stringify({ type: 'ACK', data } satisfies ReceiptNews))
  }

  return (socket: WebSocket) => {
    let token = ''
    let me: string | undefined
    let late: NodeJS.Timeout
    // Any message restarts the wait. Three beats of 45 seconds make 135, which fits within the 150
    // allowed.
    const wait = () => {
      clearTimeout(late)
      late = setTimeout(() => socket.terminate(), SILENCE)
    }

    function hear(frame: Record<string, unknown>) {
      // Once connected, the token is fixed, so a socket can't move to another user and stays
      // listed under `me`.
      if (frame.type === 'CONNECT' && !me) token = text(frame.token)
      // A sign-in that has ended meanwhile counts no more.
      const user = accounts.byAccessToken(token)
      if (!user) return socket.close()
      switch (frame.type) {
        case 'CONNECT':
          me = user
          if (!phones.has(me)) phones.set(me, new Map())
          phones.get(me)!.set(socket, token)
          // Must follow the listing, so that the new socket is among those handed over.
          boundLines(phones.get(me)!.keys())
          return socket.send(JSON.stringify({ type: 'CONNECT', message: '已连接', ...readState(db, me) }))
        case 'HEARTBEAT':
          return socket.send('{"type":"HEARTBEAT"}')
        case 'SINGLE_READ':
          return single(user, text(frame.to), whole(frame.timestamp))
        case 'BATCH_GROUP_READ':
          // The ids are the keys of the map; its values aren't used.
          return group(user, Object.keys(Object(frame.messageToMap)), socket)
      }
    }

    // Starts before the first message, so a socket that never speaks is ended too.
    wait()
    socket.on('message', (data) => {
      wait()
      try {
        hear(Object(JSON.parse(String(data))))
      } catch (error) {
        // Unreadable frames close the socket quietly; other errors are logged before it is closed.
        if (!(error instanceof Malformed || error instanceof SyntaxError)) {
          logFailure('receipts: a phone could not be served', error)
        }
        socket.close()
      }
    })
    socket.on('error', () => socket.terminate())
    socket.on('close', () => {
      clearTimeout(late)
      const open = me && phones.get(me)
      // A socket that closes before it connected was never listed.
      if (!open) return
      open.delete(socket)
      if (!open.size) phones.delete(me!)
    })
  }
}
