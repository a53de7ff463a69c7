import { join } from 'node:path'
import Database from 'libsql'
import type { Page } from 'playwright-core'
import { createUser } from '../../server/accounts/users'
import { transaction } from '../../server/base/database'
import { signIn as signInElsewhere } from '../../server/testClient'
import { nodePhone } from '../nodePhone'
import { settled, startApp } from './chat'
import { median } from './figures'
import { BUSY } from './people'
import { Phone, signIn } from './phone'

const TIMES = 5
const MEMBERS = 2000
const NAME = '两千人的群'

/** From the tap in the chat of a large group until its members are painted on the page about it. */
export async function groupPage(url: string, dataDir: string, slowdown: number) {
  await createGroup(url, dataDir)
  const stored = await signIn(url, BUSY.number)
  const times: number[] = []
  for (let i = 0; i < TIMES; i++) {
    const phone = await Phone.open(url, slowdown, stored)
    await startApp(phone.page)
    await settled(phone.page)
    await phone.page.getByText(NAME, { exact: true }).click()
    await phone.page.getByLabel('聊天信息').waitFor()
    await phone.page.waitForTimeout(500)
    times.push(await openPage(phone.page))
    await phone.close()
  }
  return { groupPage2000ms: median(times) }
}

/** The members never sign in: the database alone makes them. */
async function createGroup(url: string, dataDir: string) {
  const db = new Database(join(dataDir, 'many', 'tessaly.db'))
  const ids = transaction(db, () => Array.from({ length: MEMBERS - 1 }, () => createUser(db).id))
  db.close()
  const { userId, imToken } = await signInElsewhere(url, BUSY.number, 1)
  const phone = nodePhone({ platform: 1 })
  phone.connect(new URL(url).host, userId, imToken)
  while (phone.getConnectionStatus() !== 1) await new Promise((done) => setTimeout(done, 50))
  await phone.createGroup('', 2, NAME, '', '', ids, '', [0], '')
  phone.disconnect(true, true)
}

const openPage = (page: Page) =>
  page.evaluate(async () => {
    const began = performance.now()
    document.querySelector<HTMLElement>('[aria-label=聊天信息]')!.click()
    while (!document.querySelector('.members button bdi')) await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
    return performance.now() - began
  })
