/*
 * Registers the built-in kinds of messages with messageConfig as a side effect of being loaded; it
 * exports nothing. The table is keyed by the member names of MessageContentType and gives a
 * registered name and a class for each. The loop at the end turns a member name into its type
 * code, looks up the persist flag for that code in contentHandling and hands all four values to
 * the registry. Flags are kept out of the table so that they have a single source. The module has
 * to be loaded before the registry is asked about these kinds.
 */
import * as calls from './calls'
import * as cards from './cards'
import * as conferences from './conferences'
import * as control from './control'
import * as groups from './groupNotifications'
import * as media from './media'
import * as notices from './notifications'
import * as texts from './texts'
import { ArticlesMessageContent } from './articles'
import { CompositeMessageContent } from './composite'
import { UnknownMessageContent } from './fallbacks'
import { contentHandling, type KnownContentType, MessageContentType } from './contentTypes'
import { type AnyContentClass, messageConfig } from './registry'

/**
 * Maps a member of MessageContentType to its own name when its code belongs to KnownContentType,
 * and to never otherwise. Members that have no handling of their own are thereby kept out without
 * being listed here.
 */
type Names = {
  /**
   * The test is made on the member's value and not on its name, so what counts as known is decided
   * by KnownContentType alone.
   */
  [N in keyof typeof MessageContentType]: (typeof MessageContentType)[N] extends KnownContentType ? N : never
}
/**
 * Indexing with all the keys turns the mapped type into a union of its values, and never vanishes
 * from a union. If Text is known and another member isn't, 'Text' is what remains of the two. As
 * the table below is a Record over this union, a known member without a row, or a row for an
 * unknown one, is a compile error. The compiler doesn't tie a row's class to its key, though: the
 * code that the class was built with has to be that of the same member.
 */
type KnownName = Names[keyof Names]

