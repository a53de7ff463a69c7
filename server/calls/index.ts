import type { Feature } from '../context'
import { Calls } from './calls'
import { admit, forgetMeetings, meetingTables, serveMeetings } from './meetings'

/** Calls between people, in groups and in meetings. */
export const calls: Feature = {
  name: 'calls',
  tables: ['CREATE TABLE runningCall (uid INTEGER PRIMARY KEY)', ...meetingTables],
  forget: forgetMeetings,
  serve(app, { db, im }) {
    const running = new Calls(db, im, (...asked) => admit(db, ...asked))
    app.addHook('onClose', async () => running.rooms.close())
    serveMeetings(app, db, (id) => running.rooms.destroy(id))
  },
}
