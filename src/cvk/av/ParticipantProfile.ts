/** Somebody in a call, or called to it. */
export class ParticipantProfile {
  userId = ''
  callExtra = ''
  /** of their call, as in `CallSession` */
  state = 0
  joinTime = 0
  acceptTime = 0
  audioMuted = false
  videoMuted = false
  audience = false
  screenSharing = false
}
