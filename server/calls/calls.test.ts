import { afterAll, expect, test, vi } from 'vitest'
import { EndReason, SPEAKERS } from '../../src/native/calls/protocol'
import { EndCode } from '../../src/native/im/protocol'
import { all } from '../base/sql'
import { addMeeting, forgetMeetings } from './meetings'
import { Records } from './records'
import { AWAY, RINGS } from './rooms'
import { callTown } from './testTown'

const others = Array.from({ length: 12 }, (_, i) => `m${i}`)
// Nobody's patience ends before a test says so.
vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
const town = await callTown('an', 'bo', 'cy', 'di', ...others)
afterAll(town.close)
const { im, db } = town
type Phone = Awaited<ReturnType<typeof town.phone>>

/** The phones are off for so long that nobody is in a call any more. */
async function close(...phones: Phone[]) {
  await Promise.all(phones.map((phone) => phone.close()))
  vi.advanceTimersByTime(AWAY)
}

const with_ = (target: string) => ({ type: 0, target, line: 0 })
const call = (target: string) =>
  ({ say: 'start', conversation: with_(target), people: [target], audioOnly: false }) as const
const answer = { say: 'answer', videoMuted: false } as const
const leave = { say: 'leave' } as const

interface CallRecord {
  sender: string
  c?: number
  e?: number
  s: number
}

/** What the chats keep of a call. */
function recordOf(id: string): CallRecord {
  const rows = all<{ sender: string; payload: string }>(
    db,
    `SELECT sender, payload FROM message WHERE contentType = 400 AND payload ->> 'content' = ?`,
    id,
  )
  expect(rows).toHaveLength(1)
  const { binaryContent } = JSON.parse(rows[0]!.payload)
  return { sender: rows[0]!.sender, ...JSON.parse(Buffer.from(binaryContent, 'base64').toString()) }
}

test('a call between two goes its way, and its record with it', async () => {
  const [an, bo] = [await town.phone('an'), await town.phone('bo')]
  an.say('talk', call('bo'))
  await expect.poll(() => bo.stands('talk')).toBe('an,bo R')
  expect(recordOf('talk')).toMatchObject({ sender: 'an', s: 2 })

  bo.say('talk', answer)
  await expect.poll(() => an.stands('talk')).toBe('an,bo')
  expect(recordOf('talk').s).toBe(1)
  an.say('talk', { say: 'signal', to: 'bo', signal: 'hello' })
  await expect.poll(() => bo.told.at(-1)).toMatchObject({ from: 'an', signal: 'hello' })

  bo.say('talk', leave)
  await expect.poll(() => an.stands('talk')).toBe(EndReason.RemoteHangup)
  expect(bo.stands('talk')).toBe(EndReason.Hangup)
  const { s, c = 0, e = 0 } = recordOf('talk')
  expect([s, (e - c) % 1000, e > c]).toEqual([2, 0, true])
  await close(an, bo)
})

/** `ends`: what becomes of a call from an to bo; then what an hears, and bo. */
const endings = {
  'is refused': {
    ends: ({ bo }, id) => bo.say(id, leave),
    an: EndReason.RemoteHangup,
    bo: EndReason.Hangup,
  },
  'finds no way between the phones': {
    ends: ({ bo }, id) => bo.say(id, { say: 'leave', isLost: true }),
    an: EndReason.MediaError,
    bo: EndReason.Hangup,
  },
  'is given up': {
    ends: ({ an }, id) => an.say(id, leave),
    an: EndReason.Hangup,
    bo: EndReason.RemoteHangup,
  },
  'is given up without a line': {
    async ends(phones, id) {
      await phones.an.close()
      phones.an = await town.phone('an')
      await expect.poll(() => phones.an.stands(id)).toBe('an,bo R')
      phones.an.say(id, leave)
    },
    bo: EndReason.RemoteHangup,
  },
  'is not answered': {
    ends: () => vi.advanceTimersByTime(RINGS),
    an: EndReason.RemoteTimeout,
    bo: EndReason.Timeout,
  },
  'is lost with the caller’s phone': {
    ends: ({ an }) => an.close().then(() => vi.advanceTimersByTime(AWAY)),
    bo: EndReason.RemoteNetworkError,
  },
} satisfies Record<
  string,
  { ends(phones: Record<'an' | 'bo', Phone>, id: string): unknown; an?: number; bo: number }
