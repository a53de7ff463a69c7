/**
 * A message's states by number; a web client's incoming message starts as `Unread`, `Mentioned` or
 * `AllMentioned`.
 */
export enum MessageStatus {
  All = -1,
  Sending = 0,
  Sent = 1,
  SendFailure = 2,
  Mentioned = 3,
  AllMentioned = 4,
  Unread = 5,
  Readed = 6,
  Played = 7,
}
