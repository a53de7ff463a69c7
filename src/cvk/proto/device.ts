/*
 * Asks the IM module about this phone and the server's abilities, and has it do things outside of
 * chats, such as notifying, choosing a file or getting an auth code. What needs the user or the
 * server goes through later with callbacks; the rest answers at once.
 */
import { later, now } from './ask'
import { bridge, native } from './bridge'

interface ChosenFile {
  path: string
  name: string
  size: number
}

export const deviceOperations = {
  getClientId: now<() => string>('getClientId'),
  // The module's answer comes first. If the call throws, as it does on a phone without the module,
  // the id noted at sign-in stands in, which is empty while nobody is signed in.
  getUserId(): string {
    try {
      return native('getUserId')
    } catch {
      return bridge.userId
    }
  },
  /** What to take off a server time to have the phone's. */
  getServerDeltaTime: now<() => number>('getServerDeltaTime'),
  setDeviceToken: now<(pushType: number, token: string) => void>('setDeviceToken'),
  isReceiptEnabled: now<() => boolean>('isReceiptEnabled'),
  isUserReceiptEnabled: now<() => boolean>('isUserReceiptEnabled'),
  isSupportBigFilesUpload: now<() => boolean>('isSupportBigFilesUpload'),
  notify: now<(title: string, text: string) => void>('notify'),
  chooseFile: later<(kind: string) => ChosenFile>('chooseFile'),
  getAuthCode: later<(appId: string, appType: number, host: string) => string>('getAuthCode'),
  configApplication:
    later<(appId: string, appType: number, timestamp: number, nonce: string, signature: string) => void>(
      'configApplication',
    ),
}
