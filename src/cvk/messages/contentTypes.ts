/*
 * Gives each kind of message a numeric code and states how messages of that code are kept, whether
 * they count, and whether clients may send them. The two enums hold the codes, and one table maps
 * them to a persist flag and a sender mark. Types derived from the enums and the table tie the
 * parts together, so a code without a row, or a row without a code, stops the build. A new kind
 * therefore needs an enum member first and then a row, or a place among the reserved codes.
 */
import { PersistFlag } from '../../native/im/protocol'

/** Every kind of message by its code. The IM server reads this table too. */
export enum MessageContentType {
  /**
   * Also the type that a MessageContent has when it is made without arguments.
   */
  Unknown = 0,
  /**
   * The numbers travel in payloads, for instance as ctype in the entries of a chat record, so
   * changing one would make messages already sent read as another kind.
   */
  Text = 1,
  Voice = 2,
  Image = 3,
  Location = 4,
  File = 5,
  Video = 6,
  Sticker = 7,
  Link = 8,
  P_Text = 9,
  UserCard = 10,
  Composite_Message = 11,
  Rich_Notification = 12,
  Articles = 13,
  /**
   * The two stages of a streamed text are handled differently: this one is flagged Transparent,
   * while the finished text below is kept and counted.
   */
  Streaming_Text_Generating = 14,
  Streaming_Text_Generated = 15,
  Mark_Unread_Sync = 31,
  StartSecretChat_Notification = 40,
  Enter_Channel_Chat = 71,
  Leave_Channel_Chat = 72,
  Channel_Menu_Event = 73,
  RecallMessage_Notification = 80,
  DeleteMessage_Notification = 81,
  Tip_Notification = 90,
  Typing = 91,
  Friend_Greeting = 92,
  Friend_Added = 93,
  PC_Login_Request = 94,
  CreateGroup_Notification = 104,
  /**
   * This code and the next two are flagged No_Persist, unlike most group notices around them.
   */
  AddGroupMember_Notification = 105,
  KickOffGroupMember_Notification = 106,
  QuitGroup_Notification = 107,
  DismissGroup_Notification = 108,
  TransferGroupOwner_Notification = 109,
  ChangeGroupName_Notification = 110,
  ModifyGroupAlias_Notification = 111,
  ChangeGroupPortrait_Notification = 112,
  MuteGroup_Notification = 113,
  ChangeJoinType_Notification = 114,
  ChangePrivateChat_Notification = 115,
  ChangeSearchable_Notification = 116,
  SetGroupManager_Notification = 117,
  MuteGroupMember_Notification = 118,
  AllowGroupMember_Notification = 119,
  /**
   * The persisted counterpart of 106, as 121 is of 107.
   */
  KickOffGroupMember_Visible_Notification = 120,
  QuitGroup_Visible_Notification = 121,
  ModifyGroupExtra_Notification = 122,
  ModifyGroupMemberExtra_Notification = 123,
  VOIP_CONTENT_TYPE_START = 400,
  VOIP_CONTENT_TYPE_ACCEPT = 401,
  VOIP_CONTENT_TYPE_END = 402,
  VOIP_CONTENT_TYPE_SIGNAL = 403,
  VOIP_CONTENT_TYPE_MODIFY = 404,
  VOIP_CONTENT_TYPE_ACCEPT_T = 405,
  VOIP_CONTENT_TYPE_ADD_PARTICIPANT = 406,
  VOIP_CONTENT_TYPE_MUTE_VIDEO = 407,
  CONFERENCE_CONTENT_TYPE_INVITE = 408,
  /**
   * Values are written out, so gaps such as 409 do no harm and a member added in between shifts no
   * other code.
   */
  CONFERENCE_CONTENT_TYPE_CHANGE_MODE = 410,
  CONFERENCE_CONTENT_TYPE_KICKOFF_MEMBER = 411,
  CONFERENCE_CONTENT_TYPE_COMMAND = 412,
  VOIP_Multi_Call_Ongoing = 416,
  VOIP_Join_Call_Request = 417,
  MESSAGE_CONTENT_TYPE_FEED = 501,
  MESSAGE_CONTENT_TYPE_COMMENT = 502,
}

