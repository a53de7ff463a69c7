/*
 * Checks that payments survive a server that dies in the middle of them. It runs the real server
 * as a child process on a temporary folder, kills it while 40 orders are being paid, starts it
 * again on the same folder and compares the orders with the balance.
 */
import { type ChildProcess, fork } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, expect, test } from 'vitest'
import { ask, signIn } from '../testClient'

const folder = mkdtempSync(join(tmpdir(), 'killed-'))
let server: ChildProcess | undefined

/**
 * Resolves with the first message of the child, which is the address it serves.
 */
async function start(): Promise<string> {
  const file = fileURLToPath(new URL('../../tools/soak/server.ts', import.meta.url))
  server = fork(file, [folder], { execArgv: ['--import', 'tsx'] })
  return new Promise((done) => server!.once('message', (url) => done(String(url))))
}

afterAll(() => {
  server?.kill('SIGKILL')
  rmSync(folder, { recursive: true, force: true })
})

test('a killed server leaves each payment done or not done, and a second report completes it', async () => {
  let url = await start()
  const { accessToken } = await signIn(url, '13800000001')
  const send = (path: string, body?: object) => ask(url + path, body, accessToken)
  const orders = await Promise.all(
    Array.from({ length: 40 }, async () => {
      const { data } = await send('/wallet/charge', { amount: '1.01', payType: '2' })
      return data.prepayId as string
    }),
  )
  const pay = (order: string) => send('/phone/cashier', { order }).then(({ code }) => code === 200)
  const balance = async () => (await send('/wallet')).data?.balance ?? 0

  const reports = orders.map(async (order) => {
    const isPaid = await pay(order).catch(() => false)
    // The first confirmation ends the server while other reports may still be under way.
    if (isPaid) server!.kill('SIGKILL')
    return isPaid
  })
  // All of them, where this process hears late of the first.
  const confirmed = (await Promise.all(reports)).filter(Boolean).length

  url = await start()
  const open = await Promise.all(
    orders.map(async (order) => (await send(`/phone/cashier?order=${order}`)).code === 200),
  )
  // The cashier refuses to show a paid order, so whatever isn't shown is paid.
  const paid = open.filter((isOpen) => !isOpen).length
  // More can be paid than confirmed, where the server died between storing and answering.
  expect(paid).toBeGreaterThanOrEqual(confirmed)
  expect(await balance()).toBeCloseTo(paid * 1.01)
  await Promise.all(orders.map(pay))
  expect(await balance()).toBe(40.4)
})
