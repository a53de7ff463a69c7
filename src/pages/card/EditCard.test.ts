import { expect, it, test, vi } from 'vitest'
import type { BusinessCard, SentCard } from '@/api'
import { cardsApi } from '@/api/cards'
import { AppError, NoAnswer } from '@/base/errors'
import { blankCard } from '@/components/cards/openCard'
import { openInPhone } from '../openInPhone'
import { draftOf, keepDraft } from './edit/cardDrafts'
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

test.each([
  ['a page that was open', false],
  ['a draft that was kept', true],
])('%s leaves alone what the user’s other phone has changed since', async (_, isKept) => {
  let saved: BusinessCard = {
    ...blankCard(),
    id: '7',
    name: '林晓',
    roleId: 1,
    introduction: '看云的人',
    phone: '1',
    platformIndex: { douyin: '', weibo: '' },
  }
  vi.spyOn(cardsApi, 'getCardDetail').mockImplementation(async () => ({
    code: 200,
    msg: '',
    data: structuredClone(saved),
  }))
  vi.spyOn(cardsApi, 'modifyCard').mockImplementation(async (card: SentCard) => {
    saved = { ...saved, ...card } as BusinessCard
  })
  let phone = await openInPhone(EditCard, { id: '7' })
  await phone.top().get('textarea').setValue('慢慢来')
  await phone.top().get('[placeholder="主页链接:"]').setValue('抖音号')
  if (isKept) {
    await phone.tap('存草稿')
    phone = await openInPhone(EditCard, { id: '7' })
  }
  saved = { ...saved, phone: '2', platformIndex: { douyin: '', weibo: '微博号' } }
  await phone.tap('保存')
  expect(saved).toMatchObject({
    introduction: '慢慢来',
    phone: '2',
    platformIndex: { douyin: '抖音号', weibo: '微博号' },
  })
})

test('what is put back after a lost answer is saved, also from a draft', async () => {
  let saved = { ...blankCard(), id: '9', name: '林晓', roleId: 1, introduction: '看云的人' }
  vi.spyOn(cardsApi, 'getCardDetail').mockImplementation(async () => ({ code: 200, msg: '', data: saved }))
  const modify = vi.spyOn(cardsApi, 'modifyCard').mockImplementation(async (card: SentCard) => {
    saved = { ...saved, ...card } as typeof saved
  })
  let phone = await openInPhone(EditCard, { id: '9' })
  await phone.top().get('textarea').setValue('慢慢来')
  modify.mockImplementationOnce(async ({ introduction }) => {
    saved = { ...saved, introduction }
    throw new NoAnswer()
  })
  await phone.tap('保存')
  await phone.top().get('textarea').setValue('看云的人')
  await phone.tap('返回')
  await phone.tap('保留')
  phone = await openInPhone(EditCard, { id: '9' })
  await phone.tap('保存')
  expect(saved.introduction).toBe('看云的人')
})

test('a card in which nothing was changed asks nothing, also after a save that failed', async () => {
  const data = { ...blankCard(), id: '6', name: '林晓', roleId: 1, introduction: '看云的人' }
  const read = vi.spyOn(cardsApi, 'getCardDetail').mockResolvedValue({ code: 200, msg: '', data })
  const phone = await openInPhone(EditCard, { id: '6' })
  read.mockRejectedValue(new NoAnswer())
  await phone.tap('保存')
  await phone.tap('返回')
  expect(phone.top().find('textarea').exists()).toBe(false)
})

test('a card that was deleted on another phone is saved as a new one', async () => {
  const data = { ...blankCard(), id: '8', name: '林晓', roleId: 1, introduction: '看云的人' }
  const read = vi.spyOn(cardsApi, 'getCardDetail').mockResolvedValue({ code: 200, msg: '', data })
  const save = vi.spyOn(cardsApi, 'saveCard').mockResolvedValue({})
  const phone = await openInPhone(EditCard, { id: '8' })
  read.mockRejectedValue(new AppError(404, '名片不存在'))
  await phone.tap('保存')
  expect(save.mock.lastCall![0]).toMatchObject({ name: '林晓', introduction: '看云的人' })
  save.mockRestore()
})

test('the phone’s back waits while a card is being published, and no draft of it stays', async () => {
  const card = { ...blankCard(), id: '8', name: '林晓', roleId: 1, introduction: '看云的人' }
  vi.spyOn(cardsApi, 'getCardDetail').mockResolvedValue({ code: 200, msg: '', data: card })
  let answer = () => {}
  vi.spyOn(cardsApi, 'modifyCard').mockReturnValue(new Promise<void>((done) => (answer = done)))
  const phone = await openInPhone(EditCard, { id: '8' })
  await phone.top().get('textarea').setValue('慢慢来')
  await phone.tap('保存')
  await phone.tap('返回')
  expect(phone.screen.text()).not.toContain('是否保留此次编辑内容')
  answer()
  await phone.settled()
  expect(phone.top().find('textarea').exists()).toBe(false)
  expect(await draftOf('8')).toBeUndefined()
})
