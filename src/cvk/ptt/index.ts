export { pttClient } from './pttClient'
export { PttSoundMessageContent } from './PttSoundMessageContent'
export { talkingCallback } from './talkingCallback'
