import { expect, test, vi } from 'vitest'
import { cvk, type UserInfo } from '@/cvk'
import { topPage } from '@/host/pages'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import FriendRemarkPage from './FriendRemarkPage.vue'

let stored: string[]

async function open() {
  stored = ['13800000000']
  const im = installImDouble({
    getUserId: () => 'lin',
    getUserInfo: (uid) => ({ uid, friendAlias: '叶老师' }),
    getUserSetting: (_, key) => (key.startsWith('friend_phone_') ? JSON.stringify(stored) : ''),
    setUserSetting: (...values) => values.at(-2)(),
  })
  if (!cvk.isInitialized) cvk.init()
  return { im, phone: await openInPhone(FriendRemarkPage, { userId: 'ye' }) }
}

test('saves only what was changed: the rest may be newer on another phone', async () => {
  const { im, phone } = await open()
  await phone.top().get('textarea').setValue('喜欢桂花')
  await phone.tap('完成')
  expect(im.called('setUserSetting')).toEqual([['veyraIslandFriendRemark', 'friend_remark_ye', '喜欢桂花']])
  expect(im.called('setFriendAlias')).toEqual([])
})

test('saves a number that was added, beside what another phone has changed meanwhile', async () => {
  const { im, phone } = await open()
  stored = ['13700000000']
  await phone.tap('添加电话')
  await phone.screen.get('input[inputmode="tel"]').setValue('13900000000')
  await phone.tap('确定')
  await phone.tap('完成')
  const phones = '["13700000000","13900000000"]'
  expect(im.called('setUserSetting')).toEqual([['veyraIslandFriendPhoneScope', 'friend_phone_ye', phones]])
})

test('what is written anew after a lost answer takes the place of the first try', async () => {
  const { im, phone } = await open()
  let text = ''
  vi.spyOn(cvk, 'getUserSetting').mockImplementation(() => text)
  vi.spyOn(cvk, 'setUserSetting').mockImplementationOnce(async (_scope, _key, value, _done, failed) => {
    text = value
    failed!(1)
  })
  for (const words of ['住在城西', '住在城东']) {
    await phone.top().get('textarea').setValue(words)
    await phone.tap('完成')
  }
  expect(im.called('setUserSetting')).toEqual([['veyraIslandFriendRemark', 'friend_remark_ye', '住在城东']])
  vi.restoreAllMocks()
})

test('a remark that is put back after a lost answer is saved, though the phone knows of no other one', async () => {
  const { im, phone } = await open()
  vi.spyOn(cvk, 'setFriendAlias').mockImplementationOnce(async (_id, _alias, _done, failed) => failed!(1))
  for (const alias of ['老叶', '叶老师']) {
    await phone.top().get('[placeholder="请输入备注名"]').setValue(alias)
    await phone.tap('完成')
  }
  expect(im.called('setFriendAlias')).toEqual([['ye', '叶老师']])
  vi.restoreAllMocks()
})

test('stays with what isn’t saved when the friend has closed the account meanwhile', async () => {
  const { phone } = await open()
  await phone.top().get('textarea').setValue('欠我 3000 元')
  vi.spyOn(cvk, 'getUserInfoEx').mockImplementation(async (_id, _refresh, done) => {
    done!({ uid: 'ye', deleted: 1 } as UserInfo)
  })
  topPage()!.run('renew')
  await phone.settled()
  expect(phone.screen.text()).toContain('该用户已注销')
  expect(phone.top().get('textarea').element.value).toBe('欠我 3000 元')
})
