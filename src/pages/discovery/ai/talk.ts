import { ref, shallowRef } from 'vue'
import { aichat, type ChatTurn } from '@/api/aichat'
import { session } from '@/base/session'
import { useSubmit } from '@/components/forms/useSubmit'
import { confirm, toast } from '@/host'

/** A talk with the AI. It is asked the newest question alone. */
function begin() {
  const messages = shallowRef<ChatTurn[]>(aichat.getHistory())
  const inputText = ref('')
  const isSample = ref(false)

  const { submit, busy: loading } = useSubmit(
    async (content: string) => {
      const before = messages.value
      messages.value = [...before, { role: 'user', content }]
      try {
        const answer = await aichat.sendMessage(content, false)
        isSample.value = answer.isSample
        messages.value = [...messages.value, { role: 'assistant', content: answer.text }]
        aichat.setHistory(messages.value)
      } catch (error) {
        // The question goes back to where it can be sent again.
        messages.value = before
        inputText.value ||= content
        throw error
      }
    },
    { failed: '获取回复失败' },
  )

  return {
    messages,
    inputText,
    isSample,
    loading,

    sendMessage() {
      const text = inputText.value.trim()
      if (!text || loading.value) return
      inputText.value = ''
      void submit(text)
    },

    async clearChat() {
      if (!(await confirm({ title: '提示', content: '确定要清空聊天记录吗？' }))) return
      messages.value = []
      aichat.clearHistory()
      toast('已清空')
    },
  }
}

/** An answer can take half a minute, so the talk goes on while its page is closed. */
let talk: ReturnType<typeof begin> | undefined
session.attach({ end: () => (talk = undefined) })

export const talkWithAi = () => (talk ??= begin())
