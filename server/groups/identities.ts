import type { Database } from 'libsql'
import type { GroupIdentity, IdentityKind } from '../../src/api'
import { Refusal, ok } from '../base/answers'
import { flag, ids, name, text, whole } from '../base/checks'
import { input } from '../base/input'
import { all, allIds, first, run } from '../base/sql'
import type { Context, Feature } from '../context'
import { requireGroup, requireRight } from '../groups'
import { tellMembers } from '../im/membership'
import { isManager, memberType } from '../im/rights'
import { reachesOthers } from '../reachesOthers'
import { isIn, once } from '../repeats'

/** What everybody is called already. */
const taken = ['群主', '管理员', '成员', '群主/群管理']

/** Titles that a group gives to its members: one for each, who is neither owner nor manager. */
export const identities: Feature = {
  name: 'identities',
  tables: [
    `CREATE TABLE groupIdentity (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      groupId TEXT NOT NULL,
      name TEXT NOT NULL,
      UNIQUE (groupId, name)
    )`,
  ],

  serve(app, ctx) {
    const { db } = ctx
    const requireMember = (groupId: string, me: string) =>
      requireRight(memberType(db, requireGroup(db, groupId).target, me) !== undefined)
    const requireManager = (groupId: string, me: string) =>
      requireRight(isManager(db, requireGroup(db, groupId).target, me))

    /** Who carries which. */
    app.get('/group/member/identity', (request) => {
      const { groupId } = input(request, { groupId: text })
      requireMember(groupId, request.me)
      return ok(
        all<GroupIdentity>(
          db,
          `SELECT memberId, id AS identityId, name AS identityName
           FROM member JOIN groupIdentity ON id = identity WHERE member.groupId = ?`,
          groupId,
        ),
      )
    })

    app.get('/group/identity/:groupId', (request) => {
      const { groupId } = input(request, { groupId: text })
      requireMember(groupId, request.me)
      const sql = 'SELECT id, name AS identity FROM groupIdentity WHERE groupId = ? ORDER BY id'
      return ok(all<IdentityKind>(db, sql, groupId))
    })

    app.post('/group/identity', (request) => {
      const { groupId, identity } = input(request, { groupId: text, identity: title })
      requireManager(groupId, request.me)
      const create = () => {
        requireFree(db, groupId, identity)
        return { id: addIdentity(db, groupId, identity) }
      }
      once(db, request, create, isIn(db, 'groupIdentity'))
      return ok()
    })

    app.post('/group/identity/update', reachesOthers, (request) => {
      const { id, identity } = input(request, { id: whole, identity: title })
      const { groupId } = requireIdentity(db, id)
      requireManager(groupId, request.me)
      requireFree(db, groupId, identity, id)
      run(db, 'UPDATE groupIdentity SET name = ? WHERE id = ?', identity, id)
      carry(ctx, request.me, groupId, holders(db, id), id)
      return ok()
    })

    app.post('/group/identity/delete/:id', reachesOthers, (request) => {
      const { id } = input(request, { id: whole })
      const { groupId } = requireIdentity(db, id)
      requireManager(groupId, request.me)
      carry(ctx, request.me, groupId, holders(db, id), null)
      run(db, 'DELETE FROM groupIdentity WHERE id = ?', id)
      return ok()
    })

    app.post('/group/member/identity/add', reachesOthers, (request) => {
      const { identity, memberIds, override } = input(request, {
        identity: whole,
        memberIds: ids,
        /** of whatever the members were called before */
        override: flag,
      })
      const { groupId } = requireIdentity(db, identity)
      requireManager(groupId, request.me)
      for (const memberId of memberIds) {
        if (memberType(db, groupId, memberId) === undefined) throw new Refusal(404, '有人已经不在群里了')
        if (isManager(db, groupId, memberId)) throw new Refusal(409, '群主或管理员不能添加其他身份')
        if (!override && identityOf(db, groupId, memberId)) throw new Refusal(409, '有人已经拥有其他身份')
      }
      carry(ctx, request.me, groupId, memberIds, identity)
      return ok()
    })

    app.post('/group/member/identity/del', reachesOthers, (request) => {
      const { identity, memberIds } = input(request, { identity: whole, memberIds: ids })
      const { groupId } = requireIdentity(db, identity)
      requireManager(groupId, request.me)
      const held = new Set(holders(db, identity))
      const relieved = memberIds.filter((id) => held.has(id))
      carry(ctx, request.me, groupId, relieved, null)
      return ok()
    })
  },
}

const title = (value: unknown) => {
  const given = name(100)(value).trim()
  if ([...given].length > 6) throw new Refusal(400, '身份名称最多6个字')
  return given
}

/** Answers its id. */
export function addIdentity(db: Database, groupId: string, identity: string) {
  const sql = 'INSERT INTO groupIdentity (groupId, name) VALUES (?, ?) RETURNING id'
  return first<{ id: number }>(db, sql, groupId, identity)!.id
}

function requireIdentity(db: Database, id: number) {
  const found = first<{ groupId: string }>(db, 'SELECT groupId FROM groupIdentity WHERE id = ?', id)
  if (!found) throw new Refusal(404, '身份不存在')
  return found
}

/** What nobody sees makes no other name: a badge would read like the owner's. */
const unseen = /[\p{White_Space}\p{Default_Ignorable_Code_Point}\p{Cf}]/gu

function requireFree(db: Database, groupId: string, identity: string, except = 0) {
  const sql = 'SELECT 1 FROM groupIdentity WHERE groupId = ? AND name = ? AND id <> ?'
  if (taken.includes(identity.replace(unseen, '')) || first(db, sql, groupId, identity, except)) {
    throw new Refusal(409, '该身份名称已存在')
  }
}

const identityOf = (db: Database, groupId: string, memberId: string) =>
  first<{ identity: number | null }>(
    db,
    'SELECT identity FROM member WHERE groupId = ? AND memberId = ?',
    groupId,
    memberId,
  )!.identity

const holders = (db: Database, identity: number) =>
  allIds(db, 'SELECT memberId AS id FROM member WHERE identity = ?', identity)

/** The members' phones hear of it: whoever shows the group asks again what its members are called. */
export function carry(
  { im }: Context,
  me: string,
  groupId: string,
  memberIds: string[],
  identity: number | null,
) {
  if (!memberIds.length) return
  im.perform(me, (act) => {
    const v = act.v()
    run(
      act.db,
      `UPDATE member SET identity = ?, updateDt = ?, v = ?
       WHERE groupId = ? AND memberId IN (SELECT value FROM json_each(?))`,
      identity,
      act.now,
      v,
      groupId,
      JSON.stringify(memberIds),
    )
    tellMembers(act, groupId, v)
  })
}
