/** What a host asks of the members, and they of the host. */
export const ConferenceCommandType = {
  MUTE_ALL_AUDIO: 0,
  CANCEL_MUTE_ALL_AUDIO: 1,
  REQUEST_MUTE_AUDIO: 2,
  REJECT_UNMUTE_AUDIO_REQUEST: 3,
  APPLY_UNMUTE_AUDIO: 4,
  APPROVE_UNMUTE_AUDIO: 5,
  APPROVE_ALL_UNMUTE_AUDIO: 6,
  HANDUP: 7,
  PUT_HAND_DOWN: 8,
  PUT_ALL_HAND_DOWN: 9,
  RECORDING: 10,
  FOCUS: 11,
  CANCEL_FOCUS: 12,
  MUTE_ALL_VIDEO: 13,
  CANCEL_MUTE_ALL_VIDEO: 14,
  REQUEST_MUTE_VIDEO: 15,
  REJECT_UNMUTE_VIDEO_REQUEST: 16,
  APPLY_UNMUTE_VIDEO: 17,
  APPROVE_UNMUTE_VIDEO: 18,
  APPROVE_ALL_UNMUTE_VIDEO: 19,
} as const

/**
 * The union of the codes 0 to 19, under the same name as the table: as a value the name gives
 * access to FOCUS, as a type it admits 11 but not 20.
 */
export type ConferenceCommandType = (typeof ConferenceCommandType)[keyof typeof ConferenceCommandType]
