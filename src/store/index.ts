import { insist } from '@/base/insist'
import { session } from '@/base/session'
import { reconnect } from './connection'
import { chatView } from './chatView'
import { contactSelection, _loadFavGroupList } from './contacts'
import { conversationActions } from './conversationActions'
import { _loadDefaultConversationList, _patchConversationInfo, getConversationInfo } from './conversations'
import {
  getConversationMemberUsrInfos,
  getGroupMembersWithIdentity,
  getGroupMemberUserInfos,
  membersInOrder,
} from './members'
import { _patchMessage, getMessageByUid } from './messages'
import { setCurrentConversation, setCurrentConversationInfo } from './openConversation'
import { loadConversationHistoryMessages } from './openMessages'
import { _patchAndSortUserInfos, getUserInfos, getUserOnlineState } from './people'
import { pick } from './pick'
import type { Readings } from './receipts'
import { sending } from './sending'
import { state } from './state'
import { whyClosed } from './whyClosed'

/** They have a line of their own, for which the first list doesn't wait. */
const receipts = () => insist(() => import('./receipts'))
session.attach({ begin: () => void receipts() })

/** The live state of the chats, and what can be done to it. It starts and ends with the session. */
export const store = {
  state,
  reconnect,
  whyClosed,
  _loadDefaultConversationList,
  _patchConversationInfo,
  getConversationInfo,
  ...conversationActions,
  setCurrentConversation,
  setCurrentConversationInfo,
  loadConversationHistoryMessages,
  _patchMessage,
  getMessageByUid,
  ...chatView,
  ...sending,
  ...contactSelection,
  reloadFavGroupList: _loadFavGroupList,
  getUserInfos,
  getUserOnlineState,
  _patchAndSortUserInfos,
  getGroupMemberUserInfos,
  membersInOrder,
  getConversationMemberUsrInfos,
  getGroupMembersWithIdentity,
  sendReadMessage: async (read: Readings) => (await receipts()).sendReadMessage(read),
  ...pick,
}

export { ConversationDraftHelper, type Mention } from './ConversationDraftHelper'
export { conversationId } from '@/cvk'
export { chatHelper } from './formatting'
export {
  groupExtraOf,
  type GroupMemberExtra,
  memberExtraOf,
  writeGroupExtra,
  writeMemberExtra,
} from './groupExtra'
export { hasReceipts, readMarks } from './readMarks'
export { isConnected } from './state'
export { roleNames } from './members'
export { mediaUrl } from './ownFiles'
export { userStore } from './userStore'
export type * from './records'
