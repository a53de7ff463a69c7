import { logAt } from '@/base/log'
import type { Conversation, MessageContent } from '@/cvk'
import { hasImModule } from '@/host'
import { httpAdapter, type ImAdapter, nativeAdapter } from './nativeAdapter'

/** What the manager can stand on, by type. */
const adapters: Record<string, () => ImAdapter> = { corvane: nativeAdapter, corvane_http: httpAdapter }

/** The phone has one of them. */
const typeHere = () => (hasImModule() ? 'corvane' : 'corvane_http')

let currentIM: ImAdapter | null = null

/** The adapter, made now if need be. */
function ready(): ImAdapter {
  if (!currentIM) imManager.init()
  return currentIM!
}

function present(): ImAdapter {
  if (!currentIM) throw new Error('IM未初始化')
  return currentIM
}

function handOn<Name extends keyof ImAdapter>(adapter: () => ImAdapter, ...names: Name[]) {
  const operations = names.map((name) => {
    const handOver = (...values: unknown[]) =>
      (adapter()[name] as (...values: unknown[]) => unknown)(...values)
    return [name, handOver] as const
  })
  return Object.fromEntries(operations) as unknown as Pick<ImAdapter, Name>
}

/**
 * The IM layer, whatever it stands on: a session connects through it, so that another IM can take the place of
 * `cvk`. Everything else is asked of `cvk`.
 */
export const imManager = {
  init() {
    currentIM = adapters[typeHere()]!()
    logAt('log', __AT__, 'CorvaneIM初始化完成')
  },
  initialize: () => void ready(),
  getCurrentIM: ready,
  getCurrentIMType: () => ready().type,
  switchIMType(type: string) {
    if (type !== currentIM?.type && type === typeHere()) currentIM = adapters[type]!()
  },
  destroy() {
    void currentIM?.disconnect()
    currentIM = null
  },

  ...handOn(
    ready,
    'connect',
    'disconnect',
    'on',
    'off',
    'getConnectionStatus',
    'getCurrentUserId',
    'getUserId',
    'getClientId',
    'getServerDeltaTime',
    'isInitialized',
    'isReceiptEnabled',
    'getUserSetting',
    'utf8_to_b64',
    'b64_to_utf8',
  ),
  setDeviceToken: (pushType: number, token: string) => currentIM?.setDeviceToken(pushType, token),
  isSupportBigFilesUpload: () => false,

  /** Ends when the server has the message. */
  sendMessage: async (conversation: Conversation, content: MessageContent) =>
    ready().sendMessage(conversation, content),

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
    return ready().sendFriendRequest(String(userId), reason, extra, success, failure)
  },

  ...handOn(
    present,
    'getUserInfo',
    'getUserInfos',
    'getUserDisplayName',
    'getGroupMemberDisplayName',
    'getGroupMemberDisplayNameEx',
    'getMyFriendList',
    'getFavUsers',
    'getUnreadFriendRequestCount',
    'isMyFriend',
    'isBlackListed',
    'setFriendAlias',
    'deleteFriend',
    'getGroupInfo',
    'getGroupInfos',
    'getGroupMember',
    'getGroupMembers',
    'addGroupMembers',
    'createGroup',
    'quitGroup',
    'dismissGroup',
    'getConversationList',
    'getConversationInfo',
    'getConversationRead',
    'isConversationSilent',
    'getConversationTop',
    'setConversationTimestamp',
    'getMessages',
    'getMessageById',
    'getMessageByUid',
    'sendConversationMessage',
    'recallMessage',
    'deleteMessage',
    'deleteRemoteMessageByUid',
    'isUserReceiptEnabled',
    'watchOnlineState',
    'unwatchOnlineState',
    'joinChatroom',
    'quitChatroom',
    'getChannelInfo',
    'listenChannel',
  ),
}
