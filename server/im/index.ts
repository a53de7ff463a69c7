import type { WebSocket } from 'ws'
import type { ConversationKey, Payload } from '../../src/native/im/protocol'

export interface ImServer {
  /** Takes over a socket that has just been opened at the IM server's address. */
  connect(socket: WebSocket): void
  /** Tells everybody concerned of a user's record that was changed outside the IM server. */
  userChanged(userId: string): void
  /** Ends the connections of a sign-in and tells the phone why. */
  endSession(imToken: string, code: -7 | -5 | -3): void
  /** Does an operation as a user, under the same rules as for clients; throws `Refused`. */
  act(userId: string): Record<string, (...args: any[]) => any>
  /** Writes a message, at a past time if one is given, and answers its uid. */
  send(from: string, conversation: ConversationKey, payload: Payload, time?: number): string
  close(): void
}
