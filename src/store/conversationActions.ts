import { groups } from '@/api/groups'
import { logAt } from '@/base/log'
import { answerOf, Conversation, ConversationType, cvk, GroupType, type UserInfo } from '@/cvk'
import { dropFromList, isOpen } from './conversations'
import { setCurrentConversationInfo } from './openConversation'

const failed = (what: string) => (code: number) => logAt('error', __AT__, `${what} error`, code)

function closeGroup(groupId: string) {
  const conversation = new Conversation(ConversationType.Group, groupId)
  if (isOpen(conversation)) void setCurrentConversationInfo(null)
  dropFromList(conversation)
}

/** What can be done to a conversation. Its row follows by itself. */
export const conversationActions = {
  setConversationTop(conversation: Conversation, top: number) {
    void cvk.setConversationTop(conversation, top > 0, null, failed('setConversationTop'))
  },

  setConversationSilent(conversation: Conversation, silent: boolean) {
    void cvk.setConversationSlient(conversation, silent, null, failed('setConversationSilent'))
  },

  /** False when nothing was received there that could be unread. */
  markConversationAsUnread: (conversation: Conversation) => cvk.markConversationAsUnread(conversation),

  clearConversationUnreadStatus(conversation: Conversation) {
    const { unread, unreadMention, unreadMentionAll } = cvk.getConversationInfo(conversation).unreadCount
    if (unread + unreadMention + unreadMentionAll > 0) cvk.clearConversationUnreadStatus(conversation)
  },

  clearMessagesByTime(conversation: Conversation, time: number) {
    void cvk.clearMessagesByTime(conversation, time)
  },

  /** Its messages stay, and it comes back with the next one. */
  removeConversation(conversation: Conversation) {
    void cvk.removeConversation(conversation, false)
    if (isOpen(conversation)) void setCurrentConversationInfo(null)
    dropFromList(conversation)
  },

  /** Ends when the user is out; the owner can't quit. */
  async quitGroup(groupId: string) {
    await answerOf((done, failed) => cvk.quitGroup(groupId, [0], null, done, failed))
    closeGroup(groupId)
  },

  /** Ends when the group is gone. */
  async dismissGroup(groupId: string) {
    await answerOf((done, failed) => cvk.dismissGroup(groupId, [0], null, done, failed))
    groups.disbandGroup({ gid: groupId })
    closeGroup(groupId)
  },

  /**
   * The chat with one user, or a new group of several, named after those who come into it. Opening it is up to the
   * caller: the answer may come late. Another try with the same `gid` makes no second group.
   */
  createConversation(
    users: UserInfo[],
    success: (conversation: Conversation) => void,
    failure?: (code: number) => void,
    gid: string = crypto.randomUUID(),
  ) {
    if (users.length === 1) return success(new Conversation(ConversationType.Single, users[0].uid))

    const me = cvk.getUserId()
    const memberIds = users.map(({ uid }) => uid)
    const created = () => {
      groups.createGroup({ creator: me, gid, name: cvk.getGroupInfo(gid).name })
      success(new Conversation(ConversationType.Group, gid))
    }
    const refused = (code: number) => {
      // An earlier try has made it, and its answer was lost.
      if (cvk.getGroupMember(gid, me)) return created()
      logAt('error', __AT__, 'create group error', code)
      failure?.(code)
    }
    const { Restricted } = GroupType
    void cvk.createGroup(gid, Restricted, '', null, null, memberIds, null, [0], null, created, refused)
  },
}
