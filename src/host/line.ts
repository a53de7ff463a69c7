import { logAt } from '@/base/log'
import type { PhoneSocket } from './socket'

const RETRY_AFTER = [1000, 2000, 4000, 8000, 15000]
/** Timers stand still while a computer sleeps, and its browser needn't say that it wakes up. */
const LOOK_EVERY = 5000

interface Ends<Heard> {
  open(): PhoneSocket
  opened(): void
  heard(frame: Heard): void
  /** The line is gone and another one will be tried. */
  lost(): void
  /** Another one is being tried. */
  trying(): void
}

/** Keeps one connection to a server, over which frames of JSON travel, and sees to another one when it is lost. */
export class Line<Said, Heard> {
  private socket: PhoneSocket | undefined
  private heardAt = 0
  private failures = 0
  private retry: ReturnType<typeof setTimeout> | undefined
  private watch: ReturnType<typeof setTimeout> | undefined

  /** `patience`: a server that isn't heard for so many milliseconds is lost. */
  constructor(
    private ends: Ends<Heard>,
    private patience: number,
  ) {}

  /** Whether there is a connection or another one will be tried. */
  get isOn() {
    return this.socket !== undefined || this.retry !== undefined
  }

  start() {
    this.stop()
    this.failures = 0
    this.connect()
  }

  stop() {
    clearTimeout(this.retry)
    this.retry = undefined
    clearTimeout(this.watch)
    const socket = this.socket
    this.socket = undefined
    socket?.close()
  }

  send(frame: Said) {
    this.socket?.send(JSON.stringify(frame))
  }

  /** The server has taken the phone in: after the next loss the first try comes soon again. */
  settle() {
    this.failures = 0
  }

  /** There is reason to believe that a new try succeeds. */
  hurry() {
    if (this.socket) this.look()
    if (this.retry) this.connect()
  }

  private connect() {
    clearTimeout(this.retry)
    this.retry = undefined
    this.ends.trying()
    const socket = this.ends.open()
    this.socket = socket
    this.heardAt = Date.now()
    const current = () => this.socket === socket
    socket.onOpen = () => current() && this.ends.opened()
    socket.onMessage = (text) => {
      if (!current()) return
      // After such a silence it has lain here while the phone slept.
      if (Date.now() - this.heardAt >= this.patience) return this.hurry()
      this.heardAt = Date.now()
      try {
        this.ends.heard(JSON.parse(text))
      } catch (error) {
        logAt('error', __AT__, 'what the server said was not understood', error)
        this.lose()
      }
    }
    socket.onClose = () => current() && this.lose()
    this.look()
  }

  private look() {
    clearTimeout(this.watch)
    // The phone's clock may have been set back.
    this.heardAt = Math.min(this.heardAt, Date.now())
    const left = this.heardAt + this.patience - Date.now()
    if (left > 0) this.watch = setTimeout(() => this.look(), Math.min(left, LOOK_EVERY))
    else this.lose()
  }

  private lose() {
    this.stop()
    const wait = RETRY_AFTER[Math.min(this.failures++, RETRY_AFTER.length - 1)]
    this.retry = setTimeout(() => this.connect(), wait)
    this.ends.lost()
  }
}
