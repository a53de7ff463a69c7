import type { WebSocket } from 'ws'
import type { News, OnlineRow } from '../../src/native/im/protocol'
import { boundLines, MOST_WAITING } from '../base/sockets'
import type { Telling } from './telling'

/** A phone's connection, for a signed-in user. */
export interface Window {
  socket: WebSocket
  userId: string
  imToken: string
  /** Somebody is signed in on one phone of each platform. This one may call itself another one by now. */
  signIn: { userId: string; platform: number }
  clientId: string
  platform: number
  /** of whom it hears whether they are there, besides its user's friends */
  watched: Set<string>
  /** whether it has answered since the last ping */
  answers: boolean
  /** what it is told first, until it has confirmed that */
  state?: Telling
  /** whether all of that has gone out */
  hearsNews: boolean
}

type Kind = Exclude<keyof News, 't' | 'now' | 'newest'>

/** Phones ask every three seconds, but browsers let hidden windows do so only once a minute. */
const VISIT = 70_000

interface Visit {
  userId: string
  platform: number
  end: NodeJS.Timeout
}

const SEEN_ONLINE = 0
const SEEN_EARLIER = 1
/** Later the phones' "不久前在线" would be untrue. */
const EARLIER = 24 * 3600_000

/** All open connections. What they are to hear in one go travels in one frame. */
export class Windows {
  private byUser = new Map<string, Set<Window>>()
  private news = new Map<Window, { texts: Map<Kind, string[]>; length: number }>()
  /** by IM token: phones that ask for news without a connection */
  private visits = new Map<string, Visit>()
  private lastSeen = new Map<string, { platform: number; time: number }>()
  /** by user id: the newest change that a phone of the user has been told of since the server started */
  private told = new Map<string, number>()
  private timer: NodeJS.Immediate | undefined

  /** `complete` may still add to what goes out, and answers the newest change that it tells of. */
  constructor(private complete: () => number) {}

  /** A phone of the user has been told of all changes up to `newest`. */
  hasTold(userId: string, newest: number) {
    this.told.set(userId, newest)
  }

  /** `newest`: the window has been told of all changes up to this one. */
  add(window: Window, newest: number) {
    this.hasTold(window.userId, newest)
    const windows = this.byUser.get(window.userId) ?? new Set()
    this.byUser.set(window.userId, windows.add(window))
    boundLines([...windows].map(({ socket }) => socket))
  }

  remove(window: Window) {
    const windows = this.byUser.get(window.userId)
    if (!windows?.delete(window)) return
    if (!windows.size) this.byUser.delete(window.userId)
    this.news.delete(window)
    this.lastSeen.set(window.userId, { platform: window.platform, time: Date.now() })
  }

  /**
   * A phone without a connection has asked for news. It counts as there until it stops asking; `changed` hears when it
   * comes and goes.
   */
  visit(imToken: string, { userId, platform }: Pick<Visit, 'userId' | 'platform'>, changed: () => void) {
    const known = this.visits.get(imToken)
    if (known) return void known.end.refresh()
    const leave = () => {
      this.endVisit(imToken)
      changed()
    }
    this.visits.set(imToken, { userId, platform, end: setTimeout(leave, VISIT) })
    changed()
  }

  /** Answers who it was. */
  endVisit(imToken: string) {
    const visit = this.visits.get(imToken)
    if (!visit) return
    const { userId, platform, end } = visit
    clearTimeout(end)
    this.visits.delete(imToken)
    this.lastSeen.set(userId, { platform, time: Date.now() })
    return userId
  }

  of(userId: string): Iterable<Window> {
    return this.byUser.get(userId) ?? []
  }

  has(userId: string) {
    return this.byUser.has(userId)
  }

  /** Everybody who has been here since the server started. */
  everSeen() {
    const visitors = [...this.visits.values()].map(({ userId }) => userId)
    return new Set([...this.byUser.keys(), ...visitors, ...this.lastSeen.keys()])
  }

  toldUpTo(userId: string) {
    return this.told.get(userId) ?? 0
  }

  all(): Window[] {
    return [...this.byUser.values()].flatMap((windows) => [...windows])
  }

  /** `text` is the JSON text of one entry, so that what many hear is written once. */
  tell(window: Window, kind: Kind, text: string) {
    let news = this.news.get(window)
    if (!news) this.news.set(window, (news = { texts: new Map(), length: 0 }))
    if (news.length > MOST_WAITING) return window.socket.terminate()
    news.length += text.length
    const texts = news.texts.get(kind)
    if (texts) texts.push(text)
    else news.texts.set(kind, [text])
    this.soon()
  }

  soon() {
    this.timer ??= setImmediate(() => this.send())
  }

  /** Lets the phones know that the line holds, and ends the connections of those that are no longer there. */
  ping() {
    this.send()
    const ping = JSON.stringify({ t: 'ping', now: Date.now(), newest: this.complete() })
    for (const window of this.all()) {
      if (!window.answers) window.socket.terminate()
      window.answers = false
      window.socket.ping()
      if (window.hearsNews) window.socket.send(ping)
    }
  }

  /** What others see of the user: each phone that is there, else the one that was there last. */
  online(userId: string): OnlineRow {
    const visits = [...this.visits.values()].filter((visit) => visit.userId === userId)
    const platforms = new Set([...this.of(userId), ...visits].map(({ platform }) => platform))
    const states = [...platforms].map((platform) => ({ platform, state: SEEN_ONLINE, lastSeen: Date.now() }))
    const last = this.lastSeen.get(userId)
    if (!states.length && last && Date.now() - last.time < EARLIER)
      states.push({ platform: last.platform, state: SEEN_EARLIER, lastSeen: last.time })
    return { userId, customState: 0, customText: '', states }
  }

  close() {
    clearImmediate(this.timer)
    for (const { end } of this.visits.values()) clearTimeout(end)
    for (const { socket } of this.all()) socket.terminate()
  }

  private send() {
    clearImmediate(this.timer)
    this.timer = undefined
    const newest = this.complete()
    const head = `{"t":"news","now":${Date.now()},"newest":${newest}`
    for (const [window, news] of this.news) {
      if (!window.hearsNews) continue
      this.news.delete(window)
      this.told.set(window.userId, newest)
      let frame = head
      for (const [kind, texts] of news.texts) frame += `,"${kind}":[${texts.join()}]`
      if (window.socket.bufferedAmount > MOST_WAITING) window.socket.terminate()
      else window.socket.send(frame + '}')
    }
  }
}