>

test.each(Object.entries(endings))(
  'a call that %s ends on both phones, and its record says that nobody answered',
  async (how, { ends, ...heard }) => {
    const phones = { an: await town.phone('an'), bo: await town.phone('bo') }
    phones.an.say(how, call('bo'))
    await expect.poll(() => phones.bo.stands(how)).toBe('an,bo R')
    await ends(phones, how)
    await expect.poll(() => phones.bo.stands(how)).toBe(heard.bo)
    if ('an' in heard) await expect.poll(() => phones.an.stands(how)).toBe(heard.an)
    expect(recordOf(how).s).toBe(0)
    await close(phones.an, phones.bo)
  },
)

test('a phone that is away for a moment comes back into its call; one that stays away has left it', async () => {
  const [an, bo] = [await town.phone('an'), await town.phone('bo')]
  an.say('break', call('bo'))
  await expect.poll(() => bo.stands('break')).toBe('an,bo R')
  bo.say('break', answer)
  await expect.poll(() => an.stands('break')).toBe('an,bo')
  await bo.close()
  vi.advanceTimersByTime(AWAY / 2)
  const again = await town.phone('bo')
  again.say('break', { say: 'here' })
  await expect.poll(() => again.stands('break')).toBe('an,bo')
  vi.advanceTimersByTime(AWAY)
  again.say('break', { say: 'signal', to: 'an', signal: 'still here' })
  await expect.poll(() => an.told.at(-1)).toMatchObject({ from: 'bo', signal: 'still here' })
  expect(an.stands('break')).toBe('an,bo')

  await again.close()
  vi.advanceTimersByTime(AWAY)
  await expect.poll(() => an.stands('break')).toBe(EndReason.RemoteNetworkError)
  // Called anew by then, it rings once the old call is over there.
  an.say('anew', call('bo'))
  const late = await town.phone('bo')
  await expect.poll(() => late.stands('anew')).toBe('an,bo R')
  late.told.length = 0
  late.say('break', { say: 'here' })
  await expect.poll(() => late.stands('anew')).toBe('an,bo R')
  expect(late.stands('break')).toBe(EndReason.SignalError)
  await close(an, late)
})

test('a call that rings goes on for a phone whose line was cut, also when it was answered meanwhile', async () => {
  const [an, bo] = [await town.phone('an'), await town.phone('bo')]
  an.say('gap', call('bo'))
  await expect.poll(() => bo.stands('gap')).toBe('an,bo R')
  await bo.close()
  const again = await town.phone('bo')
  again.say('gap', { say: 'here' })
  await expect.poll(() => again.stands('gap')).toBe('an,bo R')
  again.say('gap', answer)
  await expect.poll(() => again.stands('gap')).toBe('an,bo')
  expect(again.told.filter(({ end }) => end !== undefined)).toEqual([])
  // It doesn't know whether its answer has arrived.
  await again.close()
  const third = await town.phone('bo')
  third.say('gap', answer)
  await expect.poll(() => third.stands('gap')).toBe('an,bo')

  // Whoever is signed off comes back no more.
  im.endSession('bo', EndCode.KickedOff)
  await expect.poll(() => an.stands('gap')).toBe(EndReason.RemoteHangup)
  await close(an)
})

test('on a full disk a call still ends for the others when somebody stays away', async () => {
  const [an, bo] = [await town.phone('an'), await town.phone('bo')]
  an.say('full', call('bo'))
  await expect.poll(() => bo.stands('full')).toBe('an,bo R')
  await an.close()
  db.pragma('query_only = ON')
  const log = vi.spyOn(console, 'error').mockReturnValue()
  vi.advanceTimersByTime(AWAY)
  db.pragma('query_only = OFF')
  expect(log).toHaveBeenCalledOnce()
  log.mockRestore()
  await expect.poll(() => bo.stands('full')).toBe(EndReason.RemoteNetworkError)
  await close(bo)
})

