import { Emitter } from '@/base/emitter'
import { logAt } from '@/base/log'
import { Line } from '@/host/line'
import type { CallLine, CallSaid, CallTold } from '../calls/protocol'
import { Copy, type Taken } from './copy'
import { endSignIn } from './endSignIn'
import { KeptCopy } from './keptCopy'
import type { Entry } from './outbox'
import {
  type ClientFrame,
  conversationId,
  type Done,
  MAX_ARGUMENTS,
  type News,
  type Part,
  type ServerFrame,
  type State,
  TOO_LONG,
  whole,
} from './protocol'
import { OFFLINE, Questions } from './questions'
import { Sender } from './sender'
import type { Progress, Transport } from './transport'

const Status = { Unconnected: -1, Connecting: 0, Connected: 1, Receiving: 2 } as const

/** What the module hears, kind by kind. */
export interface Heard extends Taken, Required<Pick<News, 'passed' | 'online' | 'read' | 'elsewhere'>> {
  uploading: { entry: Entry; sent: number; total: number }
  /** the entry knows the file's address now */
  uploaded: Entry
  /** the server's answer to a write from the outbox */
  written: { entry: Entry; answer: Done }
  /** what the server tells about a call */
  call: CallTold
  /** the line is there, or there again */
  connected: undefined
  /** it is gone; the phone tries for another one, and tells each time that it fails */
  lost: undefined
}

const isTooMuch = (args: unknown[]) => JSON.stringify(args).length > MAX_ARGUMENTS

/** The server is heard at least every 15 seconds; timers of hidden windows run late. */
const LOST_AFTER = 25_000

/** So long may a frame take to arrive before it counts as another time. */
const MAX_WAY = 1000

const FIRST_KEY = 2 ** 52
const newKey = () => FIRST_KEY + Math.floor(Math.random() * FIRST_KEY)

/** What the operations of the module work with. */
export class Core implements CallLine {
  /** the signed-in user; empty when nobody is */
  me = ''
  status: number = Status.Unconnected
  /** the server's clock minus the phone's */
  delta = 0
  /** the server's time when it was heard last */
  private heardAt = 0
  readonly copy = new Copy()
  readonly clientId: string
  readonly sender: Sender

  private host = ''
  private token = ''
  /** the newest change known; undefined until the first state has arrived */
  newest: number | undefined
  /** the data to which that belongs */
  data: string | undefined
  /** whether the app has been started and there has been no connection yet */
  private isAnew = true
  private kept: KeptCopy
  /** while what was kept is being read */
  private recalling?: object
  private questions = new Questions((frame) => this.line.send(frame))
  private events = new Emitter<{ [Kind in keyof Heard]: [news: Heard[Kind]] }>()
  /** Hears what is new of a kind, once a frame: of rows those that are new or differ from the ones held. */
  readonly on = this.events.on.bind(this.events)
  private told: unknown[][] = []
  /** what has come of a state so far */
  private parts: Part[] = []
  private line: Line<ClientFrame, ServerFrame>

  /** `tell` hands a notification to the app. */
  constructor(
    readonly transport: Transport,
    private tell: (args: unknown[]) => void,
  ) {
    this.clientId = clientIdOf(transport)
    this.kept = new KeptCopy(this)
    this.sender = new Sender({
      transport,
      token: () => this.token,
      connected: () => this.status === Status.Connected,
      send: ({ key, op, args, at, made = at }) => {
        // An empty one ends what the server still has.
        const staysHere = transport.overHttp || (args[1] && this.copy.keepsDrafts)
        if (op === 'setConversationDraft' && staysHere) return false
        this.line.send({ t: 'do', key, op, args, waited: Math.max(0, Date.now() - made) })
        return true
      },
      uploading: (entry, sent, total) => this.events.emit('uploading', { entry, sent, total }),
      uploaded: (entry) => this.events.emit('uploaded', entry),
      answered: (entry, answer) => this.events.emit('written', { entry, answer }),
    })
    const ends = {
      open: () => transport.openSocket(this.host, this.me),
      trying: () => this.setStatus(Status.Connecting),
      opened: () => this.introduce(),
      heard: (frame: ServerFrame) => this.hear(frame),
      lost: () => this.lose(),
    }
    this.line = new Line(ends, LOST_AFTER)
    transport.onReturn(() => this.line.hurry())
  }

