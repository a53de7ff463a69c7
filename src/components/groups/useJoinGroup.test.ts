import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appServerApi, type GroupDetail } from '@/api'
import { AppError } from '@/base/errors'
import { cvk } from '@/cvk'
import { useJoinGroup } from './useJoinGroup'

const free: GroupDetail = {
  gid: 'g',
  name: '读书会',
  avatar: '',
  categoryName: '读书',
  creator: 'own',
  description: '',
  price: 0,
  duration: 0,
  audit: 0,
  membersCount: 3,
}

const joined = vi.fn()
const answer = (data: GroupDetail) => ({ code: 200, msg: '', data })
const now = (changes: Partial<GroupDetail> = {}) =>
  vi.mocked(appServerApi.getGroupDetail).mockResolvedValue(answer({ ...free, ...changes }))
const entered = vi.fn()

beforeEach(() => {
  vi.spyOn(appServerApi, 'getGroupDetail')
  vi.spyOn(appServerApi, 'requestJoinGroup').mockResolvedValue(undefined)
  vi.spyOn(appServerApi, 'joinPayGroup').mockResolvedValue({})
  vi.spyOn(cvk, 'addGroupMembers').mockImplementation(((...values: any[]) => {
    entered(values[1])
    values[5]()
  }) as never)
})
afterEach(() => {
  vi.restoreAllMocks()
  joined.mockClear()
  entered.mockClear()
})

test('a free group is entered, a guarded one asked', async () => {
  const flow = useJoinGroup(joined)
  now()
  await flow.open('g')
  expect(flow.isOpen).toBe(true)
  await flow.join(flow.group!)
  expect([entered.mock.calls.length, flow.isOpen]).toEqual([1, false])
  expect(joined).toHaveBeenCalledWith(free, false)

  now({ audit: 1 })
  await flow.join(free)
  expect(appServerApi.requestJoinGroup).toHaveBeenCalledWith('g', '申请加入群聊')
  expect(entered).toHaveBeenCalledTimes(1)
  expect(flow.group!.asked).toBe(true)
})

test('a failed read ends there: nothing is asked for, entered or paid', async () => {
  const flow = useJoinGroup(joined)
  vi.mocked(appServerApi.getGroupDetail).mockRejectedValue(new AppError(0, '网络错误，请稍后重试'))
  await flow.open('g')
  await flow.join(free)
  expect(flow).toMatchObject({ isOpen: false, isPaying: false })
  expect(appServerApi.requestJoinGroup).not.toHaveBeenCalled()
  expect(entered).not.toHaveBeenCalled()
})

test('who has seen another price sees the new one before paying, and pays on the terms that were shown', async () => {
  const flow = useJoinGroup(joined)
  now({ price: 9.9, duration: 30 })
  await flow.join(free)
  expect([flow.isPaying, flow.group!.price]).toEqual([false, 9.9])
  await flow.join(flow.group!)
  expect(flow.isPaying).toBe(true)
  await flow.pay({ method: 'coin' })
  expect(appServerApi.joinPayGroup).toHaveBeenCalledWith({ gid: 'g', price: 9.9, duration: 30, payType: 5 })
  expect(joined).toHaveBeenCalledWith(flow.group, true)
})

test('a fee that is being confirmed is that of its group alone', async () => {
  const flow = useJoinGroup(joined)
  now({ price: 9.9 })
  await flow.open('g')
  await flow.join(flow.group!)
  let confirm = (_: object) => {}
  vi.mocked(appServerApi.joinPayGroup).mockReturnValueOnce(new Promise((done) => (confirm = done)))
  const paying = flow.pay({ method: 'coin' })
  expect(flow.isConfirming).toBe(true)

  now({ gid: 'other', price: 5 })
  await flow.open('other')
  await flow.join(flow.group!)
  expect(flow).toMatchObject({ isConfirming: false, isPaying: true })
  confirm({})
  await paying
  expect(joined).toHaveBeenCalledWith({ ...free, price: 9.9 }, true)
  expect(flow).toMatchObject({ isOpen: true, isPaying: true, group: { gid: 'other' } })
})

test('a fee that was raised while the methods were shown is refused, and the new one shown; of a group that has gone, none', async () => {
  const flow = useJoinGroup(joined)
  now({ price: 9.9, duration: 30 })
  await flow.open('g')
  await flow.join(flow.group!)
  now({ price: 19.9, duration: 30 })
  vi.mocked(appServerApi.joinPayGroup).mockRejectedValue(new AppError(409, '入群费用或有效期已更改'))
  await flow.pay({ method: 'coin' })
  expect(flow).toMatchObject({ isPaying: false, isOpen: true, group: { price: 19.9 } })

  await flow.join(flow.group!)
  const gone = new AppError(404, '该群不存在或已解散')
  vi.mocked(appServerApi.joinPayGroup).mockRejectedValue(gone)
  vi.mocked(appServerApi.getGroupDetail).mockRejectedValue(gone)
  await flow.pay({ method: 'coin' })
  expect(flow).toMatchObject({ isPaying: false, isOpen: false })
  expect(joined).not.toHaveBeenCalled()
})
