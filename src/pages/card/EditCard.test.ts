import { expect, it, vi } from 'vitest'
import { openInPhone } from '../openInPhone'
import { keepDraft } from './edit/cardDrafts'
import EditCard from './EditCard.vue'

vi.mock('./edit/cardDrafts', { spy: true })

it('stays with the text when the phone has no room for the draft', async () => {
  vi.mocked(keepDraft).mockRejectedValueOnce(new Error('full'))
  const phone = await openInPhone(EditCard)
  const text = () => phone.top().find<HTMLTextAreaElement>('textarea')
  await text().setValue('慢慢来')

  await phone.tap('返回')
  await phone.tap('保留')
  expect(text().element.value).toBe('慢慢来')

  await phone.tap('返回')
  await phone.tap('保留')
  expect(text().exists()).toBe(false)
})
