import { expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import { NoAnswer } from '@/base/errors'
import { cvk } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import GroupAttribute from './GroupAttribute.vue'

const OWNER = 2
const OFFLINE = 1

async function open() {
  const im = installImDouble({
    getUserId: () => 'lin',
    getConnectionStatus: () => 0,
    getGroupInfo: (target) => ({ target, name: '读书会', searchable: 0 }),
    getGroupMember: () => ({ memberId: 'lin', type: OWNER }),
    modifyGroupInfo: (...values) => values.at(-2)(),
  })
  if (!cvk.isInitialized) cvk.init()
  const setGroupPrice = vi.spyOn(appServerApi, 'setGroupPrice').mockResolvedValue(undefined)
  const phone = await openInPhone(GroupAttribute, { groupId: 'g', price: '9.9', duration: '30' })
  phone.top().get<HTMLElement>('[role=checkbox]').element.click()
  return { im, setGroupPrice, phone }
}

test('who only shows the group to everybody leaves alone what joining costs by then', async () => {
  const { im, setGroupPrice, phone } = await open()
  phone.top().get<HTMLElement>('[role=switch]').element.click()
  await phone.settled()
  await phone.tap('完成')
  expect(im.called('modifyGroupInfo')).toHaveLength(1)
  expect(setGroupPrice).not.toHaveBeenCalled()
})

test('a new fee is for the period that the form shows, whatever another phone has set', async () => {
  const { setGroupPrice, phone } = await open()
  await phone.top().get('input[inputmode=decimal]').setValue('12')
  await phone.tap('完成')
  expect(setGroupPrice).toHaveBeenLastCalledWith({ gid: 'g', price: '12', duration: 30 })
})

test('nobody is asked whether to give up a fee that is on its way', async () => {
  const { setGroupPrice, phone } = await open()
  await phone.top().get('input[inputmode=decimal]').setValue('12')
  let answer = () => {}
  setGroupPrice.mockReturnValueOnce(new Promise<void>((done) => (answer = done)))
  await phone.tap('完成')
  await phone.tap('返回')
  expect(phone.screen.text()).not.toContain('修改还没有保存')
  answer()
  await phone.settled()
  expect(phone.top().find('form').exists()).toBe(false)
})

test('a group is opened to all only once its fee is set; what was saved of it can still be taken back', async () => {
  const { im, setGroupPrice, phone } = await open()
  const opened = () => im.called('modifyGroupInfo').length
  const fee = phone.top().get('input[inputmode=decimal]')
  setGroupPrice.mockRejectedValueOnce(new NoAnswer())
  phone.top().get<HTMLElement>('[role=switch]').element.click()
  await fee.setValue('12')
  await phone.tap('完成')
  expect(phone.screen.text()).toContain('保存失败')
  expect(opened()).toBe(0)

  vi.spyOn(cvk, 'modifyGroupInfo').mockImplementationOnce(async (...values) => values[6]!(OFFLINE))
  await phone.tap('完成')
  expect(phone.screen.text()).toContain('只保存了一部分，请重试')
  await fee.setValue('9.9')
  await phone.tap('完成')
  expect(setGroupPrice).toHaveBeenLastCalledWith({ gid: 'g', price: '9.9', duration: 30 })
  expect(opened()).toBe(1)
})
