import { askPermission } from '@/services/askPermission'

const ask = (use: string, refusal: string) => () =>
  askPermission('RECORD_AUDIO', '麦克风权限使用说明', use, refusal)

const talks = '用于拍摄,视频，对讲、语音通话等录音或者通信场景，允许"Tessaly"使用您的麦克风'

/** Before the button for speaking takes the text's place. */
export const askForMicrophone = ask(
  '用于录制语音消息功能。我们不会在未经您同意的情况下使用麦克风。',
  '麦克风权限未获得，此权限用于录音功能，请前往设置中打开',
)

/** At the first word, where the phone hasn't asked yet. */
export const askToSpeak = ask(talks, '需要麦克风权限才能发送语音消息')

/** Before the first talk to all who are in a conversation. */
export const askToTalk = ask(talks, '需要麦克风权限才能使用对讲功能')
