import { type Entry, type Outbox, outboxOf } from './outbox'
import { conversationId, type Done, HAVE_THUMBNAILS, type Payload } from './protocol'
import { type Transport, UploadFailure } from './transport'

/** So long do later messages of a conversation wait for a file ahead of them. */
const HOLDS_BACK = 10_000
/** A line that is cut before a file has passed would carry its beginning for ever. */
const FIRST_PAUSE = 3000
const LONGEST_PAUSE = 120_000
/** So many files are on their way at once; the others keep their turn. */
const AT_ONCE = 3

interface Ends {
  transport: Transport
  token(): string
  connected(): boolean
  /** False for what is to stay on this phone. */
  send(entry: Entry): boolean
  uploading(entry: Entry, sent: number, total: number): void
  uploaded(entry: Entry): void
  answered(entry: Entry, answer: Done): void
}

/** The way of a file to the server, which may take several tries. */
interface Upload {
  isRunning: boolean
  /** after a vain try, also when there is a new connection, until the user picks another file */
  pausing?: ReturnType<typeof setTimeout>
  /** how long the next one takes */
  pause: number
  /** Later messages of the conversation wait for it. */
  holdsBack: boolean
}

/** Gets the outbox to the server: in order, files first, and each write once. */
export class Sender {
  outbox: Outbox
  /** sent over the present connection, or the last one */
  private onWay = new Set<number>()
  /** by the entry's key */
  private uploads = new Map<number, Upload>()

  constructor(private ends: Ends) {
    this.outbox = outboxOf(ends.transport, '')
  }

  /** Goes on with what a user has left in the outbox. */
  takeOver(userId: string) {
    this.outbox = outboxOf(this.ends.transport, userId)
    // They may have been sent before.
    this.onWay = new Set(this.outbox.all().map(({ key }) => key))
    this.uploads.clear()
  }

  add(entry: Entry) {
    this.outbox.put(entry)
    // It has to wait for those before it.
    if (fileOf(entry)) for (const upload of this.uploads.values()) endPause(upload)
    if (this.uploads.size || fileOf(entry)) this.goOn()
    else if (this.ends.connected()) this.send(entry)
  }

  /** Whether the server can't know of it yet. */
  isHere = (key: number) => !this.onWay.has(key)

  /** Keeps a message that can't be sent. */
  refuse(entry: Entry, code: number) {
    this.outbox.put(entry)
    queueMicrotask(() => this.settle({ key: entry.key, code }))
  }

  /** There is a new connection: whatever has no answer yet goes out again. */
  startOver() {
    this.onWay.clear()
    this.goOn()
  }

  settle(answer: Done): boolean {
    const entry = this.outbox.get(answer.key)
    if (!entry) return false
    this.onWay.delete(entry.key)
    if (answer.code && entry.op === 'sendMessage') this.outbox.put({ ...entry, refused: answer.code })
    else this.outbox.settle(entry.key)
    this.ends.answered(entry, answer)
    return true
  }

  goOn() {
    if (!this.ends.connected()) return
    const heldBack = new Set<string>()
    /** Files arrive in the order in which they were picked, however long one of them takes. */
    const filesAhead = new Set<string>()
    for (const entry of this.outbox.all()) {
      if (entry.refused || this.onWay.has(entry.key)) continue
      const conversation = entry.op === 'sendMessage' ? conversationId(entry.args[0]) : ''
      if (fileOf(entry)) {
        filesAhead.add(conversation)
        if (this.upload(entry).holdsBack) heldBack.add(conversation)
      } else if (!heldBack.has(conversation) && !(entry.hadFile && filesAhead.has(conversation))) {
        this.send(entry)
      }
    }
  }

  private send(entry: Entry) {
    if (this.ends.send(entry)) this.onWay.add(entry.key)
  }

  private upload(entry: Entry): Upload {
    const { key } = entry
    const upload = this.uploads.get(key) ?? this.newUpload(key)
    if (upload.isRunning || upload.pausing || this.running() >= AT_ONCE) return upload
    upload.isRunning = true
    const isCurrent = () => this.uploads.get(key) === upload
    this.withAddress(entry).then(
      (uploaded) => {
        if (!isCurrent()) return
        this.uploads.delete(key)
        if (this.outbox.get(key)) {
          this.outbox.put(uploaded)
          this.ends.uploaded(uploaded)
        }
        this.goOn()
      },
      (code: number) => {
        if (!isCurrent()) return
        upload.isRunning = false
        if (code === UploadFailure.offline && this.outbox.get(key)) {
          upload.pausing = setTimeout(() => {
            endPause(upload)
            this.goOn()
          }, upload.pause)
          upload.pause = Math.min(2 * upload.pause, LONGEST_PAUSE)
        } else {
          this.uploads.delete(key)
          this.settle({ key, code })
        }
        this.goOn()
      },
    )
    return upload
  }

  /** The entry as it can go out: its file is on the server, and a small picture of it goes along. */
  private async withAddress(entry: Entry): Promise<Entry> {
    const { transport, token, uploading } = this.ends
    const [conversation, payload, ...others] = entry.args as [unknown, Payload, ...unknown[]]
    const path = fileOf(entry)!
    const wantsThumbnail = HAVE_THUMBNAILS.includes(payload.type) && !payload.binaryContent
    const [remoteMediaUrl, thumbnail] = await Promise.all([
      transport.upload(path, token(), (sent, total) => uploading(entry, sent, total)),
      wantsThumbnail && transport.thumbnail(path),
    ])
    const sent = { ...payload, remoteMediaUrl, localMediaPath: '' }
    if (thumbnail) sent.binaryContent = thumbnail
    return { ...entry, args: [conversation, sent, ...others], hadFile: true }
  }

  private running() {
    return [...this.uploads.values()].filter(({ isRunning }) => isRunning).length
  }

  private newUpload(key: number) {
    const upload: Upload = { isRunning: false, pause: FIRST_PAUSE, holdsBack: true }
    this.uploads.set(key, upload)
    setTimeout(() => {
      upload.holdsBack = false
      this.goOn()
    }, HOLDS_BACK)
    return upload
  }
}

function endPause(upload: Upload) {
  clearTimeout(upload.pausing)
  upload.pausing = undefined
}

/** The file that has to be on the server before the entry can go there. */
function fileOf({ op, args }: Entry): string | undefined {
  if (op !== 'sendMessage') return undefined
  const { localMediaPath, remoteMediaUrl } = args[1] as Payload
  return remoteMediaUrl ? undefined : localMediaPath || undefined
}
