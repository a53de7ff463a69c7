/*
 * Checks the company directory through its HTTP paths: who gets in, how far they can read, and
 * when that access ends. An app with two company trees and one employee in each of three
 * organizations is set up before each test. The tests trade an auth code for a token of the
 * directory's own and ask with that.
 */
import { beforeEach, expect, test } from 'vitest'
import { run } from './base/sql'
import { organizations } from './organizations'
import { testApp } from './testApp'

let town: Awaited<ReturnType<typeof testApp>>
beforeEach(async () => {
  town = await testApp([organizations], 'lin', 'chen', 'out')
  const { db } = town.ctx
  // Company a has the branches a1 and a2, with a11 below a1; b stands alone. So lin and chen share
  // a company but no branch, and out shares nothing with them.
  const tree = [
    ['a', ''],
    ['a1', 'a'],
    ['a11', 'a1'],
    ['a2', 'a'],
    ['b', ''],
  ]
  for (const [id, parentId] of tree)
    run(db, `INSERT INTO organization VALUES (?1, ?2, ?1, '')`, id!, parentId!)
  for (const [id, who] of ['a11 lin', 'a2 chen', 'b out'].map((pair) => pair.split(' ')))
    run(db, 'INSERT INTO employee VALUES (?, ?)', id!, who!)
})

/**
 * The token comes from the authtoken header and is the directory's own. The code has to be asked
 * for 'admin', the application that the login redeems it for.
 */
const signIn = async (who: string) => {
  const authCode = town.ctx.im.act(who).getAuthCode('admin', 2, '')
  const answer = await town.post('/api/user_login', { authCode })
  return String(answer.headers.authtoken)
}

test('the people of a company read all of it, but only names and portraits, and nobody else does', async () => {
  const lin = await signIn('lin')
  expect((await town.ask(lin, '/api/organization/root', {})).result.map((one: any) => one.id)).toEqual(['a'])
  expect((await town.ask(lin, '/api/organization/query_ex', { id: 'a2' })).result).toMatchObject({
    id: 'a2',
    parentId: 'a',
    employees: [{ employeeId: 'chen', name: 'chen', portrait: '' }],
  })
  const { employees } = (await town.ask(lin, '/api/organization/query_ex', { id: 'a2' })).result
  // toMatchObject lets extra fields pass, so the exact keys are compared to catch a private column
  // that slips into the answer.
  expect(Object.keys(employees[0]).sort()).toEqual(['employeeId', 'name', 'portrait'])

  const out = await signIn('out')
  expect(await town.ask(out, '/api/organization/query_ex', { id: 'a2' })).toMatchObject({ code: 404 })
  // Only b is left for out: a list drops what its reader may not see and doesn't fail.
  expect(
    (await town.ask(out, '/api/organization/query_list', { ids: ['a', 'a11', 'b'] })).result,
  ).toHaveLength(1)
  // Neither the app's own token nor none opens it, and a code works once.
  for (const who of ['lin', ''])
    expect(await town.ask(who, '/api/organization/root', {})).toMatchObject({ code: 401 })
  const authCode = town.ctx.im.act('lin').getAuthCode('admin', 2, '')
  const codes = [
    await town.post('/api/user_login', { authCode }),
    await town.post('/api/user_login', { authCode }),
  ]
  expect(codes.map((answer) => answer.json().code)).toEqual([0, 401])
})

test('what a sign-in opened ends with it', async () => {
  const [lin, chen] = [await signIn('lin'), await signIn('chen')]
  // This code is still unused when lin signs out, so it shows that waiting codes end along with
  // open tokens.
  const authCode = town.ctx.im.act('lin').getAuthCode('admin', 2, '')
  town.signedOff('lin')
  const codeOf = async (who: string) => (await town.ask(who, '/api/organization/root', {})).code
  expect([await codeOf(lin), await codeOf(chen)]).toEqual([401, 0])
  expect((await town.post('/api/user_login', { authCode })).json().code).toBe(401)
})
