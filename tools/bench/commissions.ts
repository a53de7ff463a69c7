import { rmSync } from 'node:fs'
import { transaction } from '../../server/base/database'
import { all, run } from '../../server/base/sql'
import { commissions } from '../../server/commissions'
import { monthOf } from '../../server/commissions/earnings'
import { testApp } from '../../server/testApp'
import { wallet } from '../../server/wallet'
import { median } from './figures'

const USERS = 10_000
const ENTRIES = 200_000
const TIMES = 21
const DAY = 24 * 3600_000

/** How long the server takes to say how somebody with many invitees stands, and who leads this month. */
export async function commissionFigures() {
  const town = await testApp([...wallet, ...commissions], 'u0')
  const { db } = town.ctx
  const now = Date.now()
  transaction(db, () => {
    for (let i = 1; i < USERS; i++) {
      run(db, 'INSERT INTO user (id, veyraId, displayName, updateDt) VALUES (?1, ?1, ?1, 0)', `u${i}`)
      // One has invited a tenth of them, the others a few each.
      const inviter = i % 10 ? `u${Math.floor(i / 10)}` : 'u0'
      run(db, 'INSERT INTO invitation VALUES (?, ?, ?, ?)', `u${i}`, inviter, now - (i % 3) * 3600, now)
    }
    const inviters = new Map(
      all<{ inviteeId: string; inviterId: string }>(db, 'SELECT * FROM invitation').map((one) => [
        one.inviteeId,
        one.inviterId,
      ]),
    )
    const sql = `INSERT INTO commission (userId, type, amount, fromId, viaId, month, time) VALUES (?, 2, 50, ?, ?, ?, ?)`
    for (let i = 0; i < ENTRIES; i++) {
      const from = `u${1 + (i % (USERS - 1))}`
      const time = now - (i % 60) * DAY
      run(db, sql, inviters.get(from)!, from, from, monthOf(time), time)
    }
  })
  const timed = async (path: string) => {
    const times: number[] = []
    for (let i = 0; i < TIMES; i++) {
      const began = performance.now()
      await town.ask('u0', path)
      times.push(performance.now() - began)
    }
    return Number(median(times).toFixed(1))
  }
  const figures = {
    leaderboardMs: await timed('/leaderboard/promotion?limit=10'),
    ownRankMs: await timed('/leaderboard/my/rank'),
    inviteOverviewMs: await timed('/invite/overview/info'),
  }
  town.ctx.im.close()
  rmSync(town.ctx.dataDir, { recursive: true })
  return figures
}
