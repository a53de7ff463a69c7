import { expect, onTestFinished, test } from 'vitest'
import { recordIn } from '../../../src/base/recordIn'
import { lookUps, Message } from '../../../src/cvk'
import type { MessageRow } from '../../../src/native/im/protocol'
import { updateUser } from '../../accounts/users'
import { codes } from '../codes'
import { testServer } from '../testServer'

const group = 'g1'

/** 'own' owns the group, 'man' manages it, 'mem' and 'mate' are members, 'out' isn't one. */
function groupOf(extra = '') {
  const server = testServer('own', 'man', 'mem', 'mate', 'out')
  const as = server.im.act
  as('own').createGroup(group, 2, '徒步', '', extra, ['man', 'mem', 'mate'], '')
  as('own').setGroupManager!(group, true, ['man'])
  return { ...server, as }
}

const may: [operation: string, args: unknown[], who: string][] = [
  ['addMembers', [group, ['out'], ''], 'own man mem out'],
  ['kickoffMembers', [group, ['mate']], 'own man'],
  ['kickoffMembers', [group, ['man']], 'own'],
  ['kickoffMembers', [group, ['own']], ''],
  ['quitGroup', [group], 'man mem'],
  ['dismissGroup', [group], 'own'],
  ['transferGroup', [group, 'mate'], 'own'],
  ['setGroupManager', [group, true, ['mate']], 'own'],
  ['modifyGroupMemberExtra', [group, 'mem', '{}'], 'own man mem'],
  ['modifyGroupInfo', [group, 0, '登山'], 'own man'],
  ['modifyGroupInfo', [group, 1, '/files/a.png'], 'own man'],
  ['modifyGroupInfo', [group, 2, '{"limitChangeName":false}'], 'own man'],
  ['modifyGroupInfo', [group, 3, '1'], 'own man'],
  ['modifyGroupInfo', [group, 4, '2'], 'own man'],
]

test.each(may)('%s %j is for: %s', (operation, args, who) => {
  const allowed = ['own', 'man', 'mem', 'out'].filter((userId) => {
    const { as, state } = groupOf()
    const before = JSON.stringify(state('mate').groups)
    try {
      ;(as(userId) as any)[operation](...args)
      return true
    } catch {
      expect(JSON.stringify(state('mate').groups)).toBe(before)
      return false
    }
  })
  expect(allowed.join(' ')).toBe(who)
})

test('nobody is put into a group by somebody on the own blacklist', () => {
  const { as, state } = groupOf()
  as('out').setBlackList('own', true)
  expect(() => as('own').addMembers(group, ['out'], '')).toThrow(`${codes.refused}`)
  const other = as('own').createGroup('', 2, '', '', '', ['out', 'mem'], '')
  expect(state('mem').groups.find(({ target }) => target === other)?.name).toBe('own、mem')
  expect(
    state('own')
      .members.filter((row) => row.groupId === other)
      .map((row) => row.memberId),
  ).toEqual(['own', 'mem'])
  expect(state('out').groups).toEqual([])
  as('mem').addMembers(group, ['out'], '')
  expect(state('out').groups).toHaveLength(1)
})

test('who has closed the account keeps nobody else out of a group', () => {
  const { as, db, state } = groupOf()
  updateUser(db, 'mate', { deleted: 1 })
  const other = as('own').createGroup('', 2, '', '', '', ['mate', 'mem'], '')
  as('own').addMembers(other, ['mate', 'out'], '')
  expect(
    state('own')
      .members.filter((row) => row.groupId === other)
      .map((row) => row.memberId),
  ).toEqual(['own', 'mem', 'out'])
})

test('members name their group when it lets them, and leave the rest of its record alone', () => {
  const extra = { limitChangeName: false, groupAnnouncement: '周六见' }
  const { as, state } = groupOf(JSON.stringify(extra))
  const write = (change: object) =>
    as('mem').modifyGroupInfo!(group, 2, JSON.stringify({ ...extra, ...change }))
  as('mem').modifyGroupInfo!(group, 0, '登山')
  write({ groupCategory: '运动' })
  for (const change of [{ groupAnnouncement: '取消' }, { limitChangeName: true }, { other: 1 }])
    expect(() => write(change)).toThrow(`${codes.notAllowed}`)
  expect(() => as('mem').modifyGroupInfo!(group, 3, '1')).toThrow(`${codes.notAllowed}`)
  expect(state('mate').groups).toMatchObject([{ name: '登山', extra: expect.stringContaining('运动') }])
})

