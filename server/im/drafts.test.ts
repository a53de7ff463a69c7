import { expect, test, vi } from 'vitest'
import { recordIn } from '../../src/base/recordIn'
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

test('what is written and sent without a line takes nothing away that another phone has stored', async () => {
  const { im } = testServer('me', 'lin')
  const phones = await testPhones(im)
  const [here, there] = [phones.phone('me a'), phones.phone('me b')]
  const connected = () =>
    vi.waitFor(() => expect([here, there].every((phone) => phone.isConnected())).toBe(true))
  const lin = { type: 0, target: 'lin', line: 0 }
  const drafts = () =>
    [here, there]
      .map((phone) => phone.getConversationInfo(lin).draft)
      .map((draft) => recordIn(draft).content ?? draft)
  await connected()

  here.cut()
  await vi.waitFor(() => expect(here.isConnected()).toBe(false))
  there.setConversationDraft(lin, '很长的一段', '')
  here.setConversationDraft(lin, '好的，', '')
  here.setConversationDraft(lin, '好的，收到', '好的，')
  here.setConversationDraft(lin, '', '好的，收到')
  here.comeBack()
  await connected()
  await vi.waitFor(() => expect(drafts()).toEqual(['很长的一段', '很长的一段']))

  // Within one round trip.
  here.setConversationDraft(lin, '这边', '很长的一段')
  there.setConversationDraft(lin, '那边', '很长的一段')
  here.setConversationDraft(lin, '这边写完', '这边')
  there.setConversationDraft(lin, '那边写完', '那边')
  await vi.waitFor(() => {
    const [one, other] = drafts()
    expect(one).toBe(other)
    expect(one!.split('\n').sort()).toEqual(['这边写完', '那边写完'])
  })
  phones.close()
})
