import { AppError } from '@/base/errors'
import { logAt } from '@/base/log'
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

/** Asks the AI that the app server speaks for. */
export const aichat = {
  async sendMessage(text: string): Promise<AiText> {
    const body = { messages: [{ role: 'user', content: text }] }
    try {
      const answer = await send({ method: 'POST', path: '/api/paas/v4/chat/completions', body })
      const content = answer.data?.choices?.[0]?.message?.content
      if (answer.status === 200 && content) return { text: content, isSample: answer.data.model === 'sample' }
      accept(answer)
      throw new AppError(0, 'AI响应格式错误')
    } catch (error) {
      logAt('error', __AT__, 'AI请求失败:', error)
      throw error
    }
  },
}
