import { ref } from 'vue'
import type { ConferenceInfo } from '@/api'
import { Config } from '@/base/config'
import { logAt } from '@/base/log'
import { chooseAction, toast, useOnTop } from '@/host'
import type { CallLine } from '@/native/calls/protocol'

/** There has been a call since the app was started: what belongs to calls is there. */
export const hasCalled = ref(false)

let line: CallLine
let desk: Promise<typeof import('./callDesk')> | undefined

/** The engine and all that belongs to it come with the first call. */
async function load() {
  desk ??= import('./callDesk').then((loaded) => {
    loaded.open(line)
    hasCalled.value = true
    return loaded
  })
  try {
    return await desk
  } catch (error) {
    logAt('warn', __AT__, '通话功能没有加载出来:', error)
    desk = undefined
  }
}

/** What calls can do, unless the user has gone on by then; they hear when it doesn't come. */
async function callDesk() {
  if (!Config.ENABLE_VOIP) return void toast('不支持会议功能')
  const isHere = useOnTop()
  const loaded = await load()
  if (!loaded) toast('通话没有加载出来，请检查网络')
  return isHere() ? loaded : undefined
}

/** From now on the phone can be called. */
export function takeCalls(over: CallLine) {
  line = over
  if (Config.ENABLE_VOIP) line.on('call', async (told) => (await load())?.hear(told))
}

const kinds = ['语音通话', '视频通话']

/** Has the user choose between voice and pictures, and calls somebody. */
export async function chooseCall(userId: string) {
  const kind = await chooseAction(kinds)
  if (kind >= 0) await callUser(userId, kind === 0)
}

export const callUser = async (userId: string, audioOnly: boolean) =>
  (await callDesk())?.callUser(userId, audioOnly)

/** Has the user choose whom of a group to call. */
export const callGroup = async (groupId: string, audioOnly: boolean) =>
  (await callDesk())?.callGroup(groupId, audioOnly)

/** Asks to be let into a call that is going on in a group. */
export const joinGroupCall = async (groupId: string, callId: string, audioOnly: boolean) =>
  (await callDesk())?.joinGroupCall(groupId, callId, audioOnly)

/** Goes into a meeting, in place of the page on top; `find` gives its record. */
export const enterMeeting = async (find: () => Promise<ConferenceInfo>, audio: boolean, video: boolean) =>
  (await callDesk())?.enterMeeting(find, audio, video)
