import { Config } from '@/base/config'
import { type KeyValueStore, platformStore } from '@/base/platformStore'
import { session } from '@/base/session'
import {
  type Answer,
  fileBlob,
  forgetFiles,
  hasImModule,
  keepFile,
  network,
  onAppHide,
  onAppShow,
  openSocket,
  phoneId,
  type PhoneSocket,
  pickFile,
  sendable,
  type Shelf,
  shelf,
  thumbnailOf,
  uploadFile,
} from '@/host'
import { socketOverHttp } from './http/socketOverHttp'

/** Codes with which an upload fails; after `offline` it is worth another try. */
export const UploadFailure = { offline: 1, fileGone: 3, refused: 4, tooLarge: 9 } as const

export type Progress = (sent: number, total: number) => void

/** What the module needs of the phone that it runs on. */
export interface Transport {
  /** the phone's name: two phones on one machine keep their things apart */
  phone: string
  platform: number
  storage: KeyValueStore
  /** Where the module keeps what it can have anew: texts by their names. */
  shelf: Shelf
  openSocket(host: string, userId: string): PhoneSocket
  /** The server is asked over HTTP: calls and drafts don't get through. */
  overHttp?: boolean
  /** Answers the file's address; fails with a code of `UploadFailure`. */
  upload(file: string | Blob, token: string, progress: Progress): Promise<string>
  /** A small JPEG of a picture or a film, as base64; empty for what the phone can't show. */
  thumbnail(file: string): Promise<string>
  /** Has the user choose a file, which the phone then keeps. */
  chooseFile(): Promise<{ path: string; name: string; size: number } | undefined>
  /** Deletes the kept files that nobody needs any more. */
  forgetFiles(isNeeded: (path: string) => boolean): Promise<void>
  notify(title: string, text: string): void
  /** Runs the task when the phone has nothing else to do. */
  whenFree(task: () => void): void
  /** The network is there again, or the user has come back to the app. */
  onReturn(listener: () => void): void
  /** The user leaves the app, which may not come back. */
  onLeave(listener: () => void): void
}

/** Earlier builds kept these things where browsers write to the disk when they like to: some went with a killed one. */
function moveIn() {
  const own = new RegExp(`^im-\\w+:${phoneId()}(:|$)`)
  for (const name of Object.keys(localStorage).filter((key) => own.test(key))) {
    // After a kill it may be back there: what lies here by now is newer.
    if (platformStore.get(name) === null) platformStore.set(name, localStorage[name])
    localStorage.removeItem(name)
  }
}

export function browserTransport(): Transport {
  moveIn()
  return {
    phone: phoneId(),
    get platform() {
      return Config.getCVKPlatform()
    },
    storage: platformStore,
    shelf,
    overHttp: !hasImModule(),
    openSocket(host, userId) {
      if (!hasImModule()) return socketOverHttp(userId)
      const own = host === location.hostname
      return openSocket(own ? `${location.origin.replace(/^http/, 'ws')}/im` : `wss://${host}/im`)
    },
    async upload(file, token, progress) {
      const { signal } = session
      const whole = typeof file === 'string' ? await fileBlob(file).catch(() => undefined) : file
      if (!whole) throw UploadFailure.fileGone
      // What can't be drawn here goes as it is, for the server to judge.
      const blob = await sendable(whole).catch(() => whole)
      const answer = await uploadFile({
        url: `${Config.APP_SERVER}/ossfile/upload`,
        file: blob,
        name: 'file',
        headers: { authorization: `Bearer ${token}` },
        signal,
        onProgress: (percent) => progress(Math.round((blob.size * percent) / 100), blob.size),
      }).catch(() => undefined)
      if (!answer || answer.status >= 500) throw UploadFailure.offline
      return addressIn(answer)
    },
    thumbnail: thumbnailOf,
    async chooseFile() {
      const { signal } = session
      const file = await pickFile()
      if (!file || signal.aborted) return undefined
      return { path: await keepFile(file, file.name), name: file.name, size: file.size }
    },
    forgetFiles,
    async notify(title, text) {
      const { notifySystem } = await import('@/host/notifySystem')
      notifySystem(title, text)
    },
    // Safari has no such thing.
    whenFree: (task) => (globalThis.requestIdleCallback ?? setTimeout)(task),
    onReturn(listener) {
      network.onReturn(listener)
      onAppShow(listener)
    },
    onLeave: onAppHide,
  }
}

/** The app server's envelope holds the file's address. */
function addressIn({ status, data: envelope }: Answer): string {
  const code = Number(Object(envelope).code)
  if (code === 200) return envelope.data
  if (code === 413) throw UploadFailure.tooLarge
  // A new sign-in or a sound server makes up for these, and so does whoever signs in to the network, whose login page
  // this may be.
  const passes = code === 401 || code >= 500 || (Number.isNaN(code) && status === 200)
  throw passes ? UploadFailure.offline : UploadFailure.refused
}
