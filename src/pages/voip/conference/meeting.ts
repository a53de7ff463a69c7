import { reactive } from 'vue'
import type { ConferenceInfo } from '@/api'
import { call } from '@/app/runningCall'
import { cvk } from '@/cvk'
import { avengineKit } from '@/cvk/av'
import { toast } from '@/host'

/** What nobody takes along into the next meeting. */
const nothing = () => ({
  conferenceInfo: undefined as ConferenceInfo | undefined,
  /** who asks to speak or to be seen, and whose hands are up, on the host's phone: in their order */
  applyingUnmuteAudioMembers: [] as string[],
  applyingUnmuteVideoMembers: [] as string[],
  handUpMembers: [] as string[],
  isApplyingUnmuteAudio: false,
  isApplyingUnmuteVideo: false,
  isHandUp: false,
  /** Whoever was silenced with all others may speak or be seen again by themselves. */
  allowUnmuteAudio: false,
  allowUnmuteVideo: false,
})

/** The meeting that the user is in, beyond what the engine knows. */
export const meeting = reactive(nothing())

export const forgetMeeting = () => void Object.assign(meeting, nothing())

type Kind = 'Audio' | 'Video'
export const kindOf = (audio: boolean): Kind => (audio ? 'Audio' : 'Video')

export const isOwner = () => meeting.conferenceInfo?.owner === cvk.getUserId()

/** Whether the host has to agree before the user speaks or is seen. */
export function mustAsk(audio: boolean) {
  const isMuted = audio ? call.session?.audioMuted : call.session?.videoMuted
  const isFree = meeting.conferenceInfo?.allowSwitchMode || meeting[`allowUnmute${kindOf(audio)}`]
  return !!isMuted && !!call.session?.audience && !isFree && !isOwner()
}

/** Turns one's own microphone or camera on or off. Who gives neither is one of the audience. */
export function enable(audio: boolean, on: boolean) {
  const { callId, audience, audioMuted, videoMuted } = call.session ?? {}
  if (!callId) return
  if (on && audience && !avengineKit.switchAudience(callId, false)) {
    return toast('发言席已满，请稍后再试')
  }
  const mute = audio ? avengineKit.muteAudio : avengineKit.muteVideo
  mute(callId, !on)
  const givesOther = !(audio ? videoMuted : audioMuted)
  if (!on && !givesOther && !audience) avengineKit.switchAudience(callId, true)
}
