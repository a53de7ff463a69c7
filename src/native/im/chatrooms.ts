import type { Core } from './core'
import { ConversationType, type MessageRow, NEWEST_IN_ROOM } from './protocol'

interface Waiting {
  done(): void
  failed(code: number): void
}

/**
 * Coming and going are kept in the outbox, in order with what is written in between: so a room that was opened without
 * a connection is joined before the first message gets there.
 */
export function chatrooms(core: Core) {
  const waiting = new Map<number, Waiting>()
  /** rooms that the app has open since it was started */
  const here = new Set<string>()

  core.on('written', async ({ entry: { key, op, args }, answer }) => {
    const caller = waiting.get(key)
    waiting.delete(key)
    if (answer.code) return caller?.failed(answer.code)
    if (op === 'joinChatroom') {
      // The app was started anew before there was a connection. What was written in the room has gone ahead.
      if (!here.has(args[0])) core.write('quitChatroom', args[0])
      else await readTalk(args[0]).catch(() => {})
    }
    caller?.done()
  })

  /** What was said while the user was away didn't come as news. */
  async function readTalk(target: string) {
    const room = { type: ConversationType.ChatRoom, target, line: 0 }
    const rows: MessageRow[] = await core.ask('getMessages', room, { count: NEWEST_IN_ROOM })
    core.copy.messages.beginAnew(room, rows, rows.length < NEWEST_IN_ROOM)
  }

  const write = (op: string) => (chatroomId: string) =>
    new Promise<void>((done, failed) => {
      // The chat page also leaves when its user has signed out.
      if (!core.me) return done()
      if (op === 'joinChatroom') here.add(chatroomId)
      else here.delete(chatroomId)
      const entry = core.entry(op, [chatroomId])
      waiting.set(entry.key, { done, failed })
      core.sender.add(entry)
    })

  return { joinChatroom: write('joinChatroom'), quitChatroom: write('quitChatroom') }
}
