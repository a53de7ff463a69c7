import type { FastifyRequest } from 'fastify'
import type { Database } from 'libsql'
import type { GroupCategory, GroupDetail } from '../src/api'
import { type GroupRow, MAX_GROUP_EXTRA } from '../src/native/im/protocol'
import { Refusal, ok } from './base/answers'
import { type Check, text, upTo, whole } from './base/checks'
import { transaction } from './base/database'
import { input } from './base/input'
import { first, run } from './base/sql'
import type { Feature } from './context'
import { Entry } from './im/entries'
import { entryFor, entryOf, setEntry } from './im/joining'
import { groupChanged } from './im/membership'
import { extraOf, isManager, mayName, memberType, wasRemoved } from './im/rights'
import { reachesOthers } from './reachesOthers'
import { inYuan, money } from './wallet/money'

/** Groups and activities are of these kinds. An id never changes its meaning. */
export const categories: GroupCategory[] = [
  { id: 1, name: '户外运动' },
  { id: 2, name: '美食' },
  { id: 3, name: '读书' },
  { id: 4, name: '摄影' },
  { id: 5, name: '音乐' },
  { id: 6, name: '影视' },
  { id: 7, name: '游戏' },
  { id: 8, name: '旅行' },
  { id: 9, name: '学习' },
  { id: 10, name: '职场' },
  { id: 11, name: '亲子' },
  { id: 12, name: '宠物' },
  { id: 13, name: '手工' },
  { id: 14, name: '同城' },
]

/**
 * What the app shows of each group that there is. One record serves the app and IM: description and category stand
 * in its extra text. Whoever joins for the price, in cents, is a member for so many days, without any for good.
 */
export const listed = `(SELECT target AS gid, name, portrait AS avatar, owner AS creator, memberCount AS membersCount,
    entry = ${Entry.ByApproval} AS audit, coalesce(record ->> 'groupCategory', '') AS categoryName,
    coalesce(record ->> 'groupDescription', '') AS description,
    coalesce(price, 0) AS price, coalesce(duration, 0) AS duration
  FROM (SELECT *, iif(json_valid(extra), extra, '{}') AS record FROM grp WHERE deleted = 0)
  LEFT JOIN groupFee ON gid = target) AS listed`

export const groupShown = `gid, name, avatar, creator, categoryName, description, price, duration, audit, membersCount`

