export { CallState, EndReason, SPEAKERS, VideoSize } from '@/native/calls/protocol'
export { avengineKit } from './avengineKit'
export { CallSession } from './CallSession'
export { ParticipantProfile } from './ParticipantProfile'