  /** The server's time: never before it was heard last, also when the phone's clock is set back. */
  now() {
    return Math.max(this.heardAt, Date.now() + this.delta)
  }

  /** For the user who is connected already, a lost connection is tried at once. */
  connect(host: string, userId: string, token: string) {
    if (userId === this.me && token === this.token && this.isTrying) return this.line.hurry()
    this.host = host
    this.token = token
    if (userId !== this.me) {
      this.become(userId)
      this.setStatus(Status.Connecting)
      void this.recall()
    } else if (!this.recalling) this.line.start()
  }

  private get isTrying() {
    return !!this.recalling || this.line.isOn
  }

  /** `forGood`: the phone signs out, and its tokens are of no use to anybody any more. */
  disconnect(forGood = false) {
    const { host, me, token } = this
    if (forGood && this.isTrying) endSignIn(() => this.transport.openSocket(host, me), token)
    this.line.stop()
    this.kept.forget()
    const { outbox } = this.sender
    outbox.answered.forEach((key) => outbox.remove(key))
    this.become('')
    this.setStatus(Status.Unconnected)
  }

  /** Has the server do something; rejects with a numeric code, with 1 while there is no connection. */
  ask(op: string, ...args: unknown[]) {
    return this.request(op, args, true)
  }

  /** Like `ask`, for what would be outdated after a break: it isn't repeated when the connection is lost. */
  askNow(op: string, ...args: unknown[]) {
    return this.request(op, args, false)
  }

  /** Has the server do something without an answer: now, or when there is a connection again. */
  write(op: string, ...args: unknown[]) {
    // A chat page hands over its draft when it closes, also when its user has left.
    if (!this.me) return
    // It would cost the connection each time that it went out.
    if (isTooMuch(args)) return logAt('warn', __AT__, op, 'is too long to be written')
    this.sender.add(this.entry(op, args))
  }

  entry(op: string, args: unknown[]): Entry {
    return { key: newKey(), op, args, at: this.now(), made: Date.now() }
  }

