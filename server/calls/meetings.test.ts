import { expect, test } from 'vitest'
import { testApp } from '../testApp'
import { calls } from '.'

const now = Math.ceil(Date.now() / 1000)
const meeting = {
  conferenceTitle: '周会',
  pin: '4321',
  startTime: now,
  endTime: now + 3600,
  audience: false,
  advance: false,
  allowSwitchMode: true,
  noJoinBeforeStart: false,
}

const { ask } = await testApp([calls], 'an', 'bo', 'cy', 'di')
const create = async (info: object) => (await ask('an', '/conference/create', info)).data as string
const look = (who: string, conferenceId: string, password?: string) =>
  ask(who, '/conference/info', { conferenceId, password })
const keptBy = async (who: string) => (await ask(who, '/conference/fav_conferences', {})).data

test('a new meeting has a number and belongs to whoever made it, among their favourites', async () => {
  const id = await create({ ...meeting, owner: 'bo', conferenceId: '1' })
  expect(id).toMatch(/^\d{9}$/)
  expect((await look('bo', id)).data).toMatchObject({ conferenceId: id, owner: 'an', audience: false })
  expect(await keptBy('an')).toMatchObject([{ conferenceId: id }])
  expect(await keptBy('bo')).toEqual([])
  const wrong = [
    { endTime: now - 1 },
    { conferenceTitle: ' ' },
    { startTime: now + 9000 },
    { password: '12345' },
  ]
  for (const fields of wrong) {
    expect(await ask('an', '/conference/create', { ...meeting, ...fields })).toMatchObject({ code: 400 })
  }
})

test('the same request makes one meeting', async () => {
  const twice = { ...meeting, requestId: 'first' }
  expect(await create(twice)).toBe(await create(twice))
})

test('a password opens a meeting once for good, and only its owner ever reads it', async () => {
  const id = await create({ ...meeting, password: '1984' })
  expect(await look('bo', id)).toMatchObject({ code: 403 })
  expect(await ask('bo', `/conference/fav/${id}`, {})).toMatchObject({ code: 403 })
  expect(await look('bo', id, '1985')).toMatchObject({ code: 403, msg: '会议密码错误' })
  const { data } = await look('bo', id, '1984')
  expect(data).toMatchObject({ pin: '4321' })
  expect(data).not.toHaveProperty('password')
  expect((await look('an', id)).data.password).toBe('1984')
  expect((await look('bo', id)).code).toBe(200)
  await ask('bo', `/conference/fav/${id}`, {})
  expect(await keptBy('bo')).toMatchObject([{ conferenceId: id }])

  for (let i = 0; i < 10; i++) expect(await look('cy', id, `${i}`)).toMatchObject({ code: 403 })
  expect(await look('cy', id, '1984')).toMatchObject({ code: 429 })
})

test('a password opens a meeting however the keyboards write it', async () => {
  const id = await create({ ...meeting, password: '１9８ ' })
  expect((await look('bo', id, '198')).code).toBe(200)
})

test('a meeting taken out of the favourites stays open to who knew its password', async () => {
  const id = await create({ ...meeting, password: '1984' })
  const isKept = async () => (await ask('bo', `/conference/is_fav/${id}`, {})).data
  await look('bo', id, '1984')
  expect(await isKept()).toBe(false)
  await ask('bo', `/conference/fav/${id}`, {})
  expect(await isKept()).toBe(true)
  await ask('bo', `/conference/unfav/${id}`, {})
  expect(await isKept()).toBe(false)
  expect((await look('bo', id)).code).toBe(200)
})

test('nobody goes through the numbers, also not between looks at a meeting that they know', async () => {
  const id = await create(meeting)
  const answers = []
  for (let number = 100_000_000; number < 100_000_030; number++) {
    answers.push((await look('di', `${number}`)).code)
    await look('di', id)
  }
  expect([answers[0], answers.at(-1)]).toEqual([404, 429])
})

test('only its owner changes or ends a meeting', async () => {
  const id = await create(meeting)
  expect(await ask('bo', `/conference/focus/${id}`, { userId: 'bo' })).toMatchObject({ code: 403 })
  expect(await ask('bo', `/conference/destroy/${id}`, {})).toMatchObject({ code: 403 })
  await ask('an', `/conference/focus/${id}`, { userId: 'bo' })
  expect((await look('bo', id)).data.focus).toBe('bo')
  await ask('an', `/conference/destroy/${id}`, {})
  expect(await look('an', id)).toMatchObject({ code: 404 })
})
