import { createHmac } from 'node:crypto'
import { expect, test } from 'vitest'
import { getUser } from '../accounts/users'
import { redeemAuthCode } from './applications'
import { codes } from './codes'
import { Malformed } from '../base/checks'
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
  expect(() => change(0, ' ')).toThrow(`${codes.malformed}`)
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
