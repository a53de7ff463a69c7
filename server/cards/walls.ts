/*
 * Puts members' cards on the wall of a group, where other members can page through and search
 * them. The key of group and user allows one card each, and a trigger on `member` clears it when
 * the membership row is deleted, so leaving needs no code here. Reading and showing both pass
 * requireMember; taking a card down does not need it. Saving and showing can also happen in one
 * request, which joins addCard and showCard.
 */
import type { Database } from 'libsql'
import { Refusal, ok } from '../base/answers'
import { checked, text, upTo } from '../base/checks'
import { input } from '../base/input'
import { page, paging } from '../base/paging'
import { run } from '../base/sql'
import type { Feature } from '../context'
import { requireGroup } from '../groups'
import { memberType } from '../im/rights'
import { isIn, once } from '../repeats'
import { addCard, ownCard } from './cards'
import { cardFields } from './fields'
import { type CardRow, cardShown } from './reading'

/** The cards that members show in their group: one each, for members alone, as long as they are in it. */
export const shownCards: Feature = {
  name: 'cardWalls',
  tables: [
    `CREATE TABLE cardInGroup (
      gid TEXT NOT NULL, userId TEXT NOT NULL, cardId TEXT NOT NULL, time INTEGER NOT NULL,
      PRIMARY KEY (gid, userId)
    ) WITHOUT ROWID;
    CREATE INDEX wallOfCard ON cardInGroup(cardId);
    CREATE TRIGGER cardLeaves AFTER DELETE ON member BEGIN
      DELETE FROM cardInGroup WHERE gid = old.groupId AND userId = old.memberId;
    END`,
  ],

  serve(app, { db }) {
    app.get('/group/user/card/page', (request) => {
      const { gid, keyword, ...asked } = input(request, { gid: text, keyword: upTo(100), ...paging })
      requireMember(db, gid, request.me)
      // Saved words are lower-case, so the keyword is lowered too. `instr` takes it literally,
      // with no wildcards as in LIKE, and an empty keyword matches all cards. The reader's own
      // card sorts first, then the ones shown most recently.
      const { result, total } = page<CardRow>(
        db,
        asked,
        `SELECT card.* FROM cardInGroup JOIN card ON card.id = cardId
         WHERE gid = ? AND instr(words, ?) ORDER BY card.userId = ? DESC, cardInGroup.time DESC, cardId`,
        gid,
        keyword.trim().toLowerCase(),
        request.me,
      )
      return ok({ result: result.map((row) => cardShown(db, request.me, row)), total })
    })

    app.post('/group/user/card/set', (request) => {
      const { cardId, gid } = input(request, { cardId: text, gid: text })
      // ownCard comes first, so nobody can put another person's card on a wall.
      showCard(db, request.me, ownCard(db, request.me, cardId).id, gid)
      return ok()
    })

    app.post('/group/user/card/disable', (request) => {
      const { gid } = input(request, { gid: text })
      // The user id comes from the session, so one takes down one's own card; if none hangs there,
      // nothing happens.
      run(db, 'DELETE FROM cardInGroup WHERE gid = ? AND userId = ?', gid, request.me)
      return ok()
    })

    app.post('/user/card/saveAndPublish', (request) => {
      const { gid, userCard } = input(request, {
        gid: text,
        // Checks the nested card against the same fields as a plain save.
        userCard: (value) => checked(cardFields, value),
      })
      const publish = () => {
        const id = addCard(db, request.me, userCard)
        showCard(db, request.me, id, gid)
        return { id }
      }
      once(db, request, publish, isIn(db, 'card'))
      return ok()
    })
  },
}

/**
 * Membership is checked here rather than in the routes, so both ways of showing a card are
 * covered.
 */
export function showCard(db: Database, me: string, cardId: string, gid: string, time = Date.now()) {
  requireMember(db, gid, me)
  // A second card replaces the first under the same key and gets a new time, which moves it
  // forward on the wall.
  run(db, 'INSERT OR REPLACE INTO cardInGroup VALUES (?, ?, ?, ?)', gid, me, cardId, time)
}

function requireMember(db: Database, gid: string, me: string) {
  // requireGroup deals with the group first; membership is then looked up under its `target`, not
  // under the gid that was sent.
  if (memberType(db, requireGroup(db, gid).target, me) === undefined) {
    throw new Refusal(403, '只有群成员可以这样做')
  }
}
