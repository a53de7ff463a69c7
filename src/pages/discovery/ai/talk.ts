import { computed, ref, shallowRef } from 'vue'
import { aichat, type ChatTurn } from '@/api/aichat'
import { session } from '@/base/session'
import { useSubmit } from '@/components/forms/useSubmit'
import { confirm, toast } from '@/host'

/** A talk with the AI. It is asked the newest question alone. */
function begin() {
  /** The question that is being answered. */
  const asked = shallowRef<ChatTurn[]>([])
  const messages = computed(() => [...aichat.getHistory(), ...asked.value])
  const inputText = ref('')
  const isSample = ref(false)

  const { submit, busy: loading } = useSubmit(
    async (content: string) => {
      asked.value = [{ role: 'user', content }]
      try {
        const answer = await aichat.sendMessage(content, false)
        isSample.value = answer.isSample
        aichat.setHistory([...messages.value, { role: 'assistant', content: answer.text }])
      } catch (error) {
        // The question goes back to where it can be sent again.
        inputText.value = `${content} ${inputText.value}`.trim()
        throw error
      } finally {
        asked.value = []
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
      aichat.clearHistory()
      toast('已清空')
    },
  }
}

/** An answer can take half a minute, so the talk goes on while its page is closed. */
let talk: ReturnType<typeof begin> | undefined
session.attach({ end: () => (talk = undefined) })

export const talkWithAi = () => (talk ??= begin())
