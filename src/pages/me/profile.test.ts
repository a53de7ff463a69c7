import type { Component } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { BusinessCard } from '@/api'
import { cardsApi } from '@/api/cards'
import { account, type OwnProfile, type ProfileChanges } from '@/api/account'
import { AppError } from '@/base/errors'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { request } from '@/host'
import { installImDouble } from '@/native/im/testDouble'
import { userStore } from '@/store'
import { openInPhone } from '../openInPhone'
import EditAddress from './EditAddress.vue'
import EditDisplayName from './EditDisplayName.vue'
import EditSchool from './EditSchool.vue'
import EditSignature from './EditSignature.vue'
import UserInfo from './UserInfo.vue'

const ann: OwnProfile = {
  userId: 'ann',
  veyraId: '88',
  displayName: '安',
  avatar: '',
  gender: 0,
  cover: '',
  signature: '早',
  city: '',
  school: '',
  tags: '',
  mobile: '',
  address: '',
}
const save = vi.spyOn(account, 'completeUserInfo')
const ask = vi.spyOn(account, 'getUserInfo')
installImDouble({ getUserId: () => 'ann' })

function signIn(profile?: OwnProfile) {
  session.end('signed-out')
  setStorageItem('userId', 'ann')
  if (profile) setStorageItem('userInfo', profile)
  session.begin({ userId: 'ann', token: 'a', imToken: 'i' })
}

beforeEach(() => {
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('no network'))
  signIn(ann)
  save.mockReset().mockResolvedValue(true)
  ask.mockReset().mockRejectedValue(new AppError(0, '网络错误，请稍后重试'))
})
afterEach(() => vi.mocked(fetch).mockRestore())

async function edit(Page: Component, text: string) {
  const phone = await openInPhone(Page)
  await phone.top().get('input, textarea').setValue(text)
  return phone
}

test.each<[Component, string, string, ProfileChanges | string]>([
  [EditDisplayName, ' Li Lei ', '保存', { displayName: 'Li Lei' }],
  [EditDisplayName, ' 李 ', '保存', '昵称至少需要2个字符'],
  [EditSignature, ' 慢慢来\n', '保存', { signature: ' 慢慢来\n' }],
  [EditSchool, '新东方烹饪学校', '完成', { school: '新东方烹饪学校' }],
  [EditAddress, '  ', '完成', '请输入地址'],
])('%# an editor sends its own field, or says what is wrong', async (Page, text, action, expected) => {
  const phone = await edit(Page, text)
  await phone.tap(action)
  const isSaved = typeof expected !== 'string'
  expect(save.mock.calls).toEqual(isSaved ? [[expected]] : [])
  expect(phone.screen.text()).toContain(isSaved ? '成功' : expected)
  expect(userStore.state.userInfo).toEqual({ ...ann, ...(isSaved && expected) })
  expect(getStorageItem('userInfo')).toEqual(userStore.state.userInfo)
})

test.each(['昵称含有违规内容', '网络错误，请稍后重试'])(
  'what was typed stays where it is when saving fails: %s',
  async (problem) => {
    save.mockRejectedValue(new AppError(0, problem))
    const phone = await edit(EditSignature, '改到一半')
    await phone.tap('保存')
    expect(phone.screen.text()).toContain(problem)
    expect(phone.top().get('textarea').element.value).toBe('改到一半')
    expect(getStorageItem('userInfo')).toEqual(ann)
  },
)

test('who has waited long enough has the words back, and can save them again', async () => {
  vi.mocked(fetch).mockImplementation(
    (_, call) =>
      new Promise((_, fail) => call!.signal!.addEventListener('abort', () => fail(new Error('end')))),
  )
  save.mockImplementationOnce(async () => !!(await request({ url: 'https://stalls.example' })))
  const phone = await edit(EditSignature, '改到一半')
  await phone.tap('保存')
  expect(phone.screen.text()).toContain('保存中...')
  await phone.tap('不再等待')
  expect(phone.screen.text()).not.toContain('保存中...')
  expect(phone.screen.text()).toContain('没有保存成功')
  expect(phone.top().get('textarea').element.value).toBe('改到一半')
  await phone.tap('保存')
  expect(userStore.state.userInfo!.signature).toBe('改到一半')
})

test('who puts the old words back after a lost answer has them saved', async () => {
  save.mockRejectedValueOnce(new AppError(0, '网络错误，请稍后重试'))
  const phone = await edit(EditSignature, '改到一半')
  await phone.tap('保存')
  await phone.top().get('textarea').setValue(ann.signature)
  await phone.tap('保存')
  expect(save).toHaveBeenLastCalledWith({ signature: ann.signature })
})

test('nothing can be saved before the profile is there', async () => {
  signIn()
  const phone = await openInPhone(EditDisplayName)
  expect(phone.screen.text()).toContain('获取用户信息失败')
  expect(phone.top().text()).not.toContain('保存')
  ask.mockResolvedValue(ann)
  await phone.tap('重试')
  expect(phone.top().get('input').element.value).toBe('安')
})

test('too many characters are counted as the field does, and can’t be saved', async () => {
  const phone = await edit(EditSignature, '🐢'.repeat(121))
  expect(phone.top().text()).toContain('242/242')
  await phone
    .top()
    .get('textarea')
    .setValue(`${'🐢'.repeat(121)}!`)
  expect(phone.top().text()).toContain('字数超出限制，请删减至242字以内')
  expect(phone.top().text()).not.toContain('保存')
})

test.each([
  [[], '完善名片获取更多关注'],
  [[{ id: 'c' } as BusinessCard], ''],
])('the profile of whoever has the cards %j hints: "%s"', async (data, hint) => {
  vi.spyOn(cardsApi, 'getMyCard').mockResolvedValue({ code: 200, msg: '', data })
  const phone = await openInPhone(UserInfo)
  expect(phone.top().text()).toContain(`名片${hint}头像`)
})

test('of two changes in quick succession each stands or falls by itself', async () => {
  const answers: { resolve(value: true): void; reject(error: Error): void }[] = []
  save.mockImplementation(() => new Promise((resolve, reject) => answers.push({ resolve, reject })))
  const phone = await openInPhone(UserInfo)
  const gender = () =>
    phone
      .top()
      .text()
      .match(/性别(男|女)?/)![1]
  const choose = async (name: string) => {
    await phone.tap(`性别${gender() ?? ''}`)
    await phone.tap(name)
  }
  await choose('男')
  await choose('女')
  expect(gender()).toBe('女')
  expect(save.mock.calls).toEqual([[{ gender: 1 }], [{ gender: 2 }]])
  answers[0]!.resolve(true)
  await phone.settled()
  expect(gender()).toBe('女')
  answers[1]!.reject(new AppError(0, '网络错误，请稍后重试'))
  await phone.settled()
  expect([gender(), getStorageItem('userInfo')]).toEqual(['男', { ...ann, gender: 1 }])
})