test('only managers give titles; what others write beside themselves is taken without', () => {
  const { as, state } = groupOf()
  const titleOf = (who: string) =>
    recordIn(state('own').members.find(({ memberId }) => memberId === who)?.extra).title
  const title = JSON.stringify({ title: '群主', groupRemark: '周末' })
  as('mem').modifyGroupMemberExtra!(group, 'mem', title)
  as('out').addMembers(group, ['out'], title)
  expect([titleOf('mem'), titleOf('out')]).toEqual([undefined, undefined])
  as('man').modifyGroupMemberExtra!(group, 'mem', '{"title":"领队"}')
  as('mem').modifyGroupMemberExtra!(group, 'mem', title)
  expect(titleOf('mem')).toBe('领队')
  expect(state('mem').members.find(({ memberId }) => memberId === 'mem')!.extra).toContain('周末')
})

test('who may join and invite follows the kind of joining', () => {
  const tries = { 0: 'out mem man', 1: 'mem man', 2: 'man' }
  for (const [joinType, who] of Object.entries(tries)) {
    const allowed = ['out', 'mem', 'man'].filter((userId) => {
      const { as } = groupOf()
      as('own').modifyGroupInfo!(group, 4, joinType)
      try {
        return as(userId).addMembers!(group, ['out'], '') === undefined
      } catch {
        return false
      }
    })
    expect(allowed.join(' ')).toBe(who)
  }
})

test('whoever leaves a group sees no more of it than its face', () => {
  const { as, state } = groupOf('{"groupAnnouncement":"周六见"}')
  as('mem').setFavGroup!(group, true)
  as('man').kickoffMembers!(group, ['mem'])
  const rows = state('mem')
  expect(rows.groups).toMatchObject([{ target: group, name: '徒步', memberCount: 3, extra: '' }])
  expect(rows.members).toEqual([])
  expect(rows.settings).toMatchObject([{ scope: '6', key: group, value: '0' }])
  expect(state('mate').members.map((row) => row.memberId)).toEqual(['own', 'man', 'mate'])

  as('own').dismissGroup(group)
  expect(state('mate')).toMatchObject({ members: [], groups: [{ deleted: 1 }] })
  expect(() => as('mate').addMembers!(group, ['mate'], '')).toThrow(`${codes.unknown}`)
})

/** As the app shows it. */
function read(row: MessageRow) {
  // Other files of this worker share them.
  const before = { ...lookUps }
  onTestFinished(() => void Object.assign(lookUps, before))
  Object.assign(lookUps, {
    myId: () => 'mate',
    userName: (id: string) => id,
    memberName: (_groupId: string, id: string) => id,
  })
  const message = Message.fromProtoMessage({ ...row, messageId: row.uid })!
  return message.messageContent.digest(message)
}

test('the members read what happened to their group', () => {
  const { as, state } = groupOf()
  as('mem').addMembers!(group, ['out'], '')
  as('man').kickoffMembers!(group, ['out'])
  as('mem').quitGroup(group)
  as('man').modifyGroupInfo!(group, 0, '登山')
  as('man').modifyGroupInfo!(group, 0, '登山')
  as('own').modifyGroupInfo!(group, 2, '{}')
  as('own').modifyGroupMemberExtra!(group, 'own', '{}')
  as('own').transferGroup(group, 'man')
  expect(state('mate').messages.map(read)).toEqual([
    'own创建了群组 徒步',
    'own把  man 设置为了管理员',
    'man把  out 移除了群组',
    'mem退出了群组',
    'man修改群名称为：登山',
    'own把群转让给了 man',
  ])
  // Nobody else tells a new phone of those who are gone.
  expect(state('mate').users.map(({ uid }) => uid)).toContain('out')
  expect(state('out').conversations).toMatchObject([{ conversation: { target: group }, gone: false }])
  expect(state('mem').conversations).toMatchObject([{ conversation: { target: group }, gone: true }])
  expect(state('mate').groups).toMatchObject([{ owner: 'man', memberCount: 3 }])
})

test('a group takes only people who exist, and ten managers at most', () => {
  const people = Array.from({ length: 12 }, (_, i) => `p${i}`)
  const { im } = testServer('own', ...people)
  const as = im.act('own')
  expect(() => as.createGroup('', 2, 'x', '', '', ['nobody'], '')).toThrow(`${codes.unknown}`)
  const id = as.createGroup('', 2, 'x', '', '', people, '')
  expect(() => as.setGroupManager!(id, true, people)).toThrow(`${codes.refused}`)
  as.setGroupManager!(id, true, people.slice(0, 10))
  expect(() => as.createGroup(id, 2, 'again', '', '', [], '')).toThrow(`${codes.refused}`)
})
