import type { ChatTurn } from '../../src/api/aichat'
import { Refusal } from '../base/answers'
import { sampleAnswer } from './samples'

const PATIENCE = 55_000

/** What the AI service is asked for, whatever a phone says. */
const terms = {
  model: 'glm-4-flash',
  temperature: 0.7,
  top_p: 0.7,
  max_tokens: 10_000,
  tools: [{ type: 'web_search', web_search: { search_result: true } }],
}

export interface AiAnswer {
  /** "sample" when no AI is connected */
  model: string
  content: string
}

/** Asks the AI service that the server's owner has connected. Its key never leaves the server. */
export async function answer(messages: ChatTurn[]): Promise<AiAnswer> {
  const { TESSALY_AI_URL: url, TESSALY_AI_KEY: key } = process.env
  if (!url || !key) return { model: 'sample', content: sampleAnswer(messages.at(-1)!.content) }
  const content = await ask(url, key, messages).catch((error: Error) => {
    console.error('ai: no answer:', error.message)
    throw new Refusal(502, 'AI 服务没有应答，请稍后再试')
  })
  return { model: terms.model, content }
}

async function ask(url: string, key: string, messages: ChatTurn[]): Promise<string> {
  const response = await fetch(url, {
    method: 'POST',
    headers: { authorization: `Bearer ${key}`, 'content-type': 'application/json' },
    body: JSON.stringify({ ...terms, messages }),
    signal: AbortSignal.timeout(PATIENCE),
  })
  const { choices } = (await response.json()) as { choices?: { message?: ChatTurn }[] }
  const content = choices?.[0]?.message?.content.trim()
  if (!response.ok || !content) throw new Error(`status ${response.status}`)
  return content
}
