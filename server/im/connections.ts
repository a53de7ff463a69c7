import type { WebSocket } from 'ws'
import { recordIn } from '../../src/base/recordIn'
import { type ClientFrame, type Do, EndCode, type Hello } from '../../src/native/im/protocol'
import type { Accounts } from '../accounts'
import { logFailure } from '../base/failures'
import { onlineRows, type Shared } from './act'
import { holds } from './numbers'
import { quitChatrooms } from './operations/chatrooms'
import { blockedIds, friendsAmong } from './rights'
import { Tellings } from './telling'
import type { inTurns } from './turns'
import type { Window } from './windows'

const HELLO_WITHIN = 10_000
const LONGEST_CLIENT_ID = 64

/** How phones come and go, and what is heard from them meanwhile. */
export function connections(
  shared: Shared,
  accounts: Pick<Accounts, 'byImToken' | 'imTokenEnd' | 'signOut'>,
  questions: ReturnType<typeof inTurns>,
) {
  const { db, windows } = shared
  const tellings = new Tellings(
    db,
    () => shared.last,
    (window) => {
      windows.soon()
      shared.calls?.opened(window)
    },
  )

  function tellOnline(userId: string) {
    const row = JSON.stringify(windows.online(userId))
    const friends = new Set(friendsAmong(db, userId, windows.everSeen()))
    const blocked = new Set(blockedIds(db, userId))
    for (const window of windows.all()) {
      const sees = friends.has(window.userId) || window.watched.has(userId)
      if (sees && !blocked.has(window.userId)) windows.tell(window, 'online', row)
    }
  }

  /** The state and all that comes after it, with nothing between. */
  function open(socket: WebSocket, hello: Hello): Window | undefined {
    const { token, platform, clientId, seen, data, anew = !seen, begun } = hello
    const signIn = accounts.byImToken(String(token))
    if (!signIn) {
      end(socket, accounts.imTokenEnd(String(token)))
      return undefined
    }
    const { userId } = signIn
    const known = holds(shared, Number(seen), data) ? Number(seen) : undefined
    const window: Window = {
      socket,
      userId,
      imToken: token,
      signIn,
      clientId: String(clientId).slice(0, LONGEST_CLIENT_ID),
      platform: Number(platform) || 0,
      watched: new Set(),
      answers: true,
      hearsNews: false,
    }
    // An app that has just been started has no chatroom open, but perhaps in another window.
    const isSame = (other: Window) => other.signIn.platform === signIn.platform
    if (anew && ![...windows.of(userId)].some(isSame)) quitChatrooms(db, signIn)
    windows.add(window, shared.last)
    tellOnline(userId)
    for (const row of onlineRows(shared, userId, friendsAmong(db, userId, windows.everSeen()))) {
      windows.tell(window, 'online', JSON.stringify(row))
    }
    tellings.begin(window, known, begun, windows.of(userId))
    return window
  }

  /** Another window of the same phone hears of it too. */
  function leave(imToken: string) {
    const signIn = accounts.byImToken(imToken)
    if (signIn) quitChatrooms(db, signIn)
    accounts.signOut(imToken)
    endSession(imToken, EndCode.UnknownToken)
  }

  function endSession(imToken: string, code: EndCode) {
    for (const window of windows.all()) {
      if (window.imToken !== imToken) continue
      end(window.socket, code)
      quitChatrooms(db, window.signIn)
      shared.calls?.closed(window, true)
    }
    const visitor = windows.endVisit(imToken)
    if (visitor) tellOnline(visitor)
  }

  function end(socket: WebSocket, code: EndCode) {
    socket.send(JSON.stringify({ t: 'end', code }))
    socket.close()
  }

  function connect(socket: WebSocket) {
    let window: Window | undefined
    const tell = (done?: string) => (done ? windows.tell(window!, 'done', done) : socket.terminate())
    const late = setTimeout(() => socket.terminate(), HELLO_WITHIN)
    const hear = (frame: Partial<ClientFrame>, length: number) => {
      if (!window) {
        questions.hurry()
        if (frame.t === 'hello') window = open(socket, frame as Hello)
        else if (frame.t === 'bye') {
          leave(String(frame.token))
          end(socket, EndCode.UnknownToken)
        } else socket.close()
        if (window) clearTimeout(late)
      } else if (frame.t === 'call') shared.calls?.said(window, frame)
      else if (frame.t === 'taken') {
        window.answers = true
        tellings.taken(window)
      } else questions.add({ userId: window.userId, asked: frame as Do, length, window, tell })
    }
    socket.on('message', (data) => {
      // What still comes from a phone whose sign-in has ended doesn't count.
      if (socket.readyState !== socket.OPEN) return
      try {
        const text = String(data)
        hear(recordIn(text), text.length)
      } catch (error) {
        logFailure('im: a phone could not be served', error)
        socket.terminate()
      }
    })
    socket.on('pong', () => {
      if (window) window.answers = true
    })
    socket.on('error', () => socket.terminate())
    socket.on('close', () => {
      clearTimeout(late)
      if (!window) return
      windows.remove(window)
      shared.calls?.closed(window, false)
      if (!windows.has(window.userId)) tellOnline(window.userId)
    })
  }

  function visit(imToken: string) {
    const signIn = accounts.byImToken(imToken)
    if (signIn) windows.visit(imToken, signIn, () => tellOnline(signIn.userId))
  }

  return { connect, leave, endSession, visit }
}