test('all phones of somebody ring, also one that is switched on meanwhile, until one answers', async () => {
  const [an, first] = [await town.phone('an'), await town.phone('bo', 'first')]
  an.say('ring', call('bo'))
  await expect.poll(() => first.stands('ring')).toBe('an,bo R')
  const second = await town.phone('bo', 'second')
  await expect.poll(() => second.stands('ring')).toBe('an,bo R')
  second.say('ring', answer)
  await expect.poll(() => first.stands('ring')).toBe(EndReason.AcceptByOtherClient)

  // Busy for everybody else, and nobody but the two says anything there.
  const cy = await town.phone('cy')
  cy.say('busy', call('bo'))
  await expect.poll(() => cy.stands('busy')).toBe(EndReason.RemoteBusy)
  const before = second.told.length
  cy.say('ring', { say: 'signal', to: 'bo', signal: 'psst' })
  cy.say('ring', { say: 'change', turn: 1, videoMuted: true })
  first.say('ring', { say: 'signal', to: 'an', signal: 'psst' })
  first.say('ring', leave)
  cy.say('ring', leave)
  cy.say('ring', answer)
  await expect.poll(() => cy.stands('ring')).toBe(EndReason.SignalError)
  expect(second.told).toHaveLength(before)
  await close(an, first, second, cy)
})

test('a phone that takes no calls leaves them to others of its user; without one nobody can be called', async () => {
  const [an, child] = [await town.phone('an'), await town.phone('bo', 'child')]
  const parent = await town.phone('bo', 'parent')
  an.say('youth', call('bo'))
  await expect.poll(() => child.stands('youth')).toBe('an,bo R')
  child.say('youth', { say: 'pass' })
  parent.say('youth', answer)
  await expect.poll(() => an.stands('youth')).toBe('an,bo')
  parent.say('youth', leave)
  await close(parent)

  an.say('alone', call('bo'))
  await expect.poll(() => child.stands('alone')).toBe('an,bo R')
  child.say('alone', { say: 'pass' })
  await expect.poll(() => an.stands('alone')).toBe(EndReason.Unknown)
  await close(an, child)
})

test('whom somebody has blocked can’t call them, and leaves no trace', async () => {
  im.act('di').setBlackList('an', true)
  const [an, di] = [await town.phone('an'), await town.phone('di')]
  an.say('blocked', call('di'))
  await expect.poll(() => an.stands('blocked')).toBe(EndReason.Unknown)
  expect(di.told).toEqual([])
  await close(an, di)
})

test('a call that has taken the name of a public room leaves that room as it is', async () => {
  const [an, bo] = [await town.phone('an'), await town.phone('bo')]
  an.say('chatroom1', call('bo'))
  await expect.poll(() => bo.stands('chatroom1')).toBe('an,bo R')
  an.say('chatroom1', leave)
  await expect.poll(() => bo.stands('chatroom1')).toBe(EndReason.RemoteHangup)
  expect(im.act('an').getChatroomInfo('chatroom1')).toMatchObject({ title: 'Corvane聊天室1' })
  await close(an, bo)
})

