import { expect, test, vi } from 'vitest'
import { memoryStore } from '../../src/base/platformStore'
import { recordIn } from '../../src/base/recordIn'
import { numbers } from './testNumbers'
import { testPhones } from './testPhones'
import { testServer } from './testServer'

const textOf = (draft: string): string => recordIn(draft).content ?? draft

test('drafts stay on the phone where they are written, once their user wants it', async () => {
  const phones = await testPhones(testServer('me', 'lin').im)
  const [here, there] = [phones.phone('me a'), phones.phone('me b')]
  const lin = { type: 0, target: 'lin', line: 0 }
  const drafts = () => [here, there].map((phone) => textOf(phone.getConversationInfo(lin).draft))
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

  // No phone loses what it has kept to itself.
  here.setConversationDraft(lin, '后天')
  there.setConversationDraft(lin, '周末')
  await here.setUserSetting('20', '', '0')
  await vi.waitFor(() => {
    for (const draft of drafts()) expect(draft.split('\n').sort()).toEqual(['后天', '周末'])
  })
  phones.close()
})

test('what is done without a line takes nothing away that another phone has stored', async () => {
  const { im } = testServer('me', 'lin')
  const phones = await testPhones(im)
  const [here, there] = [phones.phone('me a'), phones.phone('me b')]
  const connected = () =>
    vi.waitFor(() => expect([here, there].every((phone) => phone.isConnected())).toBe(true))
  const lin = { type: 0, target: 'lin', line: 0 }
  const drafts = () => [here, there].map((phone) => textOf(phone.getConversationInfo(lin).draft))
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

  here.cut()
  await vi.waitFor(() => expect(here.isConnected()).toBe(false))
  there.setConversationDraft(lin, '更长的一段')
  here.removeConversation(lin, false)
  expect(drafts()).toEqual(['', '更长的一段'])
  here.comeBack()
  await connected()
  await vi.waitFor(() => expect(drafts()).toEqual(['更长的一段', '更长的一段']))
  phones.close()
})

test.each([1, 2])('whatever three phones write and send, each text stands there once (%i)', async (seed) => {
  const number = numbers(seed)
  const phones = await testPhones(testServer('me').im)
  const notes = { type: 0, target: 'me', line: 0 }
  /** `known`: what its phone stored last, as a bar knows it */
  const bars = ['a', 'b', 'c'].map((name) => {
    const given = { phone: name, storage: memoryStore() }
    const start = () => phones.phone(`me ${name}`, given)
    return { name, start, phone: start(), text: '', known: '' }
  })
  const goOn = (bar: (typeof bars)[number], n: number) => (bar.text += bar.text ? '…' : `${bar.name}${n}`)
  const acts: ((bar: (typeof bars)[number], n: number) => unknown)[] = [
    goOn,
    goOn,
    goOn,
    (bar) => (bar.text = ''),
    ({ phone }) => phone.cut(),
    ({ phone }) => phone.comeBack(),
    (bar) => {
      bar.phone.close()
      bar.phone = bar.start()
    },
  ]
  for (let n = 1; n <= 200; n++) {
    const bar = bars[Math.floor(number() * bars.length)]!
    acts[Math.floor(number() * acts.length)]!(bar, n)
    bar.phone.setConversationDraft(notes, bar.text, bar.known)
    bar.known = bar.text
    if (number() < 0.3) await new Promise((done) => setTimeout(done, number() * 8))
    if (n % 100) continue
    const left = bars.flatMap(({ text }) => text || [])
    await vi.waitFor(() => {
      for (const { phone } of bars) {
        phone.comeBack()
        const { draft } = phone.getConversationInfo(notes)
        expect(textOf(draft).split('\n').filter(Boolean).sort()).toEqual(left)
      }
    })
  }
  phones.close()
})
