import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { activityFeatures } from '.'
import { updateUser } from '../accounts/users'
import { timeText } from '../base/timeText'
import { placeNames } from '../places/placeNames'
import { testApp } from '../testApp'
import { testPlan } from './testPlan'

const HOUR = 3600_000
const now = new Date('2027-03-06T10:00:00').getTime()
const at = (hours: number) => timeText(now + hours * HOUR)

beforeEach(() => void vi.useFakeTimers({ now, toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

const plan = testPlan(now)

/** gu has organised something that is approved. */
async function town(changes = {}) {
  const app = await testApp([placeNames, ...activityFeatures], 'gu', 'lin', 'su', 'he')
  const { ask } = app
  const create = async (changes = {}) =>
    (await ask('gu', '/activity/create', { ...plan, ...changes })).data?.id
  const id = await create(changes)
  vi.setSystemTime(now + 11_000)
  const join = async (who: string) => (await ask(who, '/activity/join', { activityId: id })).msg
  const read = async (who = 'gu') => (await ask(who, `/activity/detail?id=${id}`)).data
  const found = async (query = '') =>
    (await ask('he', `/activity/page?${query}`)).data.records.map((one: { title: string }) => one.title)
  return { ...app, id, create, join, read, found }
}

it('shows an activity to nobody else until it is approved, and follows the clock from then on', async () => {
  const { ask, create, found } = await town()
  const id = await create({ title: '新的' })
  const status = async () => (await ask('gu', `/activity/detail?id=${id}`)).data.status
  expect(await status()).toBe('pending')
  expect((await ask('lin', `/activity/detail?id=${id}`)).code).toBe(404)
  expect((await ask('gu', '/activity/my?type=3')).data.records).toHaveLength(1)
  expect(await found()).toEqual(['香八拉'])
  vi.setSystemTime(now + 22_000)
  expect(await status()).toBe('approved')
  expect(await found('sortType=3')).toEqual(['新的', '香八拉'])
  vi.setSystemTime(now + 49 * HOUR)
  expect(await status()).toBe('ongoing')
  vi.setSystemTime(now + 53 * HOUR)
  expect(await status()).toBe('ended')
  expect(await found()).toEqual([])
  expect((await ask('gu', '/activity/my?type=4')).data.total).toBe(2)
})

it('leaves what was cancelled before its review to its organiser', async () => {
  const { ask, create, get } = await town()
  const id = await create()
  for (const _ of [1, 2]) expect((await ask('gu', '/activity/cancel', { activityId: id })).code).toBe(200)
  vi.setSystemTime(now + HOUR)
  expect((await ask('gu', `/activity/detail?id=${id}`)).data.status).toBe('cancelled')
  expect((await ask('gu', '/activity/my?type=4')).data.total).toBe(1)
  expect((await ask('lin', `/activity/detail?id=${id}`)).code).toBe(404)
  expect((await get('', `/activity.html?activityId=${id}`)).body).not.toContain(plan.title)
})

it('gives the last place to one of two, and frees it for the other when the first is refused', async () => {
  const { ask, join, read, id } = await town({ maxParticipants: 2 })
  expect(await Promise.all([join('lin'), join('su')])).toEqual(['success', '人数已满'])
  expect(await join('lin')).toBe('success')
  expect((await read()).currentParticipants).toBe(2)
  await ask('gu', '/activity/participant/reject', { activityId: id, userId: 'lin' })
  expect(await join('su')).toBe('success')
  expect(await join('lin')).toBe('发起人没有通过你的报名')
  expect((await ask('lin', '/activity/my?type=2')).data.records).toMatchObject([{ joinStatus: 'rejected' }])
  expect((await read('lin')).participants).toHaveLength(2)
  await ask('gu', '/activity/participant/approve', { activityId: id, userId: 'su' })
  expect((await read('su')).joinStatus).toBe('approved')
  expect((await ask('gu', '/activity/participant/reject', { activityId: id, userId: 'su' })).code).toBe(400)
})

it.each([
  ['after the deadline', 47 * HOUR, '', '报名已截止'],
  ['once it is cancelled', HOUR, 'cancel', '报名已截止'],
  ['before it', HOUR, '', 'success'],
])('lets people sign up %s: %s', async (_, later, how, msg) => {
  const { ask, join, id } = await town()
  if (how) await ask('gu', `/activity/${how}`, { activityId: id })
  vi.setSystemTime(now + later)
  expect(await join('lin')).toBe(msg)
})

it('lets only the organiser change, cancel, end and decide', async () => {
  const { ask, join, id } = await town()
  await join('lin')
  const writes: [string, object][] = [
    ['update', { ...plan, id }],
    ['cancel', {}],
    ['end', {}],
    ['participant/approve', { userId: 'lin' }],
    ['participant/reject', { userId: 'lin' }],
  ]
  for (const who of ['lin', 'su']) {
    for (const [path, body] of writes) {
      expect((await ask(who, `/activity/${path}`, { activityId: id, ...body })).code).toBe(403)
    }
  }
})

it('changes an activity until it starts, but not to fewer places than are taken', async () => {
  const { ask, join, read, id } = await town()
  await join('lin')
  const update = (changes: object) => ask('gu', '/activity/update', { ...plan, id, ...changes })
  const { version } = await read('su')
  expect((await update({ maxParticipants: 1 })).msg).toBe('已有2人报名，活动人数不能更少')
  expect((await update({ startTime: at(-1) })).msg).toBe('活动开始时间已经过去')
  expect((await update({ registrationDeadline: at(-1) })).msg).toBe('报名截止时间已经过去')
  expect((await update({ meetingAddress: '八大处' })).code).toBe(200)
  expect(await read('lin')).toMatchObject({
    meetingAddress: '八大处',
    currentParticipants: 2,
    isJoined: true,
  })
  // Changed while they signed up for what they had read; who is in already stays so.
  const answers = ['su', 'lin'].map((who) => ask(who, '/activity/join', { activityId: id, version }))
  expect((await Promise.all(answers)).map(({ code }) => code)).toEqual([409, 200])
  vi.setSystemTime(now + 47 * HOUR)
  expect((await update({})).code).toBe(200)
  vi.setSystemTime(now + 49 * HOUR)
  expect((await update({})).code).toBe(400)
  expect((await ask('gu', '/activity/cancel', { activityId: id })).code).toBe(400)
  expect((await ask('gu', '/activity/end', { activityId: id })).code).toBe(200)
  expect((await read()).status).toBe('ended')
})

it.each([
  [{ title: ' ' }, '请填写活动名称'],
  [{ registrationDeadline: '' }, '请选择报名截止时间'],
  [{ startTime: null }, '请选择活动开始时间或勾选长期活动'],
  [{ endTime: at(40) }, '活动结束时间不能早于或等于开始时间'],
  [{ startTime: at(-1) }, '活动开始时间已经过去'],
  [{ registrationDeadline: at(-1) }, '报名截止时间已经过去'],
  [{ images: ['https://elsewhere.example/a.png'] }, '请先上传图片'],
  [{ pigeonFee: '-5' }, '请输入有效的鸽子费'],
  [{ meetingLatitude: 'x' }, '没有收到有效的位置'],
  [{ activityLongitude: null }, '没有收到有效的位置'],
])('refuses %o: %s', async (changes, msg) => {
  const { ask } = await town()
  expect((await ask('lin', '/activity/create', { ...plan, ...changes })).msg).toBe(msg)
  expect((await ask('lin', '/activity/my?type=1')).data.total).toBe(0)
})

it('goes by the instants of a phone whose clock tells another hour, and of old phones by their texts', async () => {
  const [startAt, deadlineAt] = [now + 3 * HOUR, now + HOUR]
  const afar = { startTime: at(-9), endTime: at(-5), registrationDeadline: at(-11) }
  const { join, read, ask, get, found, id } = await town({
    ...afar,
    startAt,
    endAt: startAt + HOUR,
    deadlineAt,
  })
  expect(await read()).toMatchObject({ status: 'approved', startAt, endAt: startAt + HOUR, deadlineAt })
  const { body } = await get('', `/activity.html?activityId=${id}`)
  expect(body).toContain(`开始时间：${timeText(startAt)}`)
  expect(await join('lin')).toBe('success')
  const day = startAt - 23 * HOUR
  expect(await found(`startTime=2027-03-05&startAt=${day}`)).toEqual(['香八拉'])
  expect((await ask('lin', '/activity/create', { ...plan, ...afar })).msg).toBe('活动开始时间已经过去')
  vi.setSystemTime(now + 2 * HOUR)
  expect(await join('su')).toBe('报名已截止')
})

it('lets one that goes on be changed for as long as it does', async () => {
  const { ask, create, read } = await town()
  const id = await create({ isLongTerm: true })
  vi.setSystemTime(now + 30_000)
  const change = async (id: number, changes = {}) =>
    (await ask('gu', '/activity/update', { ...plan, id, title: '每周三', ...changes })).code
  expect(await change(id, { isLongTerm: true })).toBe(200)
  vi.setSystemTime(now + 49 * HOUR)
  expect((await ask('gu', `/activity/detail?id=${id}`)).data.title).toBe('每周三')
  expect([await change((await read()).id), (await read()).title]).toEqual([400, '香八拉'])
})

it('says on the page behind a link whether it still takes place', async () => {
  const { ask, get, id } = await town()
  const shown = async () => (await get('', `/activity.html?activityId=${id}`)).body
  expect(await shown()).not.toContain('已取消')
  await ask('gu', '/activity/cancel', { activityId: id })
  expect(await shown()).toContain(`开始时间：${plan.startTime}（已取消）`)
})

it('leaves an activity of a closed account, cancelled, to those who would have come, unless it is over', async () => {
  const { ctx, ask, create, join } = await town({ images: [], pigeonFee: '20' })
  await create({ title: '没人来' })
  await join('lin')
  await join('su')
  for (const { forget } of activityFeatures) forget?.(ctx.db, 'gu')
  const mine = async (who: string) => (await ask(who, '/activity/my?type=2')).data.records
  expect(await mine('lin')).toMatchObject([
    {
      title: '香八拉',
      status: 'cancelled',
      meetingAddress: '苹果园地铁站',
      startTime: plan.startTime,
      content: '',
    },
  ])
  expect((await mine('lin'))[0]).toMatchObject({ pigeonFee: '0', currentParticipants: 2 })
  expect((await ask('gu', '/activity/my?type=1')).data.total).toBe(1)

  const past = await town()
  await past.join('lin')
  vi.setSystemTime(now + 60 * HOUR)
  for (const { forget } of activityFeatures) forget?.(past.ctx.db, 'gu')
  expect((await past.ask('lin', '/activity/my?type=2')).data.total).toBe(0)
})

it('finds by place, day, cost, age and words, in every order', async () => {
  const { ctx, create, found } = await town()
  updateUser(ctx.db, 'gu', { profile: { age: 40 } })
  const shanghai = { meetingLongitude: 121.49, meetingLatitude: 31.24 }
  await create({ title: '外滩夜跑', ...shanghai, startTime: at(24), costType: 1 })
  await create({ title: '读书会', isLongTerm: true, meetingLongitude: 116.4, meetingLatitude: 39.91 })
  vi.setSystemTime(now + 30_000)
  const here = 'location=116.18,39.93'
  expect(await found(`${here}&scope=1&sortType=2`)).toEqual(['香八拉', '读书会'])
  expect(await found(`${here}&scope=2&filterOptionId=1`)).toEqual(['香八拉'])
  expect(await found('startTime=2027-03-07')).toEqual(['外滩夜跑'])
  expect(await found('costType=1')).toEqual(['外滩夜跑'])
  expect(await found(`keyword=${encodeURIComponent('读书')}`)).toEqual(['读书会'])
  // Who hasn't said how old they are may be of any age.
  expect(await found('minAge=18&maxAge=25')).toEqual(['香八拉'])
  expect(await found('minAge=36&maxAge=45')).toHaveLength(3)
  expect(await found('sortType=4')).toEqual(['外滩夜跑', '香八拉', '读书会'])
})

it('keeps a question until its writer deletes it, and runs no markup on the page behind a link', async () => {
  const evil = '<script>alert(1)</script>'
  const { ask, get, id } = await town({ title: evil, content: evil })
  const { data } = await ask('lin', '/activity/message/send', { activityId: id, content: '带狗吗' })
  const remove = (who: string) =>
    ask(who, `/activity/message/delete?messageId=${data.id}`, undefined, 'DELETE')
  const read = async () => (await ask('su', `/activity/message/list?activityId=${id}`)).data.total
  expect((await remove('gu')).code).toBe(403)
  expect(await read()).toBe(1)
  await remove('lin')
  expect(await read()).toBe(0)
  expect((await get('', `/activity.html?activityId=${id}`)).body).not.toContain('<script')
})

it('shows an activity that is older than some of its fields', async () => {
  const { ctx, read } = await town()
  ctx.db.exec(`UPDATE activity SET plan = json_remove(plan, '$.images', '$.video')`)
  expect(await read('lin')).toMatchObject({ title: plan.title, images: [], video: '' })
})