/** The app's own kinds. */
export enum CustomMessageContentType {
  /**
   * These codes share one table with the other enum, so a number may occur only once across both;
   * starting at 1001 keeps them clear of 502, the highest there.
   */
  MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST = 1001,
  MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST_NOTIFICATION = 1002,
  MESSAGE_CONTENT_TYPE_GIFT = 1003,
}

/** Codes that are set aside: nothing encodes or shows them. */
type Reserved =
  | MessageContentType.ChangeSearchable_Notification
  | MessageContentType.MESSAGE_CONTENT_TYPE_FEED
  | MessageContentType.MESSAGE_CONTENT_TYPE_COMMENT

/**
 * Taking the reserved codes out here is what lets the table go without rows for them. A code that
 * comes into use has to leave Reserved, and the compiler then asks for its row.
 */
export type KnownContentType = Exclude<MessageContentType, Reserved>

/**
 * The shape that each row must fit. fromClients is either true or absent, so a row without it
 * means that clients may not send the kind.
 */
interface Handling {
  flag: PersistFlag
  /** A client may send it; everything else is for the server to write. */
  fromClients?: true
}

/**
 * With as const the flag's type stays the single member Persist; without it, it would widen to the
 * whole of PersistFlag, and CountedContentType could no longer tell the rows apart.
 */
const kept = { flag: PersistFlag.Persist } as const
const unkept = { flag: PersistFlag.No_Persist } as const
/**
 * Rows built on this one make up CountedContentType, so giving it to a kind also demands a view
 * for that kind.
 */
const counted = { flag: PersistFlag.Persist_And_Count } as const
const passed = { flag: PersistFlag.Transparent } as const
/**
 * The type parameter carries the exact flag through, and the spread makes a new object, so the
 * shared constant doesn't gain the mark: fromClients(counted) has the flag Persist_And_Count and
 * fromClients true, while counted alone still has only its flag.
 */
const fromClients = <H extends Handling>(handling: H) => ({ ...handling, fromClients: true as const })

/**
 * satisfies checks the rows against the full set of codes but keeps their narrow types, which an
 * annotation with Record would lose. A member added to MessageContentType without a row here fails
 * to compile.
 */