/** The app's side of the IM groups. */
export const groups: Feature = {
  name: 'groups',
  tables: [
    `CREATE TABLE groupFee (
      gid TEXT PRIMARY KEY,
      -- in cents
      price INTEGER NOT NULL,
      -- in days, 0 for good
      duration INTEGER NOT NULL
    )`,
    `UPDATE grp SET entry = ${Entry.ForFee} WHERE target IN (SELECT gid FROM groupFee WHERE price > 0)`,
    `DELETE FROM joinRequest WHERE groupId IN (SELECT gid FROM groupFee WHERE price > 0)`,
  ],

  serve(app, { db, im }) {
    app.get('/group/category/list', () => ok(categories))

    app.get('/group/detail', (request) => {
      const { groupId } = input(request, { groupId: text })
      const found = first<GroupDetail>(db, `SELECT ${groupShown} FROM ${listed} WHERE gid = ?`, groupId)
      if (!found) throw new Refusal(404, '该群不存在或已解散')
      const audit = Number(entryFor(db, groupId, request.me) === Entry.ByApproval)
      const sql = 'SELECT 1 FROM joinRequest WHERE groupId = ? AND userId = ? AND refused = ?'
      const hasAsked = (refused: number) => !!audit && !!first(db, sql, groupId, request.me, refused)
      const closed = !!found.price && wasRemoved(db, groupId, request.me)
      return ok({ ...inYuanOf(found), audit, asked: hasAsked(0), refused: hasAsked(1), closed })
    })

    app.post('/group/price', reachesOthers, (request) => {
      const { gid, price, duration } = input(request, { gid: text, price: fee, duration: days })
      requireRight(isManager(db, requireGroup(db, gid).target, request.me))
      im.perform(request.me, (act) => {
        setFee(db, gid, { price, duration })
        groupChanged(act, gid)
      })
      return ok()
    })

    // One record serves the app and IM, and the IM client writes it: here only the caller's right is checked.
    const check = (may: (group: GroupRow, me: string) => boolean) => (request: FastifyRequest) => {
      requireRight(may(requireGroup(db, input(request, { gid: text }).gid), request.me))
      return ok()
    }
    const owns = ({ owner }: GroupRow, me: string) => owner === me
    app.post('/group/new', check(owns))
    // By then it is gone.
    app.post('/group/del', (request) => {
      const { gid } = input(request, { gid: text })
      requireRight(!!first(db, 'SELECT 1 FROM grp WHERE target = ? AND owner = ?', gid, request.me))
      return ok()
    })
    app.post(
      '/group/editName',
      check((group, me) => mayName(db, group, me)),
    )
    app.post(
      '/group/editAvatar',
      check((group, me) => mayName(db, group, me)),
    )
    app.post(
      '/group/editCategory',
      check((group, me) => mayName(db, group, me)),
    )
    app.post(
      '/group/editDescriotion',
      check(({ target }, me) => isManager(db, target, me)),
    )

    app.post('/get_group_announcement', (request) => {
      const group = requireGroup(db, input(request, { groupId: text }).groupId)
      requireRight(memberType(db, group.target, request.me) !== undefined)
      return ok({ text: String(extraOf(group).groupAnnouncement ?? '') })
    })

    app.post('/put_group_announcement', reachesOthers, (request) => {
      const { groupId, text: words } = input(request, { groupId: text, text: upTo(MAX_GROUP_EXTRA) })
      const group = requireGroup(db, groupId)
      requireRight(isManager(db, groupId, request.me))
      const extra = JSON.stringify({ ...extraOf(group), groupAnnouncement: words })
      im.act(request.me).modifyGroupInfo(groupId, EXTRA, extra)
      return ok()
    })
  },
}

/**
 * What joining a group costs from now on, in cents, and for how many days one has paid. Who has asked to join sees that
 * instead of being let in.
 */
export function setFee(db: Database, gid: string, { price, duration }: { price: number; duration: number }) {
  transaction(db, () => {
    run(db, 'INSERT OR REPLACE INTO groupFee VALUES (?, ?, ?)', gid, price, price && duration)
    if (price) {
      setEntry(db, gid, Entry.ForFee)
      run(db, 'DELETE FROM joinRequest WHERE groupId = ?', gid)
    } else if (entryOf(db, gid) === Entry.ForFee) setEntry(db, gid, Entry.Free)
  })
}

/** The kind of change that sets a group's extra text. */
const EXTRA = 2

export function requireGroup(db: Database, gid: string) {
  const group = first<GroupRow>(db, 'SELECT * FROM grp WHERE target = ? AND deleted = 0', gid)
  if (!group) throw new Refusal(404, '该群不存在或已解散')
  return group
}

export function requireRight(has: boolean) {
  if (!has) throw new Refusal(403, '你没有权限这样做')
}

/** What joining costs, in cents: nothing, or 1 to 6000 yuan. */
const fee: Check<number> = (value) => {
  if (text(value) === '0') return 0
  const cents = money(value)
  if (cents < 100 || cents > 600_000) throw new Refusal(400, '加入费用为 1 到 6000 元')
  return cents
}

const days: Check<number> = (value) => {
  const count = whole(value)
  if (count < 0 || count > 36_500) throw new Refusal(400, '请选择有效期')
  return count
}

export const inYuanOf = <Row extends GroupDetail>(row: Row): Row => ({ ...row, price: inYuan(row.price) })
