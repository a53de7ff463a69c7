import { customRef } from 'vue'
import { AppError } from '@/base/errors'
import { logAt } from '@/base/log'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { accept, send } from './core'

export interface ChatTurn {
  role: 'user' | 'assistant'
  content: string
}

declare global {
  interface StorageItems {
    ai_chat_history: ChatTurn[]
  }
}

export interface AiText {
  text: string
  /** No AI is connected: it comes from the server's own collection. */
  isSample: boolean
}

/** So far back the server looks. */
const REMEMBERED = 20

/** The user's talk as it is stored. Pages that show it follow it. */
const history = customRef<ChatTurn[]>((track, changed) => ({
  get() {
    track()
    return getStorageItem('ai_chat_history') ?? []
  },
  set(turns) {
    setStorageItem('ai_chat_history', turns)
    changed()
  },
}))

/** Asks the AI that the app server speaks for, and keeps the user's talk with it. */
export const aichat = {
  /** The answer goes on with the talk, unless the text is to stand for itself. */
  async sendMessage(text: string, withHistory = true): Promise<AiText> {
    const turn: ChatTurn = { role: 'user', content: text }
    const messages = withHistory ? [...aichat.getHistory(), turn].slice(-REMEMBERED) : [turn]
    try {
      const answer = await send({ method: 'POST', path: '/api/paas/v4/chat/completions', body: { messages } })
      const content = answer.data?.choices?.[0]?.message?.content
      if (answer.status !== 200 || !content) {
        if (!answer.data?.choices) accept(answer)
        throw new AppError(0, 'AI响应格式错误')
      }
      if (withHistory) aichat.setHistory([...aichat.getHistory(), turn, { role: 'assistant', content }])
      return { text: content, isSample: answer.data.model === 'sample' }
    } catch (error) {
      logAt('error', __AT__, 'AI请求失败:', error)
      throw error
    }
  },

  getHistory: () => history.value,
  setHistory: (turns: ChatTurn[]) => void (history.value = turns),
  clearHistory: () => aichat.setHistory([]),
}
