import { expect, test, vi } from 'vitest'
import type { MomentNotice } from '@/api'
import { account } from '@/api/account'
import { session } from '@/base/session'
import { inShort, momentNotices } from './momentNotices'

const notice = (id: number, from = 'bo', type: MomentNotice['type'] = 'comment') =>
  ({ id, momentId: 1, type, fromUserId: from, createTime: new Date(id * 1000).toISOString() }) as MomentNotice
const ids = (notices: MomentNotice[]) => notices.map(({ id }) => id)

test('one notice for each person, post and way, the newest first', () => {
  expect(ids(inShort([notice(1), notice(2, 'cai'), notice(3), notice(4, 'bo', 'like')]))).toEqual([4, 3, 2])
})

test('what was read while the answer was on its way doesn’t come back; what came meanwhile does', async () => {
  const answers: ((notices: MomentNotice[] | 'unchanged') => void)[] = []
  const asked = vi
    .spyOn(account, 'getMomentNotice')
    .mockImplementation(
      () => new Promise((done) => answers.push((data) => done({ code: 200, msg: '', data }))),
    )
  const settled = () => new Promise((done) => setTimeout(done))
  session.begin({ userId: 'an', token: 't', imToken: 'i' })
  void momentNotices.check()
  answers[0]!([notice(5)])
  await settled()
  expect(ids(momentNotices.list)).toEqual([5])

  void momentNotices.check()
  expect(ids(momentNotices.read())).toEqual([5])
  expect(momentNotices.list).toEqual([])
  answers[1]!([notice(5), notice(6, 'cai')])
  await settled()
  expect(ids(momentNotices.list)).toEqual([6])
  expect(asked.mock.lastCall).toEqual([5, { count: 1, newest: 5 }])

  void momentNotices.check()
  answers[3]!('unchanged')
  await settled()
  expect(ids(momentNotices.list)).toEqual([6])

  // The user has read it on another phone.
  void momentNotices.check()
  answers[4]!([])
  await settled()
  expect(momentNotices.list).toEqual([])

  session.end('signed-out')
  expect(momentNotices.list).toEqual([])
  expect(answers).toHaveLength(5)
})