test('a group’s call is for its members; who is muted can answer but not call', async () => {
  im.act('an').createGroup('crew', 2, 'crew', '', '', ['bo', 'cy'], '')
  const start = (...people: string[]) =>
    ({
      say: 'start',
      conversation: { type: 1, target: 'crew', line: 0 },
      people,
      audioOnly: false,
    }) as const
  const [an, bo, cy, di] = await Promise.all(['an', 'bo', 'cy', 'di'].map((who) => town.phone(who)))
  di!.say('stranger', start('an', 'bo'))
  await expect.poll(() => di!.stands('stranger')).toBe(EndReason.Unknown)

  im.act('an').modifyGroupInfo('crew', 3, '1')
  bo!.say('muted', start('an', 'cy'))
  await expect.poll(() => bo!.stands('muted')).toBe(EndReason.Unknown)

  an!.say('crew', start('bo', 'di'))
  await expect.poll(() => bo!.stands('crew')).toBe('an,bo R')
  bo!.say('crew', answer)
  await expect.poll(() => an!.stands('crew')).toBe('an,bo')
  bo!.say('crew', { say: 'invite', people: ['cy', 'di'] })
  await expect.poll(() => cy!.stands('crew')).toBe('an,bo,cy R')
  const notices = all<{ sender: string }>(db, 'SELECT sender FROM message WHERE contentType = 406')
  expect(notices).toEqual([{ sender: 'bo' }])
  cy!.say('crew', answer)
  await expect.poll(() => an!.stands('crew')).toBe('an,bo,cy')

  // Who calls hears who is busy.
  const m1 = await town.phone('m1')
  im.act('an').addMembers('crew', ['m1'], '')
  m1.say('other', call('m2'))
  await expect.poll(() => m1.stands('other')).toBe('m1,m2 R')
  bo!.say('crew', { say: 'invite', people: ['m1'] })
  await expect.poll(() => bo!.told.at(-1)!.busy).toEqual(['m1'])
  await close(m1)

  // Whoever is removed from the group is out of its call.
  im.act('an').addMembers('crew', ['m0'], '')
  const late = await town.phone('m0')
  bo!.say('crew', { say: 'invite', people: ['m0'] })
  await expect.poll(() => late.stands('crew')).toBe('an,bo,cy,m0 R')
  late.say('crew', answer)
  await expect.poll(() => an!.stands('crew')).toBe('an,bo,cy,m0')
  im.act('an').kickoffMembers('crew', ['m0'])
  await expect.poll(() => late.stands('crew')).toBe(EndReason.RemoteHangup)
  expect(an!.stands('crew')).toBe('an,bo,cy')

  // It goes on without the one who began it.
  an!.say('crew', leave)
  await expect.poll(() => bo!.stands('crew')).toBe('bo,cy')
  expect(bo!.told.findLast(({ room }) => room)!.room!.initiator).toBe('bo')
  bo!.say('crew', { say: 'remove', userId: 'cy' })
  bo!.say('crew', leave)
  await expect.poll(() => cy!.stands('crew')).toBe(EndReason.AllLeft)
  expect(di!.told.filter(({ id }) => id === 'crew')).toEqual([])
  await close(an!, bo!, cy!, di!)
})