const handling = {
  [MessageContentType.Unknown]: kept,
  [MessageContentType.Text]: fromClients(counted),
  [MessageContentType.Voice]: fromClients(counted),
  [MessageContentType.Image]: fromClients(counted),
  [MessageContentType.Location]: fromClients(counted),
  [MessageContentType.File]: fromClients(counted),
  [MessageContentType.Video]: fromClients(counted),
  [MessageContentType.Sticker]: fromClients(counted),
  [MessageContentType.Link]: fromClients(counted),
  [MessageContentType.P_Text]: fromClients(kept),
  [MessageContentType.UserCard]: fromClients(counted),
  [MessageContentType.Composite_Message]: fromClients(counted),
  [MessageContentType.Rich_Notification]: counted,
  [MessageContentType.Articles]: counted,
  [MessageContentType.Streaming_Text_Generating]: passed,
  [MessageContentType.Streaming_Text_Generated]: counted,
  [MessageContentType.Mark_Unread_Sync]: unkept,
  [MessageContentType.StartSecretChat_Notification]: counted,
  [MessageContentType.Enter_Channel_Chat]: fromClients(passed),
  [MessageContentType.Leave_Channel_Chat]: fromClients(passed),
  [MessageContentType.Channel_Menu_Event]: fromClients(passed),
  [MessageContentType.RecallMessage_Notification]: kept,
  [MessageContentType.DeleteMessage_Notification]: unkept,
  [MessageContentType.Tip_Notification]: kept,
  [MessageContentType.Typing]: fromClients(passed),
  [MessageContentType.Friend_Greeting]: kept,
  [MessageContentType.Friend_Added]: kept,
  [MessageContentType.PC_Login_Request]: unkept,
  [MessageContentType.CreateGroup_Notification]: kept,
  [MessageContentType.AddGroupMember_Notification]: unkept,
  [MessageContentType.KickOffGroupMember_Notification]: unkept,
  [MessageContentType.QuitGroup_Notification]: unkept,
  [MessageContentType.DismissGroup_Notification]: kept,
  [MessageContentType.TransferGroupOwner_Notification]: kept,
  [MessageContentType.ChangeGroupName_Notification]: kept,
  [MessageContentType.ModifyGroupAlias_Notification]: kept,
  [MessageContentType.ChangeGroupPortrait_Notification]: kept,
  [MessageContentType.MuteGroup_Notification]: kept,
  [MessageContentType.ChangeJoinType_Notification]: kept,
  [MessageContentType.ChangePrivateChat_Notification]: kept,
  [MessageContentType.SetGroupManager_Notification]: kept,
  [MessageContentType.MuteGroupMember_Notification]: kept,
  [MessageContentType.AllowGroupMember_Notification]: kept,
  [MessageContentType.KickOffGroupMember_Visible_Notification]: kept,
  [MessageContentType.QuitGroup_Visible_Notification]: kept,
  [MessageContentType.ModifyGroupExtra_Notification]: kept,
  [MessageContentType.ModifyGroupMemberExtra_Notification]: kept,
  [MessageContentType.VOIP_CONTENT_TYPE_START]: kept,
  [MessageContentType.VOIP_CONTENT_TYPE_ACCEPT]: unkept,
  [MessageContentType.VOIP_CONTENT_TYPE_END]: unkept,
  [MessageContentType.VOIP_CONTENT_TYPE_SIGNAL]: passed,
  [MessageContentType.VOIP_CONTENT_TYPE_MODIFY]: unkept,
  [MessageContentType.VOIP_CONTENT_TYPE_ACCEPT_T]: passed,
  [MessageContentType.VOIP_CONTENT_TYPE_ADD_PARTICIPANT]: kept,
  [MessageContentType.VOIP_CONTENT_TYPE_MUTE_VIDEO]: unkept,
  [MessageContentType.CONFERENCE_CONTENT_TYPE_INVITE]: fromClients(counted),
  [MessageContentType.CONFERENCE_CONTENT_TYPE_CHANGE_MODE]: passed,
  [MessageContentType.CONFERENCE_CONTENT_TYPE_KICKOFF_MEMBER]: passed,
  [MessageContentType.CONFERENCE_CONTENT_TYPE_COMMAND]: fromClients(passed),
  [MessageContentType.VOIP_Multi_Call_Ongoing]: fromClients(passed),
  [MessageContentType.VOIP_Join_Call_Request]: fromClients(passed),
  [CustomMessageContentType.MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST]: fromClients(kept),
  [CustomMessageContentType.MESSAGE_CONTENT_TYPE_CUSTOM_MESSAGE_TEST_NOTIFICATION]: kept,
  [CustomMessageContentType.MESSAGE_CONTENT_TYPE_GIFT]: counted,
} satisfies Record<KnownContentType | CustomMessageContentType, Handling>

/**
 * The same object under a wider type, so that fromClients can be asked of any row, including those
 * that don't have it. Reserved codes and numbers outside the enums have no row: looking up 116
 * gives undefined at run time, though the type doesn't say so.
 */
export const contentHandling: Record<keyof typeof handling, Handling> = handling

/** What people say to one another: each of these kinds needs a view in the chat. */
export type CountedContentType = {
  /**
   * Each code maps to itself if its flag is Persist_And_Count and to never otherwise; indexing
   * with all the keys then joins the results into a union, from which never vanishes. Text and the
   * gift stay in, Typing and P_Text drop out. The mark from fromClients plays no part, since only
   * the flag is compared.
   */
  [K in keyof typeof handling]: (typeof handling)[K]['flag'] extends PersistFlag.Persist_And_Count ? K : never
}[keyof typeof handling]