/** The name and the class of every kind of message. */
const classes: Record<KnownName, [string, AnyContentClass]> = {
  Unknown: ['unknown', UnknownMessageContent],
  Text: ['text', texts.TextMessageContent],
  P_Text: ['ptext', texts.PTextMessageContent],
  Voice: ['voice', media.VoiceMessageContent],
  Image: ['image', media.ImageMessageContent],
  Location: ['location', cards.LocationMessageContent],
  File: ['file', media.FileMessageContent],
  Video: ['video', media.VideoMessageContent],
  Sticker: ['sticker', media.StickerMessageContent],
  Link: ['link', cards.LinkMessageContent],
  UserCard: ['userCard', cards.UserCardMessageContent],
  Composite_Message: ['compositeMessage', CompositeMessageContent],
  Tip_Notification: ['tip', notices.TipNotification],
  Typing: ['typing', control.TypingMessageContent],
  Friend_Greeting: ['friendGreeting', notices.FriendGreetingNotification],
  Friend_Added: ['friendAdded', notices.FriendAddedNotification],
  AddGroupMember_Notification: ['addGroupMemberNotification', groups.AddGroupMemberNotification],
  ChangeGroupName_Notification: ['changeGroupNameNotification', groups.ChangeGroupNameNotification],
  ChangeGroupPortrait_Notification: [
    'changeGroupPortraitNotification',
    groups.ChangeGroupPortraitNotification,
  ],
  CreateGroup_Notification: ['createGroupNotification', groups.CreateGroupNotification],
  DismissGroup_Notification: ['dismissGroupNotification', groups.DismissGroupNotification],
  KickOffGroupMember_Notification: ['kickoffGroupMemberNotification', groups.KickoffGroupMemberNotification],
  KickOffGroupMember_Visible_Notification: [
    'kickoffGroupMemberVisiableNotification',
    groups.KickoffGroupMemberVisibleNotification,
  ],
  ModifyGroupAlias_Notification: ['modifyGroupAliasNotification', groups.ModifyGroupAliasNotification],
  ModifyGroupExtra_Notification: ['modifyGroupExtraNotification', groups.ModifyGroupExtraNotification],
  ModifyGroupMemberExtra_Notification: [
    'modifyGroupMemberExtraNotification',
    groups.ModifyGroupMemberExtraNotification,
  ],
  QuitGroup_Notification: ['quitGroupNotification', groups.QuitGroupNotification],
  QuitGroup_Visible_Notification: ['quitGroupVisiableNotification', groups.QuitGroupVisibleNotification],
  TransferGroupOwner_Notification: ['transferGroupOwnerNotification', groups.TransferGroupOwnerNotification],
  ChangeJoinType_Notification: ['groupJoinTypeNotificationContent', groups.GroupJoinTypeNotificationContent],
  MuteGroup_Notification: ['groupMuteNotificationContent', groups.GroupMuteNotificationContent],
  ChangePrivateChat_Notification: [
    'groupPrivateChatNotificationContent',
    groups.GroupPrivateChatNotificationContent,
  ],
  SetGroupManager_Notification: [
    'groupSetManagerNotificationContent',
    groups.GroupSetManagerNotificationContent,
  ],
  MuteGroupMember_Notification: [
    'muteGroupMemberNotificationContent',
    groups.MuteGroupMemberNotificationContent,
  ],
  AllowGroupMember_Notification: [
    'allowGroupMemberNotificationContent',
    groups.AllowGroupMemberNotificationContent,
  ],
  RecallMessage_Notification: ['recall', notices.RecallMessageNotification],
  DeleteMessage_Notification: ['delete', control.DeleteMessageContent],
  Streaming_Text_Generating: ['streamingTextGenerating', texts.StreamingTextGeneratingMessageContent],
  Streaming_Text_Generated: ['streamingTextGenerated', texts.StreamingTextGeneratedMessageContent],
  VOIP_CONTENT_TYPE_START: ['callStartMessageContent', calls.CallStartMessageContent],
  VOIP_CONTENT_TYPE_ACCEPT: ['callAnswerMessageContent', calls.CallAnswerMessageContent],
  VOIP_CONTENT_TYPE_ACCEPT_T: ['callAnswerTMessageContent', calls.CallAnswerTMessageContent],
  VOIP_CONTENT_TYPE_END: ['callByeMessageContent', calls.CallByeMessageContent],
  VOIP_CONTENT_TYPE_SIGNAL: ['callSignalMessageContent', calls.CallSignalMessageContent],
  VOIP_CONTENT_TYPE_MODIFY: ['callModifyMessageContent', calls.CallModifyMessageContent],
  VOIP_CONTENT_TYPE_ADD_PARTICIPANT: ['callAddParticipant', calls.CallAddParticipantMessageContent],
  VOIP_CONTENT_TYPE_MUTE_VIDEO: ['callMuteVideo', calls.CallMuteVideoMessageContent],
  CONFERENCE_CONTENT_TYPE_INVITE: ['conferenceInvite', conferences.ConferenceInviteMessageContent],
  CONFERENCE_CONTENT_TYPE_CHANGE_MODE: ['conferenceChangeMode', conferences.ConferenceChangeModeContent],
  CONFERENCE_CONTENT_TYPE_KICKOFF_MEMBER: [
    'conferenceKickoffMember',
    conferences.ConferenceKickoffMemberContent,
  ],
  VOIP_Multi_Call_Ongoing: ['multiCallOngoing', calls.MultiCallOngoingMessageContent],
  VOIP_Join_Call_Request: ['joinCallRequest', calls.JoinCallRequestMessageContent],
  Mark_Unread_Sync: ['markUnreadMessage', control.MarkUnreadMessageContent],
  PC_Login_Request: ['pcLoginRequest', control.PCLoginRequestMessageContent],
  StartSecretChat_Notification: ['startSecretChat', notices.StartSecretChatNotification],
  Rich_Notification: ['richNotification', notices.RichNotificationMessageContent],
  Articles: ['articlesMessageContent', ArticlesMessageContent],
  Channel_Menu_Event: ['channelMenuEventMessageContent', control.ChannelMenuEventMessageContent],
  Enter_Channel_Chat: ['enterChannelChatMessageContent', control.EnterChannelChatMessageContent],
  Leave_Channel_Chat: ['leaveChannelChatMessageContent', control.LeaveChannelChatMessageContent],
  CONFERENCE_CONTENT_TYPE_COMMAND: [
    'conferenceCommandMessageContent',
    conferences.ConferenceCommandMessageContent,
  ],
}

// Runs once, when the module is first evaluated, in the order in which the table is written.
for (const [member, [name, contentClazz]] of Object.entries(classes)) {
  // Object.entries widens the keys to string, hence the cast; it holds because the table's type
  // admits no other keys. Declaring the result as KnownContentType is what lets it index
  // contentHandling without a check for a missing entry.
  const type: KnownContentType = MessageContentType[member as KnownName]
  // For the row Text this passes 'text', the flag that contentHandling has for
  // MessageContentType.Text, that code itself and TextMessageContent.
  messageConfig.registerMessageContent(name, contentHandling[type].flag, type, contentClazz)
}
