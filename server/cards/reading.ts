import type { Database } from 'libsql'
import type { BusinessCard, CardGroup } from '../../src/api'
import { getUser } from '../accounts/users'
import { Refusal } from '../base/answers'
import { all, first } from '../base/sql'
import { listed } from '../groups'
import { isBlocked } from '../im/rights'
import { roles, type Written } from './fields'

export interface CardRow {
  id: string
  userId: string
  /** what was written, as JSON */
  written: string
  time: number
}

export function findCard(db: Database, id: string): CardRow {
  const card = first<CardRow>(db, 'SELECT * FROM card WHERE id = ?', id)
  if (!card) throw new Refusal(404, '名片不存在或已删除')
  return card
}

/** What a card holds of a field that is younger than it. */
const blank: Written = {
  name: '',
  city: '',
  company: '',
  roleId: 0,
  introduction: '',
  description: '',
  advantage: '',
  defect: '',
  income: '',
  url: [],
  phone: '',
  wechatId: '',
  platformIndex: {},
  groups: [],
}

export const writtenOn = (row: CardRow): Written => ({ ...blank, ...JSON.parse(row.written) })

/** A card as `reader` may see it: phone number and income are its owner's, the WeChat id for people in its groups. */
export function cardShown(db: Database, reader: string, row: CardRow): BusinessCard {
  const { groups, phone, income, wechatId, ...rest } = writtenOn(row)
  const isOwn = row.userId === reader
  return {
    ...rest,
    id: row.id,
    userId: row.userId,
    avatar: getUser(db, row.userId)?.portrait ?? '',
    roleName: roles.find(({ id }) => id === rest.roleId)?.roleName ?? '',
    phone: isOwn ? phone : '',
    income: isOwn ? income : '',
    wechatId:
      isOwn || (sharesGroup(db, reader, row.id) && !isBlocked(db, row.userId, reader)) ? wechatId : '',
    groups: groupsShown(db, groups),
  }
}

const sharesGroup = (db: Database, reader: string, cardId: string) =>
  !!first(
    db,
    `SELECT 1 FROM cardInGroup JOIN member ON groupId = gid AND memberId = ? WHERE cardId = ?`,
    reader,
    cardId,
  )

/** Groups of this app under their present names; dissolved ones are left out. */
function groupsShown(db: Database, groups: Written['groups']): CardGroup[] {
  const inner = groups.filter(({ groupType }) => groupType === 1).map(({ groupId }) => groupId)
  const sql = `SELECT gid, name, avatar FROM ${listed} WHERE gid IN (SELECT value FROM json_each(?))`
  const known = inner.length
    ? all<{ gid: string; name: string; avatar: string }>(db, sql, JSON.stringify(inner))
    : []
  return groups.flatMap(({ groupType, groupId, groupName, avatar, qrcode, description }): CardGroup[] => {
    if (groupType === 2) {
      return [{ groupType, gid: groupId, name: groupName, avatar, qrcode, intro: description }]
    }
    const group = known.find(({ gid }) => gid === groupId)
    return group ? [{ groupType: 1, ...group }] : []
  })
}
