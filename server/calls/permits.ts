import { recordIn } from '../../src/base/recordIn'
import { ConferenceCommandType as Command } from '../../src/cvk/messages/conferenceCommands'
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import type { Payload } from '../../src/native/im/protocol'
import type { Room } from './room'

/** The commands by which a host lets somebody speak or be seen, and the value with which they do. */
const permits: Partial<Record<Command, boolean>> = {
  [Command.MUTE_ALL_AUDIO]: true,
  [Command.CANCEL_MUTE_ALL_AUDIO]: true,
  [Command.REQUEST_MUTE_AUDIO]: false,
  [Command.APPROVE_UNMUTE_AUDIO]: true,
  [Command.APPROVE_ALL_UNMUTE_AUDIO]: true,
  [Command.MUTE_ALL_VIDEO]: true,
  [Command.CANCEL_MUTE_ALL_VIDEO]: true,
  [Command.REQUEST_MUTE_VIDEO]: false,
  [Command.APPROVE_UNMUTE_VIDEO]: true,
  [Command.APPROVE_ALL_UNMUTE_VIDEO]: true,
}

interface Said {
  t?: Command
  /** whom it is for; all where nobody is named */
  u?: string | null
  b?: boolean
}

/** Notes whom the host of a meeting lets speak, in the words that all phones obey. */
export function hear(room: Room, from: string, { type, binaryContent = '' }: Payload) {
  if (type !== MessageContentType.CONFERENCE_CONTENT_TYPE_COMMAND || from !== room.began.host) return
  const said: Said = recordIn(Buffer.from(binaryContent, 'base64').toString())
  const { t: command, u: userId, b: value = false } = said
  if (command === undefined || permits[command] !== value) return
  for (const guest of room.guests.values()) if (!userId || guest.userId === userId) guest.isLetIn = true
}
