import { expect, test, vi } from 'vitest'
import { testPhones } from './testPhones'
import { testServer } from './testServer'

test('drafts stay on the phone where they are written, once their user wants it', async () => {
  const phones = await testPhones(testServer('me', 'lin').im)
  const [here, there] = [phones.phone('me a'), phones.phone('me b')]
  const lin = { type: 0, target: 'lin', line: 0 }
  const drafts = () => [here, there].map((phone) => phone.getConversationInfo(lin).draft)
  await vi.waitFor(() => expect([here, there].every((phone) => phone.isConnected())).toBe(true))

  here.setConversationDraft(lin, '明')
  await vi.waitFor(() => expect(drafts()).toEqual(['明', '明']))
  await here.setUserSetting('20', '', '1')
  here.setConversationDraft(lin, '明天')
  here.setConversationDraft(lin, '明天见')
  /** What comes after a write has come: the write would have, too. */
  const allHasCome = async (value: string) => {
    await here.setUserSetting('mine', 'k', value)
    await vi.waitFor(() => expect(there.getUserSetting('mine', 'k')).toBe(value))
  }
  await allHasCome('1')
  expect(drafts()).toEqual(['明天见', '明'])

  here.setConversationDraft(lin, '')
  await vi.waitFor(() => expect(drafts()).toEqual(['', '']))

  here.setConversationDraft(lin, '算了')
  here.removeConversation(lin, false)
  await allHasCome('2')
  expect(drafts()).toEqual(['', ''])

  here.setConversationDraft(lin, '后天')
  await here.setUserSetting('20', '', '0')
  await vi.waitFor(() => expect(drafts()).toEqual(['后天', '后天']))
  phones.close()
})
