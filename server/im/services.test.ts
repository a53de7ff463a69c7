import { createHmac } from 'node:crypto'
import { expect, test } from 'vitest'
import { getUser } from '../accounts/users'
import { Malformed } from '../base/checks'
import { codes } from './codes'
import { redeemAuthCode } from './operations/applications'
import { testServer } from './testServer'

test('an application learns once, and alone, who its code stands for', () => {
  const { db, im } = testServer('an')
  db.exec(`INSERT INTO application VALUES ('shop', 1, 'shop.example', 'secret')`)
  const ask = im.act('an').getAuthCode
  expect(() => ask('shop', 1, 'other.example')).toThrow(`${codes.notAllowed}`)
  expect(() => ask('nobody', 1, '')).toThrow(`${codes.unknown}`)
  const code = ask('shop', 1, 'shop.example')
  expect(redeemAuthCode(db, 'admin', code)).toBeUndefined()
  expect(redeemAuthCode(db, 'shop', code)).toBe('an')
  expect(redeemAuthCode(db, 'shop', code)).toBeUndefined()
})

test('only the signature of an application itself is accepted, and not for long', () => {
  const { db, im } = testServer('an')
  db.exec(`INSERT INTO application VALUES ('shop', 1, '', 'secret')`)
  const config = (time: number, secret: string, appId = 'shop', type = 1) => {
    const signature = createHmac('sha256', secret).update(`${appId}|${time}|n`).digest('hex')
    return im.act('an').configApplication(appId, type, String(time), 'n', signature)
  }
  config(Date.now(), 'secret')
  expect(() => config(Date.now(), 'guess')).toThrow(`${codes.notAllowed}`)
  expect(() => config(Date.now() - 3_600_000, 'secret')).toThrow(`${codes.notAllowed}`)
  expect(() => config(Date.now(), '', 'admin', 2)).toThrow(`${codes.notAllowed}`)
})

test('a user changes the own record, but no phone number without its code', () => {
  const { db, im } = testServer('an')
  const change = im.act('an').modifyMyInfo
  change(0, '小安')
  change(2, '2')
  expect(getUser(db, 'an')).toMatchObject({ displayName: '小安', gender: 2 })
  expect(() => change(0, ' ')).toThrow(Malformed)
  expect(() => change(2, 'Infinity')).toThrow(Malformed)
  expect(() => change(3, '13900000000')).toThrow(`${codes.notAllowed}`)
})

test('arguments that no phone sends are refused before they reach the database', () => {
  const { im } = testServer('an', 'bo')
  const as: Record<string, any> = im.act('an')
  for (const odd of [{}, [], true]) {
    expect(() => as.setUserSetting(odd, 'k', 'v')).toThrow(Malformed)
    expect(() => as.sendFriendRequest('bo', odd, '')).toThrow(Malformed)
  }
  expect(() => as.createGroup('', 'x', '', '', '', [], '')).toThrow(Malformed)
  expect(() => as.createGroup('', 2, '', '', '', 'bo', '')).toThrow(Malformed)
})

const unseen = [
  '',
  ' ',
  '\u3000\u00a0',
  '\u200b\u2060',
  '\u202e',
  '\u3164',
  '\u115f',
  '\ufe0f',
  '\u2800',
  '\ud800',
]

test('nobody is called something that cannot be seen, or what the app itself is called', () => {
  const { im } = testServer('an', 'bo')
  const as = im.act('an')
  as.createGroup('g', 2, '徒步', '', '', ['bo'], '')
  for (const name of unseen) {
    expect(() => as.modifyMyInfo(0, name)).toThrow('名称不能为空')
    expect(() => as.modifyGroupInfo('g', 0, name)).toThrow('名称不能为空')
    // Without any name a group is named after its people.
    if (name) expect(() => as.createGroup('', 2, name, '', '', [], '')).toThrow('名称不能为空')
  }
  for (const name of ['文件传输助手', '文件\u200b传输 助手', '已注销用户']) {
    expect(() => as.modifyMyInfo(0, name)).toThrow('这个名称不能使用')
    expect(() => as.modifyGroupInfo('g', 0, name)).toThrow('这个名称不能使用')
  }
  for (const name of ['安', '👨‍👩‍👧', '❤️', '.', 'é', '\u202eabc']) as.modifyMyInfo(0, name)
})

test('no field takes more than it is for, and no picture comes from another server', () => {
  const { db, im, state } = testServer('an', 'bo')
  const as = im.act('an')
  as.createGroup('g', 2, '徒步', '', '', ['bo'], '')
  const known = () => JSON.stringify(['an', 'bo'].map((id) => ({ ...state(id), now: 0 })))
  const long = '长'.repeat(3_000_000)
  const before = known()
  for (const write of [
    ...[0, 1, 4, 5, 6, 7, 8].map((field) => () => as.modifyMyInfo(field, long)),
    ...[0, 1, 2].map((field) => () => as.modifyGroupInfo('g', field, long)),
    () => as.createGroup(long, 2, '徒步', '', '', [], ''),
    () => as.createGroup('', 2, long, '', '', [], ''),
    () => as.createGroup('', 2, '徒步', long, '', [], ''),
    () => as.createGroup('', 2, '徒步', '', long, [], ''),
    () => as.createGroup('', 2, '徒步', '', '', [], long),
    () => as.addMembers('g', ['bo'], long),
    () => as.modifyGroupMemberExtra('g', 'an', long),
    () => as.sendFriendRequest('bo', long, ''),
    () => as.sendFriendRequest('bo', '', long),
    () => as.setFriendAlias('bo', long),
    () => as.setUserSetting('1000', '', long),
    () => as.setUserSetting('1000', long, ''),
    () => as.setConversationDraft({ type: 0, target: long, line: 0 }, ''),
    () => as.modifyMyInfo(1, 'https://example.com/seen.png'),
    () => as.modifyMyInfo(1, '/auth/sms/send?phone=13800000001'),
    () => as.modifyGroupInfo('g', 1, '//example.com/seen.png'),
  ]) {
    expect(write).toThrow(Malformed)
  }
  expect(known()).toBe(before)
  as.modifyMyInfo(1, 'http://127.0.0.1:4100/files/me.png')
  expect(getUser(db, 'an')).toMatchObject({ portrait: '/files/me.png' })
})
