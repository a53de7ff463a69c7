import type { Database } from 'libsql'
import type { Context } from '../context'
import { peopleIn, seenBy } from '../im/posting'
import { readInGroup, readSingle } from '../receipts/readings'
import type { Talk } from './talk'
import { payloadOf } from './things'

/** Lets people say what they said, at the times when they did. `read`: the others have seen it. */
export function replay(ctx: Context, talks: Talk[], read: boolean) {
  const { db, im } = ctx
  for (const { among, daysAgo, time, lines, seenBy: some = '' } of talks) {
    const pair = among.split(' ')
    let at = timeOf(daysAgo, time)
    const said: { from: string; uid: number }[] = []
    for (const line of lines.trim().split('\n')) {
      const [from = '', text = ''] = line.trim().split(': ')
      const target = pair.find((id) => id !== from)!
      const conversation = { type: pair.length === 1 ? 1 : 0, target, line: 0 }
      const uid = im.send(from, conversation, payloadOf(ctx, text), at)
      // Longer texts take longer to type.
      at += 15_000 + text.length * 2000
      // Who writes has read what was said before.
      im.act(from, at).readConversation(conversation, Number(uid))
      said.push({ from, uid: Number(uid) })
      const readers = read ? peopleIn(db, conversation, from) : [from, ...some.split(' ').filter(Boolean)]
      for (const reader of readers) {
        if (reader !== from)
          im.act(reader, at).readConversation(seenBy(reader, from, conversation), Number(uid))
        leaveReceipts(db, reader, said, at)
      }
    }
  }
}

/** Somebody has read what the others said so far. */
function leaveReceipts(db: Database, reader: string, said: { from: string; uid: number }[], at: number) {
  const others = said.filter(({ from }) => from !== reader)
  for (const author of new Set(others.map(({ from }) => from))) readSingle(db, reader, author, at)
  readInGroup(
    db,
    reader,
    others.map(({ uid }) => uid),
    at,
  )
}

export function timeOf(daysAgo: number, clock: string) {
  const [hours = 0, minutes = 0] = clock.split(':').map(Number)
  const day = new Date()
  day.setDate(day.getDate() - daysAgo)
  return day.setHours(hours, minutes, 12, 0)
}
