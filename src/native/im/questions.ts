import type { Do, Done } from './protocol'

/** With this an operation fails while there is no connection. */
export const OFFLINE = 1

/** How long one waits for the connection to come back. */
const PATIENCE = 30_000

interface Question {
  frame: Do
  repeated: boolean
  done(value: unknown): void
  failed(code: number): void
}

/** What the server was asked and hasn't answered. */
export class Questions {
  private open = new Map<number, Question>()
  private givingUp: ReturnType<typeof setTimeout> | undefined

  constructor(private send: (frame: Do) => void) {}

  /** `repeated`: it outlasts a break of the connection. */
  ask(frame: Do, repeated: boolean): Promise<any> {
    return new Promise((done, failed) => {
      this.open.set(frame.key, { frame, repeated, done, failed })
      this.send(frame)
    })
  }

  settle({ key, code, value }: Done) {
    const question = this.open.get(key)
    this.open.delete(key)
    if (code) question?.failed(code)
    else question?.done(value)
  }

  /** There is a new connection: whatever has no answer yet goes out again. */
  startOver() {
    clearTimeout(this.givingUp)
    this.givingUp = undefined
    for (const { frame } of this.open.values()) this.send(frame)
  }

  /** The connection is lost. */
  wait() {
    this.giveUp(({ repeated }) => !repeated)
    this.givingUp ??= setTimeout(() => this.giveUp(), PATIENCE)
  }

  giveUp(which: (question: Question) => boolean = () => true) {
    for (const [key, question] of this.open) {
      if (!which(question)) continue
      this.open.delete(key)
      question.failed(OFFLINE)
    }
  }
}
