import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { accountTables, createAccounts } from '../../server/accounts'
import { createUser } from '../../server/accounts/users'
import { startServer } from '../../server/app'
import { openDatabase, transaction } from '../../server/base/database'
import { updateTables } from '../../server/base/tables'
import { createImServer, imTables } from '../../server/im'
import { befriend } from '../../server/im/operations/friends'
import { startApp } from './chat'
import { median } from './figures'
import { Phone, signIn } from './phone'

const OLD_HAND = '13700000001'
const CHATS = 3000
const TIMES = 3

/** The longest time without a frame after a start with as many chats as gather in five years. */
export async function manyChats(slowdown: number) {
  const dataDir = mkdtempSync(join(tmpdir(), 'bench-chats-'))
  fill(join(dataDir, 'empty'))
  const server = await startServer({ port: 0, dataDir, scene: 'empty' })
  try {
    const stored = await signIn(server.url, OLD_HAND)
    const gaps: number[] = []
    for (let i = 0; i < TIMES; i++) {
      const phone = await Phone.open(server.url, slowdown, stored)
      await startApp(phone.page)
      gaps.push(await longestGap(phone.page))
      await phone.close()
    }
    return { start3000GapMs: median(gaps) }
  } finally {
    await server.close()
    rmSync(dataDir, { recursive: true })
  }
}

/** Every seventh chat is a group of up to fifty. */
function fill(folder: string) {
  const { db, close } = openDatabase(folder)
  updateTables(db, [...accountTables, ...imTables])
  const im = createImServer(db, createAccounts(db))
  transaction(db, () => {
    createUser(db, { id: 'me', displayName: '老朋友', phone: OLD_HAND })
    const id = (i: number) => `friend${i % CHATS}`
    for (let i = 0; i < CHATS; i++) {
      createUser(db, { id: id(i), displayName: `朋友${i}` })
      befriend(db, 'me', id(i))
    }
    for (let i = 0; i < CHATS; i++) {
      const isGroup = i % 7 === 1
      const target = isGroup ? `group${i}` : 'me'
      const members = Array.from({ length: 3 + (i % 47) }, (_, n) => id(i + n + 1))
      if (isGroup) im.act(id(i)).createGroup(target, 2, `第 ${i} 项目组`, '', '', ['me', ...members], '')
      im.send(
        id(i),
        { type: Number(isGroup), target, line: 0 },
        { type: 1, searchableContent: `明天见 ${i}` },
      )
    }
    db.pragma('user_version = 1')
  })
  im.close()
  close()
}

/** While the lists are read, and a while longer. */
const longestGap = (page: Page) =>
  page.evaluate(async () => {
    const began = performance.now()
    let last = began
    let longest = 0
    while (last - began < 3000) {
      await new Promise(requestAnimationFrame)
      const now = performance.now()
      longest = Math.max(longest, now - last)
      last = now
    }
    return longest
  })
