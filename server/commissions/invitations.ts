/*
 * Keeps who invited whom and serves what brings new people in: a code, a link, its QR picture and
 * the page it opens. codeOf makes the code, and the two open routes find its owner through
 * inviterBy. invite then writes the single row that inviterOf reads whenever a gift earns
 * commission. Beside that, a hook notes roughly when each invitee last used the app.
 */
import { randomInt } from 'node:crypto'
import { encode } from 'uqr'
import type { Database } from 'libsql'
import { isolated } from '../../src/base/isolated'
import { getUser } from '../accounts/users'
import { ok } from '../base/answers'
import { text, upTo, whole } from '../base/checks'
import { input } from '../base/input'
import { escaped, page } from '../base/page'
import { open } from '../base/signedIn'
import { first, run } from '../base/sql'
import type { Feature } from '../context'

const DAY = 24 * 3600_000

/** Who invited whom, and the links that do it. */
export const invitations: Feature = {
  name: 'invitations',
  tables: [
    `CREATE TABLE inviteCode (userId TEXT PRIMARY KEY, code TEXT NOT NULL UNIQUE) WITHOUT ROWID;
    CREATE TABLE invitation (
      inviteeId TEXT PRIMARY KEY,
      inviterId TEXT NOT NULL,
      time INTEGER NOT NULL,
      -- when the invitee last used the app, to the day
      seenAt INTEGER NOT NULL
    ) WITHOUT ROWID;
    CREATE INDEX invitationOfInviter ON invitation (inviterId, time);
    CREATE INDEX invitationByTime ON invitation (time, inviterId);
    CREATE TABLE inviteShare (
      userId TEXT NOT NULL, type INTEGER NOT NULL, content TEXT NOT NULL, time INTEGER NOT NULL
    );`,
  ],

  serve(app, { db }) {
    // An open route can be asked by somebody who isn't signed in, and then there is nobody to
    // mark.
    app.addHook('preHandler', async ({ me }) => {
      if (me) wasSeen(db, me)
    })

    app.get('/invite/overview/share', ({ me, host }) => {
      const code = codeOf(db, me)
      // The links carry the host this request came to, so they lead back to the server under the
      // address the app itself uses.
      return ok({
        inviteCode: code,
        inviteLink: `http://${host}/register?ref=${code}`,
        qrCodeUrl: `http://${host}/invite/code.svg?ref=${code}`,
        shareTitle: `${isolated(getUser(db, me)!.displayName)}邀请你加入 Tessaly`,
        shareContent: '快来加入我们，享受邀请分佣福利！',
        shareDesc: '好友送礼物时，你得礼物价格的50%',
      })
    })

    app.post('/invite/overview/share/record', (request) => {
      const { shareType, shareContent } = input(request, { shareType: whole, shareContent: upTo(200) })
      run(db, 'INSERT INTO inviteShare VALUES (?, ?, ?, ?)', request.me, shareType, shareContent, Date.now())
      return ok()
    })

    app.get('/invite/code.svg', open, (request, reply) => {
      const { ref } = input(request, { ref: text })
      // An unknown code gets no picture, nor does one whose owner has closed the account.
      if (!inviterBy(db, ref)) return reply.code(404).send()
      return reply.type('image/svg+xml').send(picture(`http://${request.host}/register?ref=${ref}`))
    })

    app.get('/register', open, (request, reply) => {
      const { ref } = input(request, { ref: text })
      const inviter = inviterBy(db, ref)
      // Set before the branch, as the 404 page is HTML too.
      reply.type('text/html; charset=utf-8')
      if (!inviter)
        return reply.code(404).send(page('这个邀请链接已失效', '<p><a href="/">打开 Tessaly</a></p>'))
      const name = isolated(inviter.displayName)
      return reply.send(
        page(
          `${name}邀请你加入 Tessaly`,
          `<p>聊天、群组、动态，还有身边的活动。用手机号和验证码登录，就会成为 ${escaped(name)} 邀请的新用户。</p>
  <p><a href="/?phone=new&amp;ref=${encodeURIComponent(ref)}">在一部空闲的手机上打开 Tessaly</a></p>
  <p><small>已经有账号的人登录后，邀请关系不变。</small></p>`,
        ),
      )
    })
  },

  // The invitation rows aren't touched here. The invitee list needs them to show a closed account
  // as 已流失, and the ranking and the VIP check leave such accounts out by themselves.
  forget(db, userId) {
    run(db, 'DELETE FROM inviteCode WHERE userId = ?', userId)
    run(db, 'DELETE FROM inviteShare WHERE userId = ?', userId)
  },
}

/** Settles who invited a new account. It is never asked again. */
export function invite(db: Database, inviteeId: string, code: string, time = Date.now()) {
  // An empty code ends here without a query. An unknown one ends here too, without an error: the
  // account just has no inviter.
  const inviter = code && inviterBy(db, code)
  if (!inviter) return
  // inviteeId is the primary key, so a second row for the same account throws instead of changing
  // the inviter. The second time is the first value of seenAt.
  run(db, 'INSERT INTO invitation VALUES (?, ?, ?, ?)', inviteeId, inviter.id, time, time)
}

/** Undefined for those who came by themselves. */
export const inviterOf = (db: Database, userId: string) =>
  first<{ inviterId: string }>(db, 'SELECT inviterId FROM invitation WHERE inviteeId = ?', userId)?.inviterId

/** The code in somebody's invitation link, which is made when it is first asked for. */
export function codeOf(db: Database, userId: string): string {
  const known = first<{ code: string }>(db, 'SELECT code FROM inviteCode WHERE userId = ?', userId)
  if (known) return known.code
  // When the new code belongs to somebody else already, UNIQUE makes this insert nothing. The call
  // below then finds no code and tries another, so what is returned has been read from the table.
  run(db, 'INSERT OR IGNORE INTO inviteCode VALUES (?, ?)', userId, newCode())
  return codeOf(db, userId)
}

/** Without the letters and digits that look alike. */
const signs = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
/**
 * randomInt leaves out its upper bound, so the index runs from 0 to 31. Eight signs out of 32 make
 * about 1.1 million million codes, and a clash is rare.
 */
const newCode = () => Array.from({ length: 8 }, () => signs[randomInt(signs.length)]).join('')

/**
 * Codes are made in capitals, so one typed in small letters is found as well. A closed account's
 * code finds nobody.
 */
function inviterBy(db: Database, code: string) {
  const sql = `SELECT id, displayName FROM inviteCode JOIN user ON id = userId WHERE code = ? AND deleted = 0`
  return first<{ id: string; displayName: string }>(db, sql, code.toUpperCase())
}

/**
 * The condition on seenAt limits this to one write a day for an invitee, though it runs with every
 * request. Who came without an invitation has no row, and nothing happens.
 */
function wasSeen(db: Database, userId: string, now = Date.now()) {
  run(db, 'UPDATE invitation SET seenAt = ? WHERE inviteeId = ? AND seenAt < ?', now, userId, now - DAY)
}

/**
 * Each dark module becomes a square of one unit: column 3 in row 2 is "M3 2h1v1h-1z". The border
 * is the light margin scanners need, and crispEdges keeps hairlines from showing between
 * neighbouring squares.
 */
function picture(link: string) {
  const { data, size } = encode(link, { ecc: 'M', border: 4 })
  const path = data.flatMap((row, y) => row.map((dark, x) => (dark ? `M${x} ${y}h1v1h-1z` : ''))).join('')
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}" width="600" height="600"
    shape-rendering="crispEdges"><path fill="#fff" d="M0 0h${size}v${size}H0z"/><path d="${path}"/></svg>`
}
