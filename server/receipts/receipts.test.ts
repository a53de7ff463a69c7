/*
 * Checks the receipt line and the reader list against a test app with its database. `town` sets up
 * four users, a group and fake phones; tests write messages with chosen times, let phones report
 * reads, and compare what each phone heard. Sending and hearing happen within the same call, so
 * `news` can be asked right after a report. It empties the list, and later expectations rely on
 * that.
 */
import { EventEmitter } from 'node:events'
import { expect, test } from 'vitest'
import type { WebSocket } from 'ws'
import type { ReceiptNews } from '../../src/api/receipts'
import { testApp } from '../testApp'
import { createReceiptLine, receipts } from '.'
import { uidText } from './readings'

/**
 * `di` stays outside the group, to play somebody who doesn't have its messages.
 */
const PEOPLE = ['an', 'bo', 'cy', 'di']

/** Phones whose tokens are their users' names; each keeps what it hears. */
async function town() {
  const app = await testApp([receipts], ...PEOPLE)
  const { db, im } = app.ctx
  // A token is simply the user's id, and others find no account. `onEnded` does nothing, so ended
  // sign-ins aren't covered here.
  const connect = createReceiptLine(db, {
    byAccessToken: (token) => (PEOPLE.includes(token) ? token : undefined),
    onEnded() {},
  })
  im.act('an').createGroup('crew', 2, '船员', '', '', ['bo', 'cy'], '')

  function phone(token: string) {
    const heard: ReceiptNews[] = []
    // Has just what the line uses of a socket. `close` emits its event at once, so the server's
    // clean-up runs as it would for a real one.
    const socket = Object.assign(new EventEmitter(), {
      send: (text: string) => heard.push(JSON.parse(text)),
      close: () => void socket.emit('close'),
      terminate: () => {},
    })
    connect(socket as unknown as WebSocket)
    const say = (frame: object) => socket.emit('message', JSON.stringify(frame))
    say({ type: 'CONNECT', token })
    return {
      say,
      /** what came since it was asked last */
      news: () => heard.splice(0),
      // Builds the frame as a phone sends it, with uid texts as keys. The fixed timestamp has no
      // effect, since the server takes its own time.
      readGroup: (...uids: number[]) =>
        say({
          type: 'BATCH_GROUP_READ',
          timestamp: 1,
          conversationId: 'crew',
          messageToMap: Object.fromEntries(uids.map((uid) => [uidText(uid), 'an'])),
        }),
    }
  }

  return {
    ...app,
    phone,
    // Type 0 writes to a person, 1 to a group. The uid is returned as a number, as `uidText`
    // expects.
    write: (from: string, target: string, time: number, type = 0) =>
      Number(im.send(from, { type, target, line: 0 }, { type: 1, searchableContent: '好' }, time)),
  }
}

test('read times follow what was read, only rise, and belong to the reader', async () => {
  const { phone, write, ctx } = await town()
  write('an', 'bo', 1000)
  write('an', 'bo', 2000)
  const an = phone('an')
  const bo = phone('bo')
  expect(an.news()).toEqual([{ type: 'CONNECT', message: '已连接', reads: {}, counts: {}, since: '0' }])
  const upTo = (timestamp: number) => [{ type: 'SINGLE_READ', from: 'bo', to: 'an', timestamp }]

  // The cases build on each other, so their order matters: once 2000 is stored, a report of 1000
  // is no news. The `from` in a frame is ignored, because the reader is whoever the token belongs
  // to.
  const cases: [reported: object, told: object[]][] = [
    [{ timestamp: '999', to: 'an' }, []],
    [{ timestamp: '1500', to: 'an' }, upTo(1000)],
    // nobody reads what isn't written yet
    [{ timestamp: '999999', to: 'an' }, upTo(2000)],
    [{ timestamp: '1000', to: 'an' }, []],
    [{ timestamp: '2000', to: 'an', from: 'cy' }, []],
    [{ timestamp: '2000', to: 'cy', from: 'an' }, []],
  ]
  for (const [reported, told] of cases) {
    bo.say({ type: 'SINGLE_READ', ...reported })
    expect(an.news(), JSON.stringify(reported)).toEqual(told)
  }
  // A phone that connects later learns the stored time from its CONNECT answer.
  expect(phone('an').news()[0]).toMatchObject({ reads: { bo: 2000 } })

  ctx.im.act('bo').setBlackList('an', true)
  write('bo', 'an', 2400)
  ctx.im.send('an', { type: 0, target: 'bo', line: 0 }, { type: 1, searchableContent: '好' }, 2500)
  // While bo blocks an, the report is dropped before any message is looked up.
  bo.say({ type: 'SINGLE_READ', timestamp: '2500', to: 'an' })
  expect(an.news()).toEqual([])
  ctx.im.act('bo').setBlackList('an', false)

  ctx.im.act('bo').setUserSetting('13', '', '1')
  write('an', 'bo', 3000)
  // The block is lifted and 3000 is newer than the stored 2000, so the silence here comes from the
  // setting.
  bo.say({ type: 'SINGLE_READ', timestamp: '3000', to: 'an' })
  expect(an.news()).toEqual([])
  // An unknown token gets the socket closed without an answer.
  expect(phone('nobody').news()).toEqual([])
})