test('in a meeting nine speak, the others listen until a place is free, and its host alone removes', async () => {
  const now = Math.ceil(Date.now() / 1000)
  const rules = { advance: false, noJoinBeforeStart: false, audience: false, allowSwitchMode: true }
  const info = { conferenceTitle: '早会', pin: '77', startTime: now, endTime: now + 60, ...rules }
  const id = addMeeting(db, 'm0', { ...info, password: '1' })
  const openId = addMeeting(db, 'm0', info)
  const join = { say: 'join', pin: '77', audioMuted: false, videoMuted: false, audience: false } as const

  const stranger = await town.phone('di')
  stranger.say(id, join)
  await expect.poll(() => stranger.stands(id)).toBe(EndReason.RoomNotExist)
  stranger.say(openId, { ...join, pin: '78' })
  await expect.poll(() => stranger.stands(openId)).toBe(EndReason.RoomNotExist)
  expect(() => im.act('di').joinChatroom(openId)).not.toThrow()

  // Nobody waits there under the meeting's number for those who trust it.
  stranger.say(openId, call('cy'))
  await expect.poll(() => stranger.stands(openId)).toBe('di,cy R')
  const phones = await Promise.all(others.map((who) => town.phone(who)))
  for (const phone of phones) phone.say(openId, join)
  await expect.poll(() => stranger.stands(openId)).toBe(EndReason.Unknown)
  await expect.poll(() => phones[0]!.told.at(-1)?.room?.people.length).toBe(others.length)
  const listeners = () => phones[0]!.told.at(-1)!.room!.people.filter(({ audience }) => audience)
  expect(listeners()).toHaveLength(others.length - SPEAKERS)
  // Its chat room is for those in it.
  expect(() => im.act('di').joinChatroom(openId)).toThrow()
  im.act('m1').joinChatroom(openId)
  expect(im.act('m1').getChatroomInfo(openId)).toMatchObject({ title: '早会', memberCount: 1 })

  const waiting = phones[others.indexOf(listeners()[0]!.userId)]!
  const speak = { say: 'change', audience: false, audioMuted: false, videoMuted: true } as const
  waiting.say(openId, { ...speak, turn: 1 })
  await expect.poll(() => waiting.told.at(-1)?.room?.people.find(({ turn }) => turn === 1)).toBeTruthy()
  expect(listeners()).toHaveLength(others.length - SPEAKERS)
  phones[1]!.say(openId, { say: 'remove', userId: 'm2' })
  phones[0]!.say(openId, { say: 'remove', userId: 'm1' })
  await expect.poll(() => phones[1]!.stands(openId)).toBe(EndReason.RemoteHangup)
  expect(() => im.act('m1').joinChatroom(openId)).toThrow()
  // Whom its host has removed or blocked stays out, and doesn't learn who is inside, until they are invited anew.
  im.act('m0').setBlackList('m2', true)
  await expect.poll(() => phones[2]!.stands(openId)).toBe(EndReason.RemoteHangup)
  im.act('m0').setBlackList('m2', false)
  for (const [who, phone] of [
    ['m1', phones[1]!],
    ['m2', phones[2]!],
  ] as const) {
    phone.told.length = 0
    phone.say(openId, join)
    await expect.poll(() => phone.stands(openId)).toBe(EndReason.RemoteHangup)
    expect(() => im.act(who).getChatroomInfo(openId)).toThrow()
  }
  const invite = (who: string, target: string) =>
    im.act(who).sendMessage({ type: 0, target, line: 0 }, { type: 408, content: openId }, [])
  invite('m3', 'm2')
  invite('m0', 'm1')
  for (const phone of [phones[2]!, phones[1]!]) phone.say(openId, join)
  await expect.poll(() => phones[1]!.stands(openId)).toContain('m1')
  expect(phones[2]!.stands(openId)).toBe(EndReason.RemoteHangup)
  phones[1]!.say(openId, leave)
  waiting.say(openId, { ...speak, turn: 2 })
  await expect.poll(() => listeners().length).toBe(others.length - 1 - SPEAKERS)
  await close(...phones, stranger)
})

test('who only listens in a led meeting speaks when its host lets them, and not before', async () => {
  const now = Math.ceil(Date.now() / 1000)
  const rules = { advance: false, noJoinBeforeStart: false, audience: true, allowSwitchMode: false }
  const id = addMeeting(db, 'an', {
    conferenceTitle: '讲座',
    pin: '5',
    startTime: now,
    endTime: now + 60,
    ...rules,
  })
  const speak = { audience: false, audioMuted: false, videoMuted: true } as const
  const phones = [await town.phone('an'), await town.phone('bo'), await town.phone('cy')] as const
  const [an, bo, cy] = phones
  for (const phone of phones) phone.say(id, { say: 'join', pin: '5', ...speak })
  const speakers = () => {
    const people = an.told.at(-1)?.room?.people ?? []
    return people.length === 3 && people.flatMap(({ userId, audience }) => (audience ? [] : userId)).join()
  }
  await expect.poll(speakers).toBe('an')

  let turn = 0
  const tries = async (phone: typeof bo, result: string, changes: object = speak) => {
    phone.say(id, { say: 'change', turn: ++turn, ...changes })
    await expect.poll(() => an.told.at(-1)?.room?.people.some((person) => person.turn === turn)).toBe(true)
    expect(speakers()).toBe(result)
  }
  for (const who of ['an', 'bo', 'cy']) im.act(who).joinChatroom(id)
  const command = (from: string, t: number, u: string | null, b?: boolean) => {
    const binaryContent = Buffer.from(JSON.stringify({ t, u, b })).toString('base64')
    im.act(from).sendMessage({ type: 2, target: id, line: 0 }, { type: 412, content: id, binaryContent }, [])
  }
  command('bo', 5, 'bo', true)
  command('an', 5, 'bo', false)
  command('an', 5, 'cy', true)
  await tries(bo, 'an')
  await tries(cy, 'an,cy')
  await tries(cy, 'an', { audience: true })
  await tries(cy, 'an')
  // An invitation says no to being silent.
  command('an', 2, 'bo')
  await tries(bo, 'an,bo')

  // A host who comes back finds who still waits, in their order.
  command('cy', 7, '', true)
  command('bo', 4, '')
  command('bo', 7, '', true)
  command('an', 8, 'bo')
  // While others are inside, it outlasts its planned end.
  db.exec('UPDATE meeting SET endTime = 1')
  vi.advanceTimersByTime(60_000)
  an.say(id, leave)
  await expect.poll(() => an.stands(id)).toBe(EndReason.Hangup)
  an.say(id, { say: 'join', pin: '5', ...speak })
  await expect.poll(() => an.stands(id)).toBe('bo,cy,an')
  an.commands.length = 0
  im.act('an').joinChatroom(id)
  await expect.poll(() => an.commands).toEqual(['cy', 'bo'])

  // It ends with its host's account.
  forgetMeetings(db, 'an')
  vi.advanceTimersByTime(60_000)
  await expect
    .poll(() => phones.map((phone) => phone.stands(id)))
    .toEqual(Array(3).fill(EndReason.RoomDestroyed))
  await close(...phones)
})

