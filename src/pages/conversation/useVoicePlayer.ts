import { onScopeDispose, watch } from 'vue'
import { Config } from '@/base/config'
import { VoiceMessageContent } from '@/cvk'
import { toast } from '@/host'
import { type ListedMessage, mediaUrl, store } from '@/store'

/** Plays the voice message that the store names, and stops when it is gone or its chat is left. */
export function useVoicePlayer() {
  const state = store.state.conversation
  let player: HTMLAudioElement | undefined

  function stop() {
    player?.pause()
    player = undefined
  }

  async function play(message: ListedMessage) {
    const url = await mediaUrl(message)
    if (state.currentVoiceMessage !== message) return
    const sound = new Audio(/^https?:/.test(url) ? Config.AMR_TO_MP3_SERVER_ADDRESS + url : url)
    player = sound
    const end = () => player === sound && store.playVoice(null)
    sound.onended = end
    try {
      await sound.play()
    } catch {
      if (player !== sound) return
      toast('语音播放失败')
      end()
    }
  }

  watch(
    () => state.currentVoiceMessage,
    (message) => {
      stop()
      if (message) void play(message)
    },
  )
  watch(
    () => state.currentConversationMessageList,
    (messages) => {
      const id = state.currentVoiceMessage?.messageId
      const isThere = messages.some(
        ({ messageId, messageContent }) => messageId === id && messageContent instanceof VoiceMessageContent,
      )
      if (id && !isThere) store.playVoice(null)
    },
  )
  onScopeDispose(stop)
}
