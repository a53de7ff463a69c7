import { watch } from 'vue'
import { gifts } from '@/api/gifts'
import { logAt } from '@/base/log'
import { session, type Identity, type SessionEnd } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { type ClientEvents, type ClientListeners, ConnectionStatus, cvk, EventType } from '@/cvk'
import { pushClientId } from '@/host'
import { imManager } from '@/im/imManager'
import { _loadSelfUserInfo, contactLists } from './contacts'
import { loadConversationCache } from './conversationCache'
import { _loadDefaultConversationList } from './conversations'
import { handlers } from './events'
import { oneAFrame } from './frame'
import { watchAgain } from './openConversation'
import { followEnd, refreshSenders } from './openMessages'
import { conversationState, isConnected, miscState } from './state'
import { userStore } from './userStore'

/** The IM server's refusals: trying again would change nothing. */
const refusals: Record<number, [why: 'refused' | 'kicked-off' | 'closed', text: string]> = {
  [ConnectionStatus.ConnectionStatusKickedOff]: ['kicked-off', '你的账号已在另一部手机上登录'],
  [ConnectionStatus.ConnectionStatusSecretKeyMismatch]: ['kicked-off', '登录已失效，请重新登录'],
  [ConnectionStatus.ConnectionStatusTokenIncorrect]: ['refused', '登录已失效，请重新登录'],
  [ConnectionStatus.ConnectionStatusRejected]: ['closed', '这个账号已注销或停用'],
  [ConnectionStatus.ConnectionStatusLogout]: ['refused', '你已退出登录'],
}

declare global {
  interface StorageItems {
    last_connection_time: string
    /** whether notices show what a message says */
    [detail: `${string}-notificationDetail`]: '1' | '0'
  }
}

const listeners: ClientListeners = { ...handlers, [EventType.ConnectionStatusChanged]: onConnectionStatus }
const events = Object.entries(listeners) as [keyof ClientEvents, () => void][]

function onConnectionStatus(status: number) {
  miscState.connectionStatus = status
  const refusal = refusals[status]
  if (refusal) return session.end(...refusal)
  const isConnected = status === ConnectionStatus.ConnectionStatusConnected
  // Mostly the phone knows them from the last time: everybody has a friend, if only the file helper.
  if (!isLoaded && (isConnected || cvk.getMyFriendList().length)) loadLists()
  if (!isConnected) return
  setStorageItem('last_connection_time', String(Date.now()))
  refreshSenders()
  followEnd()
  watchAgain()
  conversationState.isMessageReceiptEnable = cvk.isReceiptEnabled() && cvk.isUserReceiptEnabled()
  void userStore.getUserInfo(true)
}

/** Once a session has read its lists, events tell what changes in them, also what did while the line was lost. */
let isLoaded = false

function loadLists() {
  isLoaded = true
  followEnd()
  const loadChats = () => void _loadDefaultConversationList()
  const others = [...contactLists, loadGifts]
  // As long as the kept picture shows, it has time until the next frame: this one has taken in what the phone knows.
  if (conversationState.conversationInfoList.length)
    return oneAFrame([_loadSelfUserInfo, loadChats, ...others])
  loadChats()
  oneAFrame([_loadSelfUserInfo, ...others])
}

const loadGifts = () =>
  void gifts.getGiftList().catch((error) => logAt('warn', __AT__, '获取礼物信息失败:', error))

function begin({ userId, imToken }: Identity) {
  isLoaded = false
  conversationState.conversationInfoList = loadConversationCache()
  miscState.enableNotificationMessageDetail = (getStorageItem(`${userId}-notificationDetail`) ?? '1') === '1'
  imManager.initialize()
  for (const [event, handler] of events) imManager.on(event, handler)
  void imManager.connect(userId, imToken)
  void registerForPush()
}

/** Doesn't wait for the next try, and gives this one a moment. */
export async function reconnect() {
  if (!session.current || isConnected()) return
  void imManager.connect(session.current.userId, session.current.imToken)
  await new Promise<unknown>((done) => {
    watch(isConnected, done, { once: true })
    setTimeout(done, MOMENT)
  })
}

const MOMENT = 3000

async function registerForPush() {
  const { signal } = session
  const clientId = await pushClientId()
  if (clientId && !signal.aborted) imManager.setDeviceToken(PUSH_TYPE, clientId)
}

const PUSH_TYPE = 7

function end(why: SessionEnd) {
  for (const [event, handler] of events) imManager.off(event, handler)
  // Push ends with every session; what the phone keeps of the chats goes with the account.
  void imManager.disconnect(true, why === 'closed')
}

session.attach({ begin, end })
