/**
 * The kinds of conversation by number; there is no 4.
 */
export enum ConversationType {
  Single = 0,
  Group = 1,
  ChatRoom = 2,
  Channel = 3,
  SecretChat = 5,
}
