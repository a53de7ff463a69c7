import { expect, it, vi } from 'vitest'
import { type AiText, aichat } from '@/api/aichat'
import { userStore } from '@/store'
import { openInPhone } from '../openInPhone'
import AIChat from './AIChat.vue'
import AICouplets from './AICouplets.vue'

vi.spyOn(userStore, 'getUserInfo').mockResolvedValue(undefined as never)
const sendMessage = vi.spyOn(aichat, 'sendMessage')

/** What the AI says when it is told to. */
function slowAnswer(text: string) {
  let say = () => {}
  sendMessage.mockReturnValueOnce(
    new Promise<AiText>((done) => (say = () => done({ text, isSample: false }))),
  )
  return () => say()
}

it('goes on with a talk whose page was left while the AI was answering', async () => {
  const answer = slowAnswer('先把花养活')
  const left = await openInPhone(AIChat)
  await left.top().get('input').setValue('怎么开花店？')
  await left.top().get('form').trigger('submit')

  const phone = await openInPhone(AIChat)
  expect(phone.top().text()).toContain('怎么开花店？')
  expect(phone.top().text()).toContain('正在回答')
  answer()
  await phone.settled()
  expect(phone.top().text()).toContain('先把花养活')
})

it('goes on with the talk that others have led meanwhile', async () => {
  const phone = await openInPhone(AIChat)
  aichat.setHistory([{ role: 'user', content: '别处问的' }])
  await phone.settled()
  expect(phone.top().text()).toContain('别处问的')
  for (const question of ['第一问', '第二问']) {
    aichat.clearHistory()
    slowAnswer(`答${question}`)()
    await phone.top().get('input').setValue(question)
    await phone.top().get('form').trigger('submit')
    await phone.settled()
    expect(aichat.getHistory().map(({ content }) => content)).toEqual([question, `答${question}`])
  }
  expect(phone.top().text()).not.toContain('第一问')
})

it('keeps couplets that come after their page was left, beside later ones', async () => {
  const answer = slowAnswer('上联：一\n下联：二\n横批：先问的')
  const left = await openInPhone(AICouplets)
  await left.top().get('form').trigger('submit')

  const phone = await openInPhone(AICouplets)
  answer()
  await phone.settled()
  slowAnswer('上联：三\n下联：四\n横批：后问的')()
  await phone.top().get('form').trigger('submit')
  await phone.settled()
  for (const words of ['先问的', '后问的']) expect(phone.top().text()).toContain(words)
})
