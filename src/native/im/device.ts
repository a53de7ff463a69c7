import { logAt } from '@/base/log'
import type { Core } from './core'
import { allWaiting, settingsPlace } from './outbox'
import type { Progress } from './transport'
import type { Views } from './views'

/** The connection, and what the module does for the app beside messages. */
export function device(core: Core, views: Views) {
  return {
    initProto() {
      const waiting = allWaiting(core.transport)
      core.transport
        .forgetFiles((path) => waiting.includes(JSON.stringify(path)))
        .catch((error) => logAt('warn', __AT__, 'old files could not be deleted', error))
    },
    registerMessageFlag: (type: number, flag: number) => void views.flags.set(type, flag),

    /** Answers the present time as that of the last connection: with each one all comes that was missed. */
    connect(host: string, userId: string, token: string) {
      core.connect(host, userId, token)
      return Math.floor(Date.now() / 1000)
    },
    /** A phone that wants no pushes either signs out. Only closing an account gives up what it keeps here alone. */
    disconnect(disablePush = false, clearSession = false) {
      if (clearSession) {
        core.sender.outbox.erase()
        core.transport.storage.remove(settingsPlace(core.transport.phone, core.me))
      }
      core.disconnect(disablePush)
    },
    getConnectionStatus: () => core.status,
    getUserId: () => core.me,
    getClientId: () => core.clientId,
    getServerDeltaTime: () => core.delta,

    /** Nobody pushes to this phone: it hears of messages over its connection. */
    setDeviceToken() {},
    isReceiptEnabled: () => true,
    isSupportBigFilesUpload: () => true,

    notify: (title: string, text: string) => core.transport.notify(title, text),
    async chooseFile() {
      const file = await core.transport.chooseFile()
      if (!file) throw CANCELLED
      return file
    },
    uploadMedia(fileName: string, data: string, _mediaType: number, progress: Progress) {
      const bytes = Uint8Array.from(atob(data), (character) => character.charCodeAt(0))
      return core.upload(new File([bytes], fileName), progress)
    },
  }
}

const CANCELLED = -1
