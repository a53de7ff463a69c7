/*
 * Lets the author of a group message ask who has read it, and brings the tables that readings are
 * stored in.
 */
import { ok } from '../base/answers'
import { text } from '../base/checks'
import { input } from '../base/input'
import type { Feature } from '../context'
import { readersOf, readingTables, uidFrom } from './readings'

export { createReceiptLine } from './line'

/** Who has read what. */
export const receipts: Feature = {
  name: 'receipts',
  tables: readingTables,
  serve(app, { db }) {
    app.get('/msg/read/list', (request) => {
      const { msgId } = input(request, { msgId: text })
      // An unreadable id becomes 0 instead of NaN.
      return ok(readersOf(db, request.me, uidFrom(msgId) || 0))
    })
  },
}