  /** Tells the app, after the present call has returned. Records and lists cross as JSON text. */
  raise(notification: string, ...values: unknown[]) {
    const text = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : value)
    if (this.told.push([notification, ...values.map(text)]) === 1) queueMicrotask(() => this.tellAll())
  }

  /** What is said about calls goes out now or never. */
  say(said: CallSaid) {
    if (!this.isConnected || this.transport.overHttp) return false
    this.line.send({ t: 'call', ...said })
    return true
  }

  get isConnected() {
    return this.status === Status.Connected
  }

  /** Puts a file onto the server and answers its address. */
  upload(file: File, progress: Progress) {
    return this.transport.upload(file, this.token, progress)
  }

  private request(op: string, args: unknown[], repeated: boolean): Promise<any> {
    if (this.status !== Status.Connected) return Promise.reject(OFFLINE)
    if (isTooMuch(args)) return Promise.reject(TOO_LONG)
    return this.questions.ask({ t: 'do', key: newKey(), op, args }, repeated)
  }

  /** Nothing of one user is left for the next, except what waits in the outbox for the user's return. */
  private become(userId: string) {
    this.me = userId
    this.newest = undefined
    this.isAnew = true
    this.recalling = undefined
    this.parts = []
    this.copy.clear()
    this.copy.me = userId
    this.questions.giveUp()
    this.sender.takeOver(userId)
  }

  /** Goes on from what the phone knew when the app ran last; what can't be read is as good as nothing. */
  private async recall() {
    const mine = (this.recalling = {})
    try {
      const state = await this.kept.read(this.me)
      if (this.recalling !== mine) return
      if (state) this.copy.goOn(state)
      this.newest = state?.newest
      this.data = state?.data
    } catch (error) {
      if (this.recalling !== mine) return
      logAt('warn', __AT__, 'what was kept cannot be read', error)
      this.copy.clear()
    }
    this.recalling = undefined
    // The app hears once more how things stand: now it can read its lists.
    this.raise('onConnectionStatusChange', this.status)
    this.line.start()
  }

  private introduce() {
    const { token, clientId, newest: seen = 0, data, isAnew: anew, parts } = this
    const begun = parts[0] && { id: parts[0].id, parts: parts.length }
    const { platform } = this.transport
    this.line.send({ t: 'hello', token, platform, clientId, seen, data, anew, begun })
    if (this.newest === undefined) this.setStatus(Status.Receiving)
  }

  private hear(frame: ServerFrame) {
    if ('now' in frame) this.setClock(frame.now)
    if (frame.t === 'part' || frame.t === 'state') {
      // The server may have had to begin anew.
      if (frame.id !== this.parts[0]?.id) this.parts = []
      this.line.send({ t: 'taken' })
    }
    if (frame.t === 'part') {
      this.parts.push(frame)
      this.line.settle()
    }
    if (frame.t === 'state') this.takeState(whole(this.parts.splice(0), frame))
    if (frame.t === 'news') this.takeNews(frame)
    if (frame.t === 'ping') this.newest = frame.newest
    if (frame.t === 'call') this.events.emit('call', frame)
    if (frame.t === 'end') {
      this.line.stop()
      this.questions.giveUp()
      this.setStatus(frame.code)
    }
  }

  /** A small difference is the way that the frame took. */
  private setClock(now: number) {
    this.heardAt = now
    const delta = now - Date.now()
    if (Math.abs(delta - this.delta) > MAX_WAY) this.delta = delta
  }

  private takeState(state: State) {
    const { newest, isAnew } = this
    // The server has other data now, or an older copy of it: what was known doesn't count.
    if (state.all) this.copy.clear()
    const news = this.copy.goOn(state)
    // Nobody is told now what came while the app was off, or all that there is.
    if (isAnew || (state.all && newest)) {
      news.messages!.arrived = []
      news.requests?.splice(0)
    }
    this.sender.outbox.date(this.delta, this.now())
    this.isAnew = false
    this.newest = state.newest
    this.data = state.data
    this.setStatus(Status.Connected)
    this.sender.startOver()
    this.events.emit('connected', undefined)
    this.questions.startOver()
    if (newest !== undefined) {
      this.emitAll({ ...news, passed: state.passed })
      if (state.all || changedOtherwise(news)) this.raise('onSettingUpdate')
    }
    this.line.settle()
    if (brings(state)) this.kept.writeSoon()
  }

  private takeNews({ newest, passed, online, read, elsewhere, done, ...rows }: News) {
    // A state that came over two lines has told of some already.
    const unheard = passed?.filter(({ v }) => !v || v > this.newest!)
    this.newest = newest
    this.emitAll({ ...this.copy.take(rows), passed: unheard, online, read, elsewhere })
    for (const answer of done ?? []) if (!this.sender.settle(answer)) this.questions.settle(answer)
    // Drafts may go out from now on.
    if (rows.settings) this.sender.goOn()
    if (brings({ ...rows, done })) this.kept.writeSoon()
  }

  private lose() {
    this.setStatus(Status.Unconnected)
    this.events.emit('lost', undefined)
    this.questions.wait()
  }

  private setStatus(status: number) {
    if (status === this.status) return
    this.status = status
    this.raise('onConnectionStatusChange', status)
  }

  private emitAll(news: Partial<Heard>) {
    for (const [kind, value] of Object.entries(news))
      if (value) this.events.emit(kind as keyof Heard, value as never)
  }

  private tellAll() {
    for (const args of this.told.splice(0)) {
      try {
        this.tell(args)
      } catch (error) {
        logAt('error', __AT__, args[0], 'was not taken well', error)
      }
    }
  }
}

/** Whether there is something in it for the copy. */
const brings = (frame: object) => Object.values(frame).some((rows) => Array.isArray(rows) && rows.length)

/** Whether conversations have changed in another way than by the messages that have come. */
function changedOtherwise({ conversations = [], messages }: Partial<Taken>) {
  const told = new Set(messages?.arrived.map((row) => conversationId(row.conversation)))
  return conversations.some(({ conversation }) => !told.has(conversationId(conversation)))
}

/** Stays the same for as long as the app is on the phone. */
function clientIdOf({ storage, phone }: Transport) {
  const place = `im-client:${phone}`
  const id = String(storage.get(place) ?? newKey().toString(36))
  storage.set(place, id)
  return id
}