test('who is blocked does not see in a group when the other one reads', async () => {
  const { phone, write, ctx, ask } = await town()
  ctx.im.act('bo').setBlackList('an', true)
  const uid = write('an', 'crew', 1000, 1)
  const [an, bo, cy] = ['an', 'bo', 'cy'].map(phone)
  an!.news()
  // bo's reading isn't even stored, which is why the count after cy is 1 and the list below has
  // one entry.
  bo!.readGroup(uid)
  expect(an!.news()).toEqual([])
  cy!.readGroup(uid)
  expect(an!.news()).toMatchObject([{ data: { readCounts: [1], userId: 'cy' } }])
  expect((await ask('an', `/msg/read/list?msgId=${uidText(uid)}`)).data).toHaveLength(1)
})

test('counts each reader of a group message once, and names them to the author alone', async () => {
  const { phone, write, ask } = await town()
  const uid = write('an', 'crew', 1000, 1)
  const other = write('an', 'crew', 2000, 1)
  // `pad` is a second phone of an, to show that news reaches both.
  const [an, pad, bo, cy, di] = ['an', 'an', 'bo', 'cy', 'di'].map(phone)
  // Throws away the CONNECT answers, so that the lists below hold nothing but news.
  for (const one of [an, pad, bo, cy, di]) one!.news()

  const told = (uids: number[], readCounts: number[], userId: string) => [
    { type: 'BATCH_GROUP_READ', data: { messageIds: uids.map(uidText), readCounts, userId } },
  ]
  bo!.readGroup(uid, other)
  expect(an!.news()).toMatchObject(told([uid, other], [1, 1], 'bo'))
  expect(pad!.news()).toHaveLength(1)
  // The reader hears acknowledgements alone, in the order of the report.
  expect(bo!.news()).toEqual([uid, other].map((one) => ({ type: 'ACK', data: uidText(one) })))
  cy!.readGroup(uid)
  expect(an!.news()).toMatchObject(told([uid], [2], 'cy'))
  // twice, by the author, and by somebody who doesn't have it
  for (const one of [bo, an, di]) one!.readGroup(uid)
  // The one frame is the acknowledgement of an's own report. None of the three reports adds a
  // reader, so no count is sent.
  expect(an!.news()).toEqual([{ type: 'ACK', data: uidText(uid) }])
  expect(phone('an').news()[0]).toMatchObject({ counts: { [uidText(uid)]: 2, [uidText(other)]: 1 } })

  const readers = (who: string) => ask(who, `/msg/read/list?msgId=${uidText(uid)}`)
  // Sorted here because the list is ordered by reading time, and the two reads may or may not fall
  // in the same millisecond.
  expect((await readers('an')).data.map(({ userId }: { userId: string }) => userId).sort()).toEqual([
    'bo',
    'cy',
  ])
  // bo has the message and has read it, but didn't write it.
  expect(await readers('bo')).toEqual({ code: 403, msg: '只能查看自己发出的消息' })
})
