import { beforeEach, expect, test, vi } from 'vitest'
import { session } from '@/base/session'
import {
  changeFriendGroup,
  createFriendGroup,
  deleteFriendGroup,
  getFriendGroup,
  getFriendGroups,
  renameFriendGroup,
  USER_SETTING_KEY,
} from './friendGroupService'

/** The signed-in user's settings, written when the test lets them be. */
const im = vi.hoisted(() => ({
  settings: {} as Record<string, string>,
  writes: [] as (() => void)[],
  /** the number of the write that fails */
  failing: 0,
  count: 0,
}))
vi.mock('@/cvk', async () => ({
  ...(await vi.importActual('@/cvk/answerOf')),
  cvk: {
    getUserSetting: (_: string, key: string) => im.settings[key] ?? '',
    getUserSettings: () => Object.entries(im.settings).map(([key, value]) => ({ key, value })),
    setUserSetting(_: string, key: string, value: string, done: () => void, failed: (code: number) => void) {
      const fails = ++im.count === im.failing
      im.writes.push(() => {
        if (fails) return failed(1)
        im.settings[key] = value
        done()
      })
    },
    getMyFriendList: () => ['a', 'b', 'c'],
    getUserInfos: (ids: string[]) => ids.map((uid) => ({ uid })),
  },
}))

beforeEach(() => {
  im.settings = {
    [USER_SETTING_KEY]: JSON.stringify(['同学', '同事']),
    friend_group_a: '同学',
    friend_group_b: '同学',
    friend_group_stranger: '同学',
  }
  Object.assign(im, { writes: [], failing: 0, count: 0 })
  session.end('signed-out')
  session.begin({ userId: 'me', token: 't', imToken: 'i' })
})

/** Answers writes until nothing more comes. */
async function settle() {
  for (let quiet = 0; quiet < 3; quiet++) {
    await new Promise((done) => setTimeout(done))
    if (im.writes.length) quiet = 0
    for (const write of im.writes.splice(0)) write()
  }
}

const shown = () =>
  [...getFriendGroups()]
    .map(([name, friends]) => `${name}:${friends.map(({ uid }) => uid).join('')}`)
    .join(' ')

test('changes that overlap build on one another, and each answers once', async () => {
  const answer = vi.fn()
  const tell = (name: string) => [() => answer(name), () => answer(`no ${name}`)] as const
  createFriendGroup('山友', ...tell('create'))
  deleteFriendGroup('同学', ...tell('delete'))
  renameFriendGroup('同事', '老同事', ...tell('rename'))
  expect(createFriendGroup('老同事', ...tell('again'))).toBe(false)
  expect(createFriendGroup('同学', ...tell('anew'))).toBe(true)
  changeFriendGroup('c', '同学', ...tell('move'))
  await settle()
  expect(shown()).toBe('默认分组:ab 老同事: 山友: 同学:c')
  expect(answer.mock.calls.flat()).toEqual(['create', 'delete', 'rename', 'anew', 'move'])
})

test('a rename keeps the place and takes along who isn’t a friend yet', async () => {
  renameFriendGroup('同学', '老同学')
  await settle()
  expect(shown()).toBe('默认分组:c 老同学:ab 同事:')
  expect(getFriendGroup('stranger')).toBe('老同学')
})

test.each([
  [1, '默认分组:c 同学:ab 同事:'],
  [2, '默认分组:c 老同学:b 同学:a 同事:'],
  [3, '默认分组:c 老同学:a 同学:b 同事:'],
  [5, '默认分组:c 老同学:ab 同学: 同事:'],
])('a rename whose step %i fails loses nobody, and can be gone on with', async (step, left) => {
  im.failing = step
  const [success, failure] = [vi.fn(), vi.fn()]
  renameFriendGroup('同学', '老同学', success, failure)
  await settle()
  expect([shown(), success.mock.calls.length, failure.mock.calls.length]).toEqual([left, 0, 1])
  expect(renameFriendGroup('同学', '老同学', success, failure)).toBe(true)
  await settle()
  expect([shown(), success.mock.calls.length]).toEqual(['默认分组:c 老同学:ab 同事:', 1])
})

test.each([
  ['an unlisted group', { friend_group_a: '没有的' }, '默认分组:ac 同学:b 同事:'],
  ['no list', { [USER_SETTING_KEY]: '' }, '默认分组:abc'],
  ['an unreadable list', { [USER_SETTING_KEY]: '[' }, '默认分组:abc'],
  ['the default group in the list', { [USER_SETTING_KEY]: '["同学","默认分组"]' }, '默认分组:c 同学:ab'],
])('with %s everybody has a place', (_, settings: Record<string, string>, groups) => {
  Object.assign(im.settings, settings)
  expect(shown()).toBe(groups)
  for (const [name, friends] of getFriendGroups()) {
    expect(friends.map(({ uid }) => getFriendGroup(uid))).toEqual(friends.map(() => name))
  }
})

test('names that are taken, empty or kept are refused, and nothing is written', () => {
  const failure = vi.fn()
  const refused = [
    createFriendGroup(''),
    createFriendGroup('默认分组'),
    createFriendGroup('同学'),
    renameFriendGroup('默认分组', '新'),
    renameFriendGroup('没有的', '新'),
    renameFriendGroup('同学', '同事'),
    deleteFriendGroup('默认分组', undefined, failure),
    deleteFriendGroup('没有的', undefined, failure),
    changeFriendGroup('', '同学'),
  ]
  expect(refused).toEqual(refused.map(() => false))
  expect(failure.mock.calls.map(([error]) => error.message)).toEqual(['不能删除默认分组', '分组不存在'])
  expect(im.writes).toHaveLength(0)
})

test('what one user left half done is never written into the next one’s settings', async () => {
  renameFriendGroup('同学', '老同学')
  await new Promise((done) => setTimeout(done))
  session.begin({ userId: 'other', token: 't', imToken: 'i' })
  im.settings = { [USER_SETTING_KEY]: '["别人的"]' }
  im.writes.splice(0)[0]!()
  await new Promise((done) => setTimeout(done))
  expect(im.writes).toHaveLength(0)
})
