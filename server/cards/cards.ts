/*
 * Keeps the cards people write about themselves: it lists, shows, saves, changes and removes them,
 * and answers which groups a card names. A save or update passes the field checks and then
 * checkGroups, and is stored twice in one row: as JSON in `written` for showing, and as lower-case
 * lines in `words` for searching. Changes go through ownCard, which builds on findCard; plain
 * reading uses findCard alone. Removal clears the rows that point at a card before the card
 * itself.
 */
import { randomBytes } from 'node:crypto'
import type { Database } from 'libsql'
import type { InnerGroup, OuterGroup } from '../../src/api'
import { Refusal, ok } from '../base/answers'
import { text } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { all, allIds, run } from '../base/sql'
import type { Feature } from '../context'
import { listed } from '../groups'
import { memberType } from '../im/rights'
import { isIn, once } from '../repeats'
import { inYuan } from '../wallet/money'
import { cardFields, isMedia, linesOf, roles, type Written } from './fields'
import { type CardRow, cardShown, findCard, writtenOn } from './reading'

/** The cards that people write. Whoever has a card's link reads it, so nobody can guess an id. */
export const ownCards: Feature = {
  name: 'cards',
  tables: [
    `CREATE TABLE card (
      id TEXT PRIMARY KEY,
      userId TEXT NOT NULL,
      written TEXT NOT NULL,
      -- what a search looks through
      words TEXT NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX cardOfUser ON card(userId, time)`,
    // A card that was saved was once answered by its id alone.
    `UPDATE repeat SET answer = json_object('id', id) FROM card WHERE answer = json_quote(id)`,
  ],

  serve(app, { db }) {
    app.get('/user/card', ({ me }) => {
      const rows = all<CardRow>(db, 'SELECT * FROM card WHERE userId = ? ORDER BY time DESC, id', me)
      return ok(rows.map((row) => cardShown(db, me, row)))
    })
    app.get('/user/card/detail', (request) =>
      ok(cardShown(db, request.me, findCard(db, input(request, { id: text }).id))),
    )
    app.get('/user/card/roles', () => ok(roles))

    app.post('/user/card/save', (request) => {
      const written = input(request, cardFields)
      once(db, request, () => ({ id: addCard(db, request.me, written) }), isIn(db, 'card'))
      return ok()
    })

    app.post('/user/card/update', (request) => {
      // The id is split off so that the stored JSON holds the card's fields and nothing else.
      const { id, ...written } = input(request, { id: text, ...cardFields })
      const row = ownCard(db, request.me, id)
      // The card as it stood goes along, so somebody who has left a group can still edit a card
      // that names it.
      checkGroups(db, request.me, written, writtenOn(row))
      run(
        db,
        'UPDATE card SET written = ?, words = ? WHERE id = ?',
        JSON.stringify(written),
        wordsOf(written),
        id,
      )
      return ok()
    })

    app.post('/user/card/remove', (request) => {
      const { id } = ownCard(db, request.me, input(request, { id: text }).id)
      // Three tables lose rows here; the transaction keeps a failure from leaving a card without
      // its comments.
      transaction(db, () => removeCard(db, id))
      return ok()
    })

    app.get('/card/display/group/inner', (request) => {
      const { groups } = writtenOn(findCard(db, input(request, { cardId: text }).cardId))
      const named = groups.filter(({ groupType }) => groupType === 1).map(({ groupId }) => groupId)
      // The ids travel as one JSON list in a single parameter, however many there are. A group
      // that is no longer listed simply yields no row.
      const found = all<InnerGroup>(
        db,
        `SELECT gid AS id, gid, name, avatar, creator, price, audit, categoryName,
           EXISTS (SELECT 1 FROM member WHERE groupId = gid AND memberId = ?) AS joined
         FROM ${listed} WHERE gid IN (SELECT value FROM json_each(?))`,
        request.me,
        JSON.stringify(named),
      )
      // `IN` promises no order, so the card's own is restored: with `named` as b, a, group b sorts
      // at 0 and group a at 1.
      return ok(
        found
          .toSorted((a, b) => named.indexOf(a.gid) - named.indexOf(b.gid))
          .map((group) => ({ ...group, price: inYuan(group.price) })),
      )
    })

    app.get('/card/display/group/outer', (request) => {
      const { groups } = writtenOn(findCard(db, input(request, { cardId: text }).cardId))
      const outer = groups.filter(({ groupType }) => groupType === 2)
      // Outer groups have no row of their own, so their place serves as id: "1", "2" and so on. It
      // shifts when the card's list changes.
      return ok(
        outer.map(({ groupName, avatar, description, qrcode }, i): OuterGroup => ({
          id: String(i + 1),
          groupName,
          avatar,
          description,
          qrcode,
        })),
      )
    })
  },

  forget(db, userId) {
    // Going through removeCard also takes what others left on the card and its places on group
    // walls.
    for (const id of allIds(db, 'SELECT id FROM card WHERE userId = ?', userId)) removeCard(db, id)
  },
}

/**
 * A missing card is refused with 404 before ownership is looked at; somebody else's card gives
 * 403.
 */
export function ownCard(db: Database, me: string, id: string) {
  const card = findCard(db, id)
  if (card.userId !== me) throw new Refusal(403, '只能使用自己的名片')
  return card
}

/**
 * Groups are checked before the insert, so a refusal writes nothing. The walls use this too, to
 * save and show in one request.
 */
export function addCard(db: Database, me: string, written: Written, time = Date.now()): string {
  checkGroups(db, me, written)
  const id = randomBytes(16).toString('hex')
  // Values go in by position and must follow the column order of the table.
  run(db, 'INSERT INTO card VALUES (?, ?, ?, ?, ?)', id, me, JSON.stringify(written), wordsOf(written), time)
  return id
}

/** One names only groups that one is in. What stood on the card before may stay. */
function checkGroups(db: Database, me: string, { groups }: Written, before?: Written) {
  // For a new card `before` is undefined and the set empty, so membership is checked for every
  // inner group.
  const known = new Set(before?.groups.map(({ groupId }) => groupId))
  for (const { groupType, groupId } of groups) {
    if (groupType === 1 && !known.has(groupId) && memberType(db, groupId, me) === undefined) {
      throw new Refusal(403, '只能添加自己所在的社群')
    }
  }
}

/**
 * The name "Lin", no company, the introduction "Hi" and a description with one picture line become
 * "lin" and "hi" on two lines. Phone, income and WeChat id stay out, so a search cannot reveal
 * what cardShown hides.
 */
const wordsOf = ({ name, company, introduction, description, advantage, defect }: Written) =>
  [name, company, introduction, ...[description, advantage, defect].flatMap(linesOf)]
    .filter((line) => line && !isMedia(line))
    .join('\n')
    .toLowerCase()

function removeCard(db: Database, id: string) {
  // No foreign key ties these rows to the card, so they are deleted by hand. A table name cannot
  // be a bound parameter, hence the fixed list.
  for (const table of ['cardComment', 'cardInGroup']) run(db, `DELETE FROM ${table} WHERE cardId = ?`, id)
  run(db, 'DELETE FROM card WHERE id = ?', id)
}
