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

/** What members ask the host for, with the commands that answer them. */
const answers: Partial<Record<Command, Command[]>> = {
  [Command.APPLY_UNMUTE_AUDIO]: [
    Command.APPROVE_UNMUTE_AUDIO,
    Command.APPROVE_ALL_UNMUTE_AUDIO,
    Command.REJECT_UNMUTE_AUDIO_REQUEST,
  ],
  [Command.APPLY_UNMUTE_VIDEO]: [
    Command.APPROVE_UNMUTE_VIDEO,
    Command.APPROVE_ALL_UNMUTE_VIDEO,
    Command.REJECT_UNMUTE_VIDEO_REQUEST,
  ],
  [Command.HANDUP]: [Command.PUT_HAND_DOWN, Command.PUT_ALL_HAND_DOWN],
}

/** Notes whom the host of a meeting lets speak, and who waits for that, in the words that all phones obey. */
export function hear(room: Room, from: string, payload: Payload) {
  const { type, binaryContent = '' } = payload
  if (type !== MessageContentType.CONFERENCE_CONTENT_TYPE_COMMAND) return
  const said: Said = recordIn(Buffer.from(binaryContent, 'base64').toString())
  const { t: command, u: userId, b: value = false } = said
  if (command === undefined) return
  const isFor = (id: string) => !userId || id === userId
  if (from !== room.began.host) {
    if (!answers[command] || !room.guests.has(from)) return
    const isRaised = command === Command.HANDUP ? value : !value
    room.requests = room.requests.filter((request) => request.from !== from || request.command !== command)
    if (isRaised) room.requests.push({ from, command, payload })
    return
  }
  room.requests = room.requests.filter(
    (request) => !answers[request.command]!.includes(command) || !isFor(request.from),
  )
  if (permits[command] !== value) return
  for (const guest of room.guests.values()) if (isFor(guest.userId)) guest.isLetIn = true
}
