import { beforeEach, expect, test, vi } from 'vitest'
import { cvk } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { groupExtraOf, memberExtraOf, writeGroupExtra, writeMemberExtra } from './groupExtra'

/** What the IM server holds; each write is on its way until the test lets it arrive. */
let group: string
let mine: string
let arriving: (() => void)[]

beforeEach(() => {
  group = '{"groupAnnouncement":"周六见","other":1}'
  mine = '{"title":"领队"}'
  arriving = []
  installImDouble({
    getUserId: () => 'me',
    getGroupInfo: (target) => (target === 'g' ? { target, extra: group } : undefined),
    getGroupMember: (groupId) => (groupId === 'g' ? { memberId: 'me', extra: mine } : undefined),
    modifyGroupInfo: (_id, _type, value, _lines, _notice, success, failure) =>
      void arriving.push(() => {
        if (value.includes('拒绝')) return failure(5)
        group = value
        success()
      }),
    modifyGroupMemberExtra: (_id, _member, value, _lines, _notice, success) =>
      void arriving.push(() => {
        mine = value
        success()
      }),
  })
  if (!cvk.isInitialized) cvk.init()
})

const arrive = async () => {
  await vi.waitFor(() => expect(arriving).toHaveLength(1))
  arriving.pop()!()
}

test('each write takes the record as the one before has left it, also after a refusal', async () => {
  const writes = [
    writeGroupExtra('g', 'groupCategory', '读书'),
    writeGroupExtra('g', 'groupAnnouncement', '拒绝'),
    writeGroupExtra('g', 'groupDescription', '一月一本'),
  ]
  const ends = Promise.allSettled(writes)
  // Another manager's phone is faster.
  group = '{"groupAnnouncement":"周日见","other":1}'
  for (const _ of writes) await arrive()
  expect((await ends).map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled'])
  expect(JSON.parse(group)).toEqual({
    groupAnnouncement: '周日见',
    other: 1,
    groupCategory: '读书',
    groupDescription: '一月一本',
  })
})

test('what a member keeps leaves the title alone', async () => {
  const writing = writeMemberExtra('g', { groupRemark: '话多' })
  await arrive()
  await writing
  expect(JSON.parse(mine)).toEqual({ title: '领队', groupRemark: '话多' })
})

test('an unknown group is a failed save', async () => {
  await expect(writeGroupExtra('x', 'groupCategory', '')).rejects.toThrow('该群不存在')
  await expect(writeMemberExtra('x', {})).rejects.toThrow('该群不存在')
})

test.each(['', 'null', '3', '"x"', '[1]', '{'])('%j says nothing', (extra) => {
  expect(groupExtraOf({ extra })).toEqual({})
  expect(memberExtraOf({ extra })).toEqual({})
})
