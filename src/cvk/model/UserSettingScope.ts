/** Numbered scopes of a user's settings; a setting has a scope, a key and a text. The app adds text scopes. */
export const UserSettingScope = {
  ConversationSilent: 1,
  GlobalSilent: 2,
  ConversationTop: 3,
  HiddenNotificationDetail: 4,
  /** key: group id; "1" hides the members' names */
  GroupHideNickname: 5,
  /** key: group id; "1" marks a favourite */
  FavoriteGroup: 6,
  Conversation_Sync: 7,
  My_Channel: 8,
  Listened_Channel: 9,
  UserSettingPCOnline: 10,
  UserSettingConversationReaded: 11,
  WebOnline: 12,
  DisableReceipt: 13,
  FavoriteUser: 14,
  MuteWhenPCOnline: 15,
  LinesReaded: 16,
  NoDisturbing: 17,
  ConversationClearMessage: 18,
  ConversationDraft: 19,
  /** no key; "1" keeps drafts on the phone */
  DisableSyncDraft: 20,
  VoipSilent: 21,
  PttReserved: 22,
  CustomState: 23,
  DisableSecretChat: 24,
  PttSilent: 25,
  GroupRemark: 26,
  kUserSettingCustomBegin: 1000,
} as const

export type UserSettingScope = (typeof UserSettingScope)[keyof typeof UserSettingScope]
