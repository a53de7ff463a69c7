import { logAt } from '@/base/log'
import { type Conversation, ConnectionStatus, type MessageContent } from '@/cvk'
import { forwarded, type Forwarded, type ImAdapter, nativeAdapter } from './nativeAdapter'

type Listener = (...values: any[]) => void

/** What the manager can stand on, by type. */
const adapters: Record<string, () => ImAdapter> = { corvane: nativeAdapter }

let currentIM: ImAdapter | null = null
let initialized = false

/** The adapter, made now if need be. */
function ready() {
  if (!initialized) {
    imManager.init()
    initialized = true
  }
  return currentIM
}

function must(adapter: ImAdapter | null) {
  if (!adapter) throw new Error('IM未初始化')
  return adapter
}

/** The IM layer for the app: whatever it stands on, its look-ups answer at once. */
export const imManager = {
  ...(Object.fromEntries(
    forwarded.map((name) => [name, (...values: any[]) => (must(currentIM)[name] as Listener)(...values)]),
  ) as unknown as Forwarded),

  initialize: () => void ready(),
  init() {
    currentIM = adapters.corvane()
    logAt('log', __AT__, 'CorvaneIM初始化完成')
  },
  getCurrentIM: () => ready(),
  getCurrentIMType: () => ready()?.type ?? null,
  switchIMType(type: string) {
    if (type !== currentIM?.type && adapters[type]) currentIM = adapters[type]()
  },
  destroy() {
    void currentIM?.disconnect()
    currentIM = null
    initialized = false
  },

  connect: async (userId: string, imToken: string) => must(ready()).connect(userId, imToken),
  disconnect: async (disablePush = false, clearSession = false) =>
    ready()?.disconnect(disablePush, clearSession),
  on: (event: string, listener: Listener) => ready()?.on(event, listener),
  off: (event: string, listener: Listener) => ready()?.off(event, listener),
  getConnectionStatus: () => ready()?.getConnectionStatus() ?? ConnectionStatus.ConnectionStatusConnecting,
  getCurrentUserId: () => ready()?.getCurrentUserId() ?? null,
  getUserId: () => ready()?.getUserId() ?? null,
  getClientId: () => ready()?.getClientId() ?? null,
  getServerDeltaTime: () => ready()?.getServerDeltaTime() ?? 0,
  isInitialized: () => ready()?.isInitialized() ?? false,
  isReceiptEnabled: () => ready()?.isReceiptEnabled() ?? false,
  isSupportBigFilesUpload: () => false,
  setDeviceToken: (pushType: number, token: string) => currentIM?.setDeviceToken(pushType, token),
  getConversationList: (types?: number[], lines?: number[]) =>
    must(currentIM).getConversationList(types, lines),
  getUserSetting: (scope: number | string, key: string) => must(ready()).getUserSetting(scope, key),
  utf8_to_b64: (text: string) => must(ready()).utf8_to_b64(text),
  b64_to_utf8: (base64: string) => must(ready()).b64_to_utf8(base64),

  /** Ends when the message is sent. */
  sendMessage: async (conversation: Conversation, content: MessageContent) =>
    must(ready()).sendMessage(conversation, content),

  /** Ends when the request is on its way; what becomes of it comes through the callbacks. */
  async sendFriendRequest(
    userId: string | number,
    reason: string,
    extra?: string,
    success?: () => void,
    failure?: (code: number) => void,
  ) {
    if (!userId) throw new Error('用户ID不能为空或undefined')
    if (!['string', 'number'].includes(typeof userId)) throw new Error('用户ID必须是字符串或数字类型')
    return must(ready()).sendFriendRequest(String(userId), reason, extra, success, failure)
  },
}