test('a phone whose line has died hears once what was said in the meeting meanwhile, before the server notices or after', async () => {
  const now = Math.ceil(Date.now() / 1000)
  const rules = { advance: false, noJoinBeforeStart: false, audience: false, allowSwitchMode: true }
  const times = { startTime: now, endTime: now + 60 }
  const id = addMeeting(db, 'an', { conferenceTitle: '周会', pin: '5', ...times, ...rules })
  const people = ['an', 'bo', 'cy']
  const [an, bo, cy] = [await town.phone('an'), await town.phone('bo'), await town.phone('cy')]
  const join = { say: 'join', pin: '5', audience: false, audioMuted: true, videoMuted: true } as const
  for (const phone of [an, bo, cy]) phone.say(id, join)
  await expect.poll(() => an.stands(id)).toBe('an,bo,cy')
  for (const who of people) im.act(who).joinChatroom(id)
  const raiseHand = (from: string) => {
    const binaryContent = Buffer.from(JSON.stringify({ t: 7, b: true })).toString('base64')
    im.act(from).sendMessage({ type: 2, target: id, line: 0 }, { type: 412, content: id, binaryContent }, [])
  }
  raiseHand('an')
  await expect.poll(() => bo.commands).toEqual(['an'])
  const seen = bo.seen()
  raiseHand('cy')
  const second = await town.phone('bo', 'bo', seen)
  await expect.poll(() => second.commands).toEqual(['cy'])
  await second.close()
  await bo.close()
  raiseHand('an')
  const third = await town.phone('bo', 'bo', second.seen())
  raiseHand('cy')
  await expect.poll(() => third.commands).toEqual(['an', 'cy'])
  await close(an, third, cy)
})

test('no client writes what only calls themselves say, and a new server ends what was running', async () => {
  const types = [400, 401, 402, 403, 404, 405, 406, 407, 410, 411]
  for (const type of types) {
    expect(() => im.act('cy').sendMessage(with_('di'), { type, content: 'fake' }, []), `${type}`).toThrow()
  }
  const [cy, di] = [await town.phone('cy'), await town.phone('di')]
  cy.say('cut off', call('di'))
  await expect.poll(() => di.stands('cut off')).toBe('cy,di R')
  di.say('cut off', answer)
  await expect.poll(() => recordOf('cut off').s).toBe(1)
  new Records(db, im)
  expect(recordOf('cut off')).toEqual({ sender: 'cy', s: 2, a: 0, ts: ['di'], t: 'di', ty: 0 })
  await close(cy, di)
})
