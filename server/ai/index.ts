import type { ChatTurn } from '../../src/api/aichat'
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import { LONGEST_TEXT } from '../../src/native/im/protocol'
import { ASSIST_BOT } from '../accounts/users'
import { Refusal } from '../base/answers'
import { type Check, listOf, Malformed, text, upTo } from '../base/checks'
import { input } from '../base/input'
import type { Context, Feature } from '../context'
import { Refused } from '../im/act'
import { answer } from './answer'

const LONGEST = 4000
const MOST_TURNS = 20

const turn: Check<ChatTurn> = (value) => {
  const { role, content } = Object(value)
  // The AI may have said more than people may, and what it said comes back with the talk.
  if (role === 'assistant') return { role, content: text(content).slice(0, LONGEST) }
  if (role !== 'user') throw new Malformed()
  return { role, content: upTo(LONGEST)(content) }
}

/** Texts by an AI, for the pages that ask for them and in the chat with the robot. */
export const ai: Feature = {
  name: 'ai',

  serve(app, ctx) {
    const asking = new Set<string>()

    /** Answers cost money: everybody waits for theirs. */
    async function answerOne(userId: string, messages: ChatTurn[]) {
      if (asking.has(userId)) throw new Refusal(429, '上一个问题还在回答中，请稍候')
      asking.add(userId)
      return answer(messages).finally(() => asking.delete(userId))
    }

    app.post('/api/paas/v4/chat/completions', async (request) => {
      // It may think for longer than a line may be silent otherwise. Requests of tests have none.
      request.socket.setTimeout?.(0)
      const { messages } = input(request, { messages: listOf(turn) })
      if (!messages.at(-1)?.content.trim()) throw new Refusal(400, '请输入内容')
      const { model, content } = await answerOne(request.me, messages.slice(-MOST_TURNS))
      return { model, choices: [{ index: 0, message: { role: 'assistant', content } }] }
    })

    ctx.im.robots.set(ASSIST_BOT, async (userId, { type, searchableContent: content = '' }) => {
      if (type !== MessageContentType.Text || !content.trim()) return
      const question = { role: 'user' as const, content: content.slice(0, LONGEST) }
      const said = await answerOne(userId, [question]).then(
        (one) => one.content,
        (error: Error) => (error instanceof Refusal ? error.message : '出了点问题，请再说一遍'),
      )
      say(ctx, userId, said)
    })
  },
}

function say({ im }: Context, userId: string, text: string) {
  try {
    const payload = { type: MessageContentType.Text, searchableContent: text.slice(0, LONGEST_TEXT) }
    im.act(ASSIST_BOT).sendMessage({ type: 0, target: userId, line: 0 }, payload, [])
  } catch (error) {
    // The user may have blocked the robot meanwhile, or closed the account.
    if (!(error instanceof Refused)) throw error
  }
}
